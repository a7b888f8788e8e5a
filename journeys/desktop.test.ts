import { spawn } from 'node:child_process';
import { copyFileSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startProgram } from '../desktop/main/program.ts';
import { signInToHome, startApp } from './app.ts';
import { createDesktopShell } from './desktopShell.ts';

const app = startApp({ devices: true });
let userData = '';
beforeAll(() => {
  userData = mkdtempSync(join(tmpdir(), 'quorvel-desktop-'));
});
afterAll(() => rmSync(userData, { recursive: true }));

test('the desktop app handles its window, notifications, calls, games and updates', async () => {
  const page = await app.visit();
  const { shell, seen, system } = await createDesktopShell(page, userData);
  const stop = startProgram(shell);
  await signInToHome(page, 'sam');

  // The token that signs Sam in again is stored encrypted, in a file of the desktop app.
  const stored = JSON.parse(readFileSync(join(userData, 'secure-store.json'), 'utf8'));
  expect(Object.keys(stored)).toContain('quorvel.refreshToken');
  expect(await page.evaluate(() => localStorage.getItem('quorvel.refreshToken'))).toBeNull();

  await page.getByRole('button', { name: 'Maximize' }).click();
  await page.getByRole('button', { name: 'Restore' }).waitFor();
  await page.getByRole('button', { name: 'Close' }).click();
  await expect.poll(() => seen.isShown).toBe(false);

  // Starting the app a second time brings the window back and opens the link that it was started with.
  await page.evaluate(() => {
    window.quorvel?.deepLink?.on(url => document.body.setAttribute('data-link', url));
  });
  system.events?.secondInstance(['quorvel', 'quorvel://google?code=1']);
  await page.locator('[data-link="quorvel://google?code=1"]').waitFor();
  expect(seen.isShown).toBe(true);
  await page.getByRole('button', { name: 'Close' }).click();
  await expect.poll(() => seen.isShown).toBe(false);

  // Sam is using another program, and Maya writes twice.
  await page.evaluate(() => window.dispatchEvent(new Event('blur')));
  const maya = await app.visit();
  await signInToHome(maya, 'maya');
  await maya.getByRole('button', { name: /^Sam/ }).first().click();
  const field = maya.getByRole('textbox', { name: 'Message', exact: true });
  for (const text of ['Are you there?', 'The kettle is on.']) {
    await field.fill(text);
    await field.press('Enter');
  }
  await expect.poll(() => seen.notices.length).toBe(1);
  await expect.poll(() => seen.tooltip).toMatch(/^Quorvel — \d+ unread$/);
  expect(seen.overlay).toMatch(/^\d+ unread$/);

  // A click on the notification brings the window back and opens the conversation.
  seen.notices[0]?.onClick();
  expect(seen.isShown).toBe(true);
  await page.getByRole('article').filter({ hasText: 'The kettle is on.' }).waitFor();

  // Someone who closes the window and opens it again can continue typing.
  const answer = page.getByRole('textbox', { name: 'Message', exact: true });
  await answer.click();
  await page.getByRole('button', { name: 'Close' }).click();
  system.openFromTray?.();
  await page.keyboard.type('Coming!');
  expect(await answer.inputValue()).toBe('Coming!');

  // The page requests a screen to share, and the app lets Sam choose one.
  const chosen = system.requestScreen?.();
  await page.getByRole('dialog', { name: 'Share your screen' }).getByText('Holiday pictures').click();
  expect((await chosen)?.id).toBe('window:42:0');

  // Closing the window does not end the call.
  await page.getByRole('button', { name: /^The Back Porch/ }).click();
  await page.getByRole('button', { name: /^Fireplace/ }).click();
  await page.getByRole('toolbar', { name: 'Voice controls' }).waitFor();
  await page.getByRole('button', { name: 'Close' }).click();
  await page.getByRole('button', { name: 'Disconnect' }).first().click();

  // A game starts on this computer.
  const game = join(userData, 'terraria.exe');
  copyFileSync('/bin/sleep', game);
  const playing = spawn(game, ['60']);
  await page.getByText('Terraria').first().waitFor({ timeout: 20_000 });
  playing.kill();

  // An update arrives hours later, and is installed when Sam chooses.
  system.updater?.notFound();
  system.updater?.found('1.1.0');
  await page.getByText('Downloading update…').waitFor();
  system.updater?.downloaded('1.1.0');
  await page.getByText('1.1.0 ready').waitFor();
  await page.getByRole('button', { name: 'Update' }).click();
  await expect.poll(() => seen.hasInstalled).toBe(true);
  expect(JSON.parse(readFileSync(join(userData, 'update-attempt.json'), 'utf8')).to).toBe('1.1.0');
  stop();
});
