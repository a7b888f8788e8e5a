/*
 * Connects several pages in one voice channel and counts the voices each of them can hear while
 * people mute, deafen, leave or lose the server. Counts are mostly polled, because a change on one
 * page takes a while to reach the others. At the end, pages must have released their devices. The
 * second test covers joining after the browser has refused the microphone.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { signInToPorch, startApp } from './app.ts';
import { addCable } from './cable.ts';
import { countVoices, getLiveDevices, joinFireplace } from './devices.ts';

const app = startApp({ devices: true });

/**
 * The name must match exactly, because "Mute" is also part of "Unmute".
 */
const press = (page: Page, name: string) =>
  page.getByRole('toolbar', { name: 'Voice controls' }).getByRole('button', { name, exact: true }).click();

/** Long enough for the page to try to reconnect. Voices don't need the server: they go directly from page to page. */
const OUTAGE_MS = 10_000;

test('people in a voice channel hear each other, even if one of them has lost the connection to the server', async () => {
  const theo = await app.visit();
  const cable = await addCable(theo);
  const [sam, maya] = await Promise.all([
    app.openPorchAs('sam'),
    app.openPorchAs('maya'),
    signInToPorch(theo, 'theo'),
  ]);
  const everyone = [sam, maya, theo];
  for (const page of everyone) await joinFireplace(page);
  // Each of the three hears the other two.
  for (const page of everyone) await expect.poll(() => countVoices(page)).toBe(2);
  // Only bots are listed as apps, not the demo people, whose connections look like those of bots.
  expect(await sam.getByRole('region', { name: 'Apps' }).count()).toBe(0);

  await press(maya, 'Mute');
  await expect.poll(() => countVoices(sam)).toBe(1);
  await press(sam, 'Deafen');
  // Checked without polling, since deafening has to silence Sam's own page at once.
  expect(await countVoices(sam)).toBe(0);

  // Someone who joins later also sees who is muted.
  const noor = await app.openPorchAs('noor');
  await joinFireplace(noor);
  await noor.getByRole('img', { name: 'Muted' }).first().waitFor();
  await noor.getByRole('img', { name: 'Deafened' }).first().waitFor();
  await press(noor, 'Disconnect');
  await press(sam, 'Undeafen');
  await press(sam, 'Unmute');
  await press(maya, 'Unmute');
  // Theo hears Sam and Maya again. It would be three if Noor were still heard.
  await expect.poll(() => countVoices(theo)).toBe(2);

  await cable.unplug();
  await theo.waitForTimeout(OUTAGE_MS);
  // Sam is checked too, because the outage must not silence Theo for the others either.
  expect([await countVoices(theo), await countVoices(sam)]).toEqual([2, 2]);
  cable.plugIn();
  await theo.getByText('Cannot reach the Quorvel server.').waitFor({ state: 'detached' });
  await press(theo, 'Mute');
  await expect.poll(() => countVoices(sam)).toBe(1);
  await press(theo, 'Unmute');
  for (const page of everyone) await expect.poll(() => countVoices(page)).toBe(2);

  for (const page of everyone) await press(page, 'Disconnect');
  // Noor left much earlier, but her devices must be released as well.
  for (const page of [...everyone, noor]) {
    await expect.poll(() => getLiveDevices(page)).toEqual([]);
    expect(await countVoices(page)).toBe(0);
  }
}, 240_000);

test('someone who first denied the microphone can join by pressing the channel again', async () => {
  const noor = await app.openPorchAs('noor');
  await noor.evaluate(() => {
    // The browser's function needs its `mediaDevices` object as `this`, so it is bound before
    // being stored.
    const open = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
    navigator.mediaDevices.getUserMedia = async () => {
      // Put back before throwing, so only the first attempt is refused and the second press
      // reaches the real function.
      navigator.mediaDevices.getUserMedia = open;
      throw new DOMException('Refused', 'NotAllowedError');
    };
  });
  const row = noor.getByRole('button', { name: /^Fireplace/ }).first();
  await row.click();
  await noor.getByText(/then try again/).waitFor();
  await row.click();
  await noor.getByRole('toolbar', { name: 'Voice controls' }).waitFor();
});
