import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { enter, startApp } from './app.ts';
import { putCableIn } from './cable.ts';
import { drawnSmall } from './in3d.ts';

const app = startApp({ devices: true });

const PATIENT = { timeout: 180_000 };

const roomOf = (page: Page) => page.getByRole('dialog', { name: '3D Lounge in Night Lounge' });

/** Joins a voice channel of The Back Porch and enters its 3D room. */
async function walkIn(page: Page) {
  await page
    .getByRole('button', { name: /^Night Lounge/ })
    .first()
    .click();
  await page.getByRole('toolbar', { name: 'Voice controls' }).waitFor(PATIENT);
  await page.getByRole('button', { name: 'Enter NightLounge room' }).first().click();
  await roomOf(page).getByText('Night Lounge · Connected').waitFor(PATIENT);
  // Move the mouse regularly: otherwise the controls hide and ignore clicks.
  await page.evaluate(() => {
    setInterval(() => dispatchEvent(new PointerEvent('pointermove')), 1_000);
  });
}

const press = (page: Page, name: string) =>
  roomOf(page).getByRole('button', { name, exact: true }).click(PATIENT);

const television = (page: Page) =>
  roomOf(page).frameLocator('iframe[title="Shared room YouTube video"]').getByRole('main');

/** The position in the video, in seconds. */
const playedSeconds = async (page: Page) => {
  const [, minutes, seconds] = /(\d+):(\d+)/.exec((await television(page).textContent()) ?? '') ?? [];
  return Number(minutes) * 60 + Number(seconds);
};

test('two people meet in a 3D room, chat and watch a video together', async () => {
  const sam = await app.visit(drawnSmall(app));
  const cable = await putCableIn(sam);
  await enter(sam, 'sam');
  const maya = await app.enterAs('maya', drawnSmall(app));
  await walkIn(maya);
  await walkIn(sam);
  for (const page of [maya, sam]) {
    await expect
      .poll(() => roomOf(page).getByRole('button', { name: 'Who is in this room' }).innerText(), PATIENT)
      .toContain('2');
  }

  const say = roomOf(sam).getByRole('textbox', { name: 'Say something to the room' });
  await say.fill('Is that chair free?');
  await say.press('Enter');
  await press(maya, 'Room chat');
  await roomOf(maya).getByText('Is that chair free?').first().waitFor(PATIENT);
  await roomOf(sam).getByText('Seen').waitFor(PATIENT);

  await press(maya, 'Focus room TV');
  await press(maya, 'YouTube / load video');
  await roomOf(maya)
    .getByPlaceholder('YouTube video or playlist link')
    .fill('https://youtu.be/qLr0Porch42?t=1m');
  await press(maya, 'Play');
  await television(sam).waitFor(PATIENT);
  await expect
    .poll(async () => Math.abs((await playedSeconds(sam)) - (await playedSeconds(maya))), PATIENT)
    .toBeLessThan(4);

  // In the middle of a sentence, Sam looks something up without leaving the room.
  await say.pressSequentially('Then I');
  await press(sam, 'Open personal tablet');
  const tablet = sam.getByRole('dialog', { name: 'Personal tablet' });
  await tablet.getByRole('button', { name: 'Back to room' }).waitFor(PATIENT);
  await sam.keyboard.press('Escape');
  await tablet.waitFor({ state: 'detached', ...PATIENT });
  await expect.poll(() => say.evaluate(field => field.matches(':focus')), PATIENT).toBe(true);
  await sam.keyboard.type(' sit');
  expect(await say.inputValue()).toBe('Then I sit');

  await cable.pull();
  await roomOf(sam).getByText('Reconnecting...').waitFor(PATIENT);
  cable.plugIn();
  await roomOf(sam).getByText('Night Lounge · Connected').waitFor(PATIENT);
  await roomOf(sam).getByText('Is that chair free?').first().waitFor(PATIENT);

  await press(maya, 'Close lounge');
  await roomOf(maya).waitFor({ state: 'detached' });
  await maya.getByRole('toolbar', { name: 'Voice controls' }).waitFor(PATIENT);
  await expect
    .poll(() => roomOf(sam).getByRole('button', { name: 'Who is in this room' }).innerText(), PATIENT)
    .toContain('1');
}, 600_000);

test("the voice call continues if the 3D room can't load or the browser has no 3D", async () => {
  const noor = await app.visit(drawnSmall(app));
  await noor.addInitScript(() => {
    const { getContext } = HTMLCanvasElement.prototype;
    HTMLCanvasElement.prototype.getContext = function (
      this: HTMLCanvasElement,
      kind: string,
      ...more: unknown[]
    ) {
      return kind.startsWith('webgl') ? null : Reflect.apply(getContext, this, [kind, ...more]);
    } as typeof getContext;
  });
  await noor.reload();
  await enter(noor, 'noor');
  // Block the code before joining: joining already loads it in advance.
  const code = /\/Lounge-[^/]*\.js/;
  await noor.route(code, route => route.abort());
  await noor
    .getByRole('button', { name: /^Night Lounge/ })
    .first()
    .click();
  const enterRoom = () => noor.getByRole('button', { name: 'Enter NightLounge room' }).first().click(PATIENT);
  await enterRoom();
  await noor.getByText('3D room could not load. Your voice call is still active.').waitFor(PATIENT);
  await noor.getByRole('button', { name: 'Close room' }).click();
  await noor.unroute(code);
  await enterRoom();
  await roomOf(noor).getByText('3D is unavailable on this device.').waitFor(PATIENT);
  await press(noor, 'Leave 3D room');
  await noor.getByRole('toolbar', { name: 'Voice controls' }).waitFor(PATIENT);
}, 240_000);
