/*
 * Takes people through the 3D room of a voice channel: first two who share a chat, a video and an
 * interrupted connection, then one whose room fails in two different ways while the call goes on.
 * The helpers search inside the dialog that getRoom finds, so a person must have entered the room
 * before they are used. The second test joins step by step instead of calling enterRoom3d, because
 * its room isn't meant to reach the connected state that enterRoom3d waits for.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { signInToPorch, startApp } from './app.ts';
import { addCable } from './cable.ts';
import { getSmallRoomOptions } from './in3d.ts';

const app = startApp({ devices: true });

/**
 * Playwright's waits and expect.poll both read this option, in milliseconds. One step may take 3
 * minutes, within the 10 and 4 minutes that the two tests get in total.
 */
const LONG_TIMEOUT = { timeout: 180_000 };

const getRoom = (page: Page) => page.getByRole('dialog', { name: '3D Lounge in Night Lounge' });

/** Joins a voice channel of The Back Porch and enters its 3D room. */
async function enterRoom3d(page: Page) {
  await page
    .getByRole('button', { name: /^Night Lounge/ })
    .first()
    .click();
  await page.getByRole('toolbar', { name: 'Voice controls' }).waitFor(LONG_TIMEOUT);
  await page.getByRole('button', { name: 'Enter NightLounge room' }).first().click();
  await getRoom(page).getByText('Night Lounge · Connected').waitFor(LONG_TIMEOUT);
  // Move the mouse regularly: otherwise the controls hide and ignore clicks.
  await page.evaluate(() => {
    setInterval(() => dispatchEvent(new PointerEvent('pointermove')), 1_000);
  });
}

/**
 * Exact matching keeps a short name such as 'Play' from matching longer names that contain it.
 * Playwright refuses to click when several elements match.
 */
const press = (page: Page, name: string) =>
  getRoom(page).getByRole('button', { name, exact: true }).click(LONG_TIMEOUT);

const television = (page: Page) =>
  getRoom(page).frameLocator('iframe[title="Shared room YouTube video"]').getByRole('main');

const getPlayedSeconds = async (page: Page) => {
  // Reads the first minutes:seconds pair in the player's text, so '1:07' gives 1 * 60 + 7 = 67.
  // Without a match the result is NaN, which is not less than any limit, so the polling below
  // simply tries again.
  const [, minutes, seconds] = /(\d+):(\d+)/.exec((await television(page).textContent()) ?? '') ?? [];
  return Number(minutes) * 60 + Number(seconds);
};

