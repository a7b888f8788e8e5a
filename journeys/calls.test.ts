import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { arrive, startApp } from './app.ts';
import { liveDevices, sitDown, voicesHeard, watchDevices } from './devices.ts';

const app = startApp({ devices: true });

/** Somebody at home, with the conversation with that person open. */
async function atHome(userName: string, other: string): Promise<Page> {
  const page = await app.visit();
  await arrive(page, userName);
  await watchDevices(page);
  await page
    .getByRole('button', { name: new RegExp(`^${other}`) })
    .first()
    .click();
  await page.getByRole('button', { name: 'Start voice call' }).waitFor();
  return page;
}

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().click();

test('a call is declined, cancelled, answered with video, taken over and ended, and leaves no device open', async () => {
  const [maya, theo, phone] = await Promise.all([
    atHome('maya', 'Theo'),
    atHome('theo', 'Maya'),
    atHome('theo', 'Maya'),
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
  for (const page of [maya, theo]) await expect.poll(() => liveDevices(page)).toEqual([]);

  // Who calls while writing writes on, before the other accepts and after it.
  const field = maya.getByRole('textbox', { name: /^Message/ });
  await field.click();
  await maya.keyboard.type('Good');
  await press(maya, 'Start voice call');
  await theo.getByText('Maya is calling').waitFor();
  await maya.keyboard.type(' ev');
  await press(theo, /^Video/);
  for (const page of [maya, theo]) await expect.poll(() => voicesHeard(page)).toBe(1);
  await maya.locator('video').first().waitFor();
  await maya.keyboard.type('en');
  expect(await liveDevices(theo)).toEqual(['audio', 'video']);

  // Somebody else finds her busy.
  const sam = await atHome('sam', 'Maya');
  await press(sam, 'Start voice call');
  await sam.getByText('Maya is already in another call. Try again later.').waitFor();

  // It does not know whether he was muted there, and says so for a moment.
  const told = phone.getByText('You are muted here. Unmute to be heard.').waitFor();
  await press(phone, 'Join here');
  await Promise.all([told, theo.getByText('Call moved to your other device').waitFor()]);
  await expect.poll(() => voicesHeard(phone)).toBe(1);
  expect(await voicesHeard(maya)).toBe(0);
  await press(phone, 'Unmute');
  await expect.poll(() => voicesHeard(maya)).toBe(1);
  expect(await liveDevices(theo)).toEqual([]);

  await press(phone, 'Leave call');
  await press(maya, 'Leave call');
  await maya.getByRole('button', { name: 'Leave call' }).waitFor({ state: 'detached' });
  await maya.keyboard.type('ing');
  expect(await field.inputValue()).toBe('Good evening');
  for (const page of [maya, theo, phone, sam]) await expect.poll(() => liveDevices(page)).toEqual([]);
}, 240_000);

test('who is called in a voice channel reads that it hears them, too, and answers only the one who calls', async () => {
  const [sam, maya, theo] = await Promise.all([
    app.enterAs('sam'),
    app.enterAs('maya'),
    atHome('theo', 'Maya'),
  ]);
  for (const page of [sam, maya]) await sitDown(page);
  await expect.poll(() => voicesHeard(sam)).toBe(1);

  await press(theo, 'Start voice call');
  const answers = maya.getByRole('dialog', { name: 'Theo is calling' });
  await answers.getByText('People in Fireplace can hear you too.').waitFor();
  await answers.getByRole('button', { name: 'Mute there' }).click();
  await answers.getByRole('button', { name: 'Accept', exact: true }).click();
  await expect.poll(() => voicesHeard(theo)).toBe(1);
  expect(await voicesHeard(sam)).toBe(0);

  const toolbar = maya.getByRole('toolbar', { name: 'Voice controls' });
  await toolbar.getByRole('button', { name: 'Unmute', exact: true }).click();
  await toolbar.getByRole('button', { name: 'Start camera' }).click();
  const isHeard = maya
    .getByRole('region', { name: 'Call with Theo' })
    .getByText('People in Fireplace can hear you and see you too.');
  await isHeard.waitFor();
  await expect.poll(() => voicesHeard(sam)).toBe(1);
  // In large type, too, it is no column of single words beside its button.
  await maya.evaluate(() => document.body.style.setProperty('--font-scale', '1.33'));
  expect((await isHeard.boundingBox())?.width).toBeGreaterThan(100);
  await press(maya, 'Mute and turn off camera there');
  await isHeard.waitFor({ state: 'detached' });
  // She coughs.
  const chip = maya.getByTitle('Edit profile').locator('..');
  await chip.getByRole('button', { name: 'Mute', exact: true }).click();
  await chip.getByRole('button', { name: 'Unmute', exact: true }).click();
  expect([await voicesHeard(sam), await voicesHeard(theo)]).toEqual([0, 1]);

  // The channel's picture floats at the first press, although the call's was to be the next.
  for (const page of [sam, theo]) await press(page, 'Start camera');
  const call = maya.getByRole('region', { name: 'Call with Theo' });
  await call.locator('video').waitFor();
  await toolbar.getByRole('button', { name: 'Picture-in-picture' }).click();
  await expect.poll(() => maya.evaluate(() => document.pictureInPictureElement !== null)).toBe(true);

  // In full screen, too, one sees whom muting oneself in the channel does not concern, and comes back to them.
  await toolbar.getByRole('button', { name: 'Full screen' }).click();
  await maya.locator(':fullscreen').getByRole('region', { name: 'Call with Theo' }).waitFor();
  await press(maya, 'Expand call');
  await maya.getByRole('toolbar', { name: 'Call controls' }).waitFor();
  await expect.poll(() => maya.locator(':fullscreen').count()).toBe(0);
  // By key: the controls of a large call go when the mouse rests, and a slow machine is late.
  await maya.getByRole('button', { name: 'Dock to conversation' }).press('Enter');

  // On a small laptop, both talks leave whoever comes home a conversation to press.
  await maya.setViewportSize({ width: 900, height: 560 });
  await press(maya, /^Friends & Direct Messages/);
  const conversations = maya.getByRole('list', { name: 'Direct messages' }).locator('..');
  expect((await conversations.boundingBox())?.height).toBeGreaterThan(90);
  await press(maya, /^The Back Porch/);

  // As on a phone on its side, where both talks would take the whole column.
  await maya.setViewportSize({ width: 900, height: 320 });
  await maya.getByRole('button', { name: /^the-sofa/ }).click();
  await maya.getByRole('heading', { name: 'the-sofa' }).waitFor();
}, 240_000);
