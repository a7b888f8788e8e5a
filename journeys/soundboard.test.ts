/*
 * Uploads a clip to the soundboard and checks that playing it makes every member's page fetch the
 * same file, then deletes it on an emulated phone. Both tests use one app, and the second deletes
 * the sound that the first one saved, so they have to run in this order.
 */
import { devices } from 'playwright-core';
import { expect, test } from 'vitest';
import { createWavFile } from '#rules/wavFile.ts';
import { startApp } from './app.ts';
import { joinFireplace } from './devices.ts';

const app = startApp({ devices: true });

test('adds a sound to the soundboard and plays it for the whole channel', async () => {
  const [theo, noor] = await Promise.all([app.openPorchAs('theo'), app.openPorchAs('noor')]);
  for (const page of [theo, noor]) await joinFireplace(page);
  const controls = theo.getByRole('toolbar', { name: 'Voice controls' });
  await controls.getByRole('button', { name: 'Soundboard' }).click();
  const board = theo.getByRole('dialog', { name: 'Soundboard', exact: true });
  await board.getByRole('button', { name: '+ Add' }).click();
  // Makes a silent clip of the given length: 6 seconds are 48,000 zero samples at 8,000 per
  // second.
  const pick = (seconds: number) => {
    const buffer = Buffer.from(createWavFile(new Float32Array(8_000 * seconds), 8_000));
    return board
      .getByLabel('Audio clip')
      .setInputFiles({ name: 'A held breath.wav', mimeType: 'audio/wav', buffer });
  };
  await pick(6);
  await board.getByText('Clip is 6.0s — the max is 5s.').waitFor();
  await pick(1);
  // The name is filled in from the file name, without its extension, some time after the file is
  // chosen.
  await expect.poll(() => board.getByLabel('Sound name').inputValue()).toBe('A held breath');
  await board.getByRole('button', { name: 'Save sound' }).click();

  await board.getByPlaceholder('Find the perfect sound').fill('breath');
  // Start waiting before the click, because `waitForRequest` doesn't see requests that were
  // already made.
  const requests = [theo, noor].map(page => page.waitForRequest(/\/api\/uploads\/.*\.wav$/));
  await board.getByRole('button', { name: 'A held breath', exact: true }).click();
  const [byTheo, byNoor] = await Promise.all(requests);
  expect(byTheo?.url()).toBe(byNoor?.url());
});

test('on a phone, the confirmation for deleting a sound appears in front of the soundboard', async () => {
  // The browser type is not an option of a browser context, so only the rest of the device
  // description is passed on.
  const { defaultBrowserType: _, ...phone } = devices['Pixel 7'];
  const theo = await app.openPorchAs('theo', phone);
  await theo.getByRole('button', { name: 'Open channels' }).tap();
  await joinFireplace(theo);
  await theo.getByRole('button', { name: 'More controls' }).tap();
  await theo
    .getByRole('toolbar', { name: 'Voice controls' })
    .getByRole('button', { name: 'Soundboard' })
    .tap();
  await theo.getByRole('button', { name: 'Delete A held breath' }).tap();
  // A tap waits until the button itself would receive it, so this times out if the soundboard
  // covers the confirmation.
  await theo.getByRole('button', { name: 'Delete', exact: true }).tap();
  await theo.getByRole('button', { name: 'Delete A held breath' }).waitFor({ state: 'detached' });
});
