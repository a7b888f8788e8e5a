/*
 * Checks that sound between three people survives a broken network while two of them are also in a
 * direct call. Only Maya's page has the cable, so each break separates her from the others. The
 * test first freezes everything for growing periods, then cuts off just the server, and finally
 * ends the call and the channel to see that each page releases its devices.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { signInToPorch, startApp } from './app.ts';
import { addCable } from './cable.ts';
import { countVoices, getLiveDevices, joinFireplace } from './devices.ts';

const app = startApp({ devices: true });

/** Uses the button in the call controls. A notice has another one with the same name. */
const leaveCall = (page: Page) =>
  page.getByRole('toolbar', { name: 'Call controls' }).getByRole('button', { name: 'Leave call' }).click();

test('a voice channel and a simultaneous call recover after 3, 10 and 25 seconds without a network, and continue without the server', async () => {
  const maya = await app.visit();
  // addCable reloads the page, so Maya gets a plain visit and signs in afterwards, unlike the
  // other two.
  const cable = await addCable(maya);
  const [sam, theo] = await Promise.all([
    app.openPorchAs('sam'),
    app.openPorchAs('theo'),
    signInToPorch(maya, 'maya'),
  ]);
  // The counts below follow this order: Sam, Theo, Maya.
  const everyone = [sam, theo, maya];
  /** Waits until everyone hears exactly the two other people. */
  const hearEachOther = (when: string) =>
    expect
      .poll(() => Promise.all(everyone.map(countVoices)), { message: when, timeout: 30_000 })
      .toEqual([2, 2, 2]);
  for (const page of everyone) await joinFireplace(page);
  await hearEachOther('in the channel');

  await sam.getByRole('button', { name: /^Friends & Direct/ }).click();
  await sam.getByRole('button', { name: /^Maya/ }).first().click();
  await sam.getByRole('button', { name: 'Start voice call' }).click();
  await maya.getByRole('button', { name: 'Accept', exact: true }).click();
  const call = sam.getByRole('region', { name: 'Call with Maya' });
  await call.getByRole('toolbar', { name: 'Call controls' }).waitFor();
  await hearEachOther('with a call beside it');

  for (const seconds of [3, 10, 25]) {
    // Messages sent during the freeze are held back, not lost: plugIn lets them continue in their
    // order. The three breaks alone take 38 seconds of real time, hence the long limit for this
    // test.
    cable.freeze();
    await maya.waitForTimeout(seconds * 1_000);
    cable.plugIn();
    await hearEachOther(`after ${seconds} seconds`);
  }

  // If only the server is unreachable, sound still goes directly from page to page. Muting is announced on reconnect.
  await cable.unplug();
  await maya.getByText('Reconnecting to Quorvel… your call continues').waitFor();
  const mute = { name: 'Mute', exact: true };
  await maya.getByRole('region', { name: 'Call with Sam' }).getByRole('button', mute).click();
  // Sam now hears only Theo. Theo still hears two people, because Maya muted herself in the call
  // and not in the channel.
  await expect.poll(() => Promise.all(everyone.map(countVoices))).toEqual([1, 2, 2]);
  // Sam's page already gets no sound from Maya, but the sign for it has to come through the
  // server.
  expect(await call.getByRole('img', { name: 'Muted' }).count()).toBe(0);
  cable.plugIn();
  await call.getByRole('img', { name: 'Muted' }).waitFor();
  await maya.getByRole('region', { name: 'Call with Sam' }).getByRole('button', { name: 'Unmute' }).click();
  await hearEachOther('with the server again');

  // After the call, everyone in the channel hears each other again.
  await maya.getByRole('button', { name: 'Expand call' }).click();
  await leaveCall(sam);
  await maya.getByText('Sam left the call').waitFor();
  await hearEachOther('without the call');
  // Sam's leaving does not end the call for Maya, so she leaves it herself before everyone
  // disconnects from the channel.
  await leaveCall(maya);
  for (const page of everyone) {
    await page.getByRole('button', { name: 'Disconnect' }).first().click();
    await expect.poll(() => getLiveDevices(page)).toEqual([]);
  }
}, 240_000);
