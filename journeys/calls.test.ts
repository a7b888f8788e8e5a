import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { signInToHome, startApp } from './app.ts';
import { countVoices, getLiveDevices, joinFireplace, watchDevices } from './devices.ts';

const app = startApp({ devices: true, otherServer: true });

async function openConversation(userName: string, other: string): Promise<Page> {
  const page = await app.visit();
  await signInToHome(page, userName);
  await watchDevices(page);
  await page
    .getByRole('button', { name: new RegExp(`^${other}`) })
    .first()
    .click();
  await page.getByRole('button', { name: 'Start voice call' }).waitFor();
  return page;
}

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().click();

test('a call can be declined, cancelled, answered with video, moved to another device and ended, and no microphone or camera stays on', async () => {
  const [maya, theo, phone] = await Promise.all([
    openConversation('maya', 'Theo'),
    openConversation('theo', 'Maya'),
    openConversation('theo', 'Maya'),
  ]);
  await press(maya, 'Start voice call');
  await theo.getByText('Maya is calling').waitFor();
  await press(theo, /Decline/);
  await maya.getByText('Theo declined the call.').waitFor();
  await phone.getByText('Maya is calling').waitFor({ state: 'detached' });

  await press(maya, 'Start video call');
  await theo.getByText('Incoming video call').waitFor();
  await press(maya, /Cancel/);
  await theo.getByText('Incoming video call').waitFor({ state: 'detached' });
  for (const page of [maya, theo]) await expect.poll(() => getLiveDevices(page)).toEqual([]);

  // Someone who starts a call while typing keeps the focus, both while it rings and after it is answered.
  const field = maya.getByRole('textbox', { name: /^Message/ });
  await field.click();
  await maya.keyboard.type('Good');
  await press(maya, 'Start voice call');
  await theo.getByText('Maya is calling').waitFor();
  await maya.keyboard.type(' ev');
  await press(theo, /^Video/);
  for (const page of [maya, theo]) await expect.poll(() => countVoices(page)).toBe(1);
  await maya.locator('video').first().waitFor();
  await maya.keyboard.type('en');
  expect(await getLiveDevices(theo)).toEqual(['audio', 'video']);

  // Someone else who calls Maya sees that she is busy.
  const sam = await openConversation('sam', 'Maya');
  await press(sam, 'Start voice call');
  await sam.getByText('Maya is already in another call. Try again later.').waitFor();

  await press(phone, 'Join here');
  await theo.getByText('Call moved to your other device').waitFor();
  for (const page of [maya, phone]) await expect.poll(() => countVoices(page)).toBe(1);
  expect(await getLiveDevices(theo)).toEqual([]);

  await press(phone, 'Leave call');
  await press(maya, 'Leave call');
  await maya.getByRole('button', { name: 'Leave call' }).waitFor({ state: 'detached' });
  await maya.keyboard.type('ing');
  expect(await field.inputValue()).toBe('Good evening');
  for (const page of [maya, theo, phone, sam]) await expect.poll(() => getLiveDevices(page)).toEqual([]);
}, 240_000);

test('warns that people in the voice channel can hear the call, and offers to mute the user there', async () => {
  const [sam, maya, theo] = await Promise.all([
    app.openPorchAs('sam'),
    app.openPorchAs('maya'),
    openConversation('theo', 'Maya'),
  ]);
  for (const page of [sam, maya]) await joinFireplace(page);
  await expect.poll(() => countVoices(sam)).toBe(1);

  await press(theo, 'Start voice call');
  await maya.getByRole('button', { name: 'Accept', exact: true }).click();
  const call = maya.getByRole('region', { name: 'Call with Theo' });
  const warning = call.getByText('People in Fireplace can hear you too.');
  await warning.waitFor();
  // With a large font, too, the text keeps enough width beside its button.
  await maya.evaluate(() => document.body.style.setProperty('--font-scale', '1.33'));
  expect((await warning.boundingBox())?.width).toBeGreaterThan(100);
  await press(maya, 'Mute there');
  await warning.waitFor({ state: 'detached' });
  await expect.poll(() => countVoices(theo)).toBe(1);
  expect(await countVoices(sam)).toBe(0);
  // The main button mutes Maya in both, and then unmutes her only in the call.
  const chip = maya.getByTitle('Edit profile').locator('..');
  await chip.getByRole('button', { name: 'Mute', exact: true }).click();
  await chip.getByRole('button', { name: 'Unmute', exact: true }).click();
  expect([await countVoices(sam), await countVoices(theo)]).toEqual([0, 1]);

  // One click on the channel's button opens picture-in-picture, although the video on screen is the call's.
  for (const page of [sam, theo]) await press(page, 'Start camera');
  await call.locator('video').waitFor();
  const toolbar = maya.getByRole('toolbar', { name: 'Voice controls' });
  await toolbar.getByRole('button', { name: 'Picture-in-picture' }).click();
  await expect.poll(() => maya.evaluate(() => document.pictureInPictureElement !== null)).toBe(true);

  // In full screen, the call stays visible: after muting in the channel, Maya can still be heard in the call.
  // "Expand call" leads back to it.
  await toolbar.getByRole('button', { name: 'Full screen' }).click();
  await maya.locator(':fullscreen').getByRole('region', { name: 'Call with Theo' }).waitFor();
  await press(maya, 'Expand call');
  await maya.getByRole('toolbar', { name: 'Call controls' }).waitFor();
  await expect.poll(() => maya.locator(':fullscreen').count()).toBe(0);
  // Use the keyboard: the controls of a large call hide when the mouse rests, and on a slow machine, a
  // click would come too late.
  await maya.getByRole('button', { name: 'Dock to conversation' }).press('Enter');

  // In a small window, the call and the channel leave enough height for the list of conversations.
  await maya.setViewportSize({ width: 900, height: 560 });
  await press(maya, /^Friends & Direct Messages/);
  const conversations = maya.getByRole('list', { name: 'Direct messages' }).locator('..');
  expect((await conversations.boundingBox())?.height).toBeGreaterThan(90);
  await press(maya, /^The Back Porch/);

  // The size of a phone in landscape, where the call and the channel could fill the whole column.
  await maya.setViewportSize({ width: 900, height: 320 });
  await maya.getByRole('button', { name: /^the-sofa/ }).click();
  await maya.getByRole('heading', { name: 'the-sofa' }).waitFor();
}, 240_000);