test('two people meet in a 3D room, chat and watch a video together', async () => {
  const sam = await app.visit(getSmallRoomOptions(app));
  const cable = await addCable(sam);
  await signInToPorch(sam, 'sam');
  const maya = await app.openPorchAs('maya', getSmallRoomOptions(app));
  await enterRoom3d(maya);
  await enterRoom3d(sam);
  for (const page of [maya, sam]) {
    await expect
      .poll(
        () => getRoom(page).getByRole('button', { name: 'Who is in this room' }).innerText(),
        LONG_TIMEOUT,
      )
      .toContain('2');
  }

  const chatField = getRoom(sam).getByRole('textbox', { name: 'Say something to the room' });
  await chatField.fill('Is that chair free?');
  await chatField.press('Enter');
  await press(maya, 'Room chat');
  await getRoom(maya).getByText('Is that chair free?').first().waitFor(LONG_TIMEOUT);
  await getRoom(sam).getByText('Seen').waitFor(LONG_TIMEOUT);

  await press(maya, 'Focus room TV');
  await press(maya, 'YouTube / load video');
  await getRoom(maya)
    .getByPlaceholder('YouTube video or playlist link')
    .fill('https://youtu.be/qLr0Porch42?t=1m');
  await press(maya, 'Play');
  await television(sam).waitFor(LONG_TIMEOUT);
  // The videos keep playing and the two times are read one after the other, so they can't be
  // expected to be equal. With 63 and 66 seconds the difference of 3 passes; with 63 and 67 it
  // doesn't.
  await expect
    .poll(async () => Math.abs((await getPlayedSeconds(sam)) - (await getPlayedSeconds(maya))), LONG_TIMEOUT)
    .toBeLessThan(4);

  // In the middle of a sentence, Sam looks something up without leaving the room.
  await chatField.pressSequentially('Then I');
  await press(sam, 'Open personal tablet');
  const tablet = sam.getByRole('dialog', { name: 'Personal tablet' });
  await tablet.getByRole('button', { name: 'Back to room' }).waitFor(LONG_TIMEOUT);
  await sam.keyboard.press('Escape');
  await tablet.waitFor({ state: 'detached', ...LONG_TIMEOUT });
  // Keyboard.type sends its keys to whatever has the focus, so wait until closing the tablet has
  // given it back to the chat field. Otherwise ' sit' could be lost.
  await expect.poll(() => chatField.evaluate(field => field.matches(':focus')), LONG_TIMEOUT).toBe(true);
  await sam.keyboard.type(' sit');
  expect(await chatField.inputValue()).toBe('Then I sit');

  await cable.unplug();
  // Wait for the interruption to show first. Without this step, the 'Connected' text from before
  // could satisfy the wait that follows plugging in.
  await getRoom(sam).getByText('Reconnecting...').waitFor(LONG_TIMEOUT);
  cable.plugIn();
  await getRoom(sam).getByText('Night Lounge · Connected').waitFor(LONG_TIMEOUT);
  await getRoom(sam).getByText('Is that chair free?').first().waitFor(LONG_TIMEOUT);

  await press(maya, 'Close lounge');
  await getRoom(maya).waitFor({ state: 'detached' });
  // Leaving the 3D room must not end the call: Maya keeps her voice controls while Sam's count of
  // people in the room falls to 1.
  await maya.getByRole('toolbar', { name: 'Voice controls' }).waitFor(LONG_TIMEOUT);
  await expect
    .poll(() => getRoom(sam).getByRole('button', { name: 'Who is in this room' }).innerText(), LONG_TIMEOUT)
    .toContain('1');
}, 600_000);

test("the voice call continues if the 3D room can't load or the browser doesn't support 3D", async () => {
  const noor = await app.visit(getSmallRoomOptions(app));
  // An init script runs in documents loaded after it was added, before their own scripts. The page
  // is already open, so it takes the reload below to apply it.
  await noor.addInitScript(() => {
    const { getContext } = HTMLCanvasElement.prototype;
    HTMLCanvasElement.prototype.getContext = function (
      this: HTMLCanvasElement,
      kind: string,
      ...more: unknown[]
    ) {
      // Null is how a browser reports a context it doesn't support. This covers 'webgl' and
      // 'webgl2', while '2d' still reaches the original method with the right canvas.
      return kind.startsWith('webgl') ? null : Reflect.apply(getContext, this, [kind, ...more]);
    } as typeof getContext;
  });
  await noor.reload();
  await signInToPorch(noor, 'noor');
  // Block the code before joining: joining already loads it in advance.
  const code = /\/Lounge-[^/]*\.js/;
  await noor.route(code, route => route.abort());
  await noor
    .getByRole('button', { name: /^Night Lounge/ })
    .first()
    .click();
  const enterRoom = () =>
    noor.getByRole('button', { name: 'Enter NightLounge room' }).first().click(LONG_TIMEOUT);
  await enterRoom();
  await noor.getByText('3D room could not load. Your voice call is still active.').waitFor(LONG_TIMEOUT);
  await noor.getByRole('button', { name: 'Close room' }).click();
  // With the code available again, the second attempt gets past loading and runs into the missing
  // WebGL instead, which has its own message.
  await noor.unroute(code);
  await enterRoom();
  await getRoom(noor).getByText('3D is unavailable on this device.').waitFor(LONG_TIMEOUT);
  await press(noor, 'Leave 3D room');
  await noor.getByRole('toolbar', { name: 'Voice controls' }).waitFor(LONG_TIMEOUT);
}, 240_000);
