/*
 * Sends one message with several attachments from sam's page and checks on maya's page that they
 * arrive in a usable form. One picture is removed before sending and must not arrive.
 */
import { readFile, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { message, startApp } from './app.ts';

const app = startApp();
const PICTURES = 'localserver/demoData/pictures';

test("a picture with a comment, a file, and a video that the browser can't play all reach the other person", async () => {
  const odd = join(tmpdir(), 'odd.mp4');
  // Plain text under the name of a video, so no browser can play it.
  await writeFile(odd, 'no film');
  const [sam, maya] = await Promise.all([app.openPorchAs('sam'), app.openPorchAs('maya')]);
  // Listening starts before the click, or the event could be missed.
  const chooser = sam.waitForEvent('filechooser');
  await sam.getByRole('button', { name: 'Attach files' }).click();
  await (await chooser).setFiles([`${PICTURES}/lake.webp`, `${PICTURES}/soup.webp`, 'README.md', odd]);
  const waiting = sam.getByRole('list', { name: 'Attachments' }).getByRole('listitem');
  await waiting.filter({ hasText: 'soup.webp' }).getByRole('button', { name: 'Remove' }).click();
  await sam.keyboard.type('We should go back there');
  await sam.keyboard.press('Enter');

  const lake = message(maya, 'We should go back there').getByAltText('lake.webp');
  // The width stays 0 until the image has been loaded and decoded, so an element with a broken
  // source isn't enough.
  await expect
    .poll(() => lake.evaluate((picture: HTMLImageElement) => picture.naturalWidth))
    .toBeGreaterThan(0);
  const saving = maya.waitForEvent('download');
  await maya.getByRole('link', { name: 'README.md' }).click();
  const readme = await saving;
  expect(readme.suggestedFilename()).toBe('README.md');
  expect(await readFile(await readme.path(), 'utf8')).toMatch(/^# Quorvel/);
  expect(await maya.getByAltText('soup.webp').count()).toBe(0);
  await maya.getByRole('link', { name: 'odd.mp4' }).waitFor();
  // After sending, sam's list of attachments must be empty again.
  await waiting.first().waitFor({ state: 'detached' });
});
