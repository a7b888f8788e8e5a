/*
 * Checks that the buttons and inputs shown in a 3D room can be tapped at their centre in windows
 * from wide desktop to small phone. The test first fills the room with chat text and open panels,
 * then changes window and text size together and polls unreachable until it returns an empty list.
 */
import type { Locator } from 'playwright-core';
import { expect, test } from 'vitest';
import { signInToPorch, startApp } from './app.ts';
import { visitWithoutDrawing } from './in3d.ts';

const app = startApp({ devices: true });
const LONG_TIMEOUT = { timeout: 90_000 };

/**
 * Returns the controls that can't be tapped because others cover them or they are outside the window. Scrolls
 * lists to reach each control.
 */
const unreachable = (room: Locator) =>
  room.evaluate(element =>
    [...element.querySelectorAll<HTMLElement>('button, input')]
      .filter(control => control.checkVisibility({ visibilityProperty: true }))
      .filter(control => {
        let list = control.parentElement;
        // Climbs to the nearest ancestor that scrolls vertically. If there is none, list ends up
        // null and the control is tested where it is.
        while (list && !/auto|scroll/.test(getComputedStyle(list).overflowY)) list = list.parentElement;
        // Moves the control to the top edge of its list: with tops at 500 and 200, the list
        // scrolls 300 further. The browser stops at the end of the list, so the position is
        // measured again afterwards.
        if (list) list.scrollTop += control.getBoundingClientRect().top - list.getBoundingClientRect().top;
        const { left, top, width, height } = control.getBoundingClientRect();
        // A hit on an icon inside the button counts, because contains accepts descendants. Outside
        // the window elementFromPoint returns null, contains gives false and the control is
        // reported.
        return !control.contains(document.elementFromPoint(left + width / 2, top + height / 2));
      })
      .map(({ ariaLabel, textContent }) => ariaLabel ?? textContent),
  );

test('the controls of a room never cover each other, whatever the window size', async () => {
  const page = await visitWithoutDrawing(app, { viewport: { width: 1440, height: 900 } });
  await signInToPorch(page, 'maya');
  await page
    .getByRole('button', { name: /^Night Lounge/ })
    .first()
    .click();
  await page.getByRole('toolbar', { name: 'Voice controls' }).waitFor(LONG_TIMEOUT);
  await page.getByRole('button', { name: 'Enter NightLounge room' }).first().click();
  const room = page.getByRole('dialog', { name: '3D Lounge in Night Lounge' });
  await room.getByText('Night Lounge · Connected').waitFor(LONG_TIMEOUT);
  await page.evaluate(() => {
    setInterval(() => dispatchEvent(new PointerEvent('pointermove')), 1_000);
  });
  const chatField = room.getByRole('textbox', { name: 'Say something to the room' });
  await chatField.fill('Is that chair free?');
  await chatField.press('Enter');
  await chatField.fill('And that one?');
  for (const name of ['Share your screen', 'Focus room TV', 'YouTube / load video'])
    await room.getByRole('button', { name, exact: true }).click(LONG_TIMEOUT);
  await room.getByText('Choose room screen').first().waitFor(LONG_TIMEOUT);

  for (const [width, height, textSize] of [
    [1440, 900, 20],
    [1161, 700, 15],
    [981, 600, 12],
    [780, 600, 15],
    [561, 700, 20],
    [390, 844, 15],
    [640, 360, 15],
  ] as const) {
    await page.setViewportSize({ width, height });
    // Sizes are relative to 15: 20 gives a scale of about 1.33, and 12 gives 0.8.
    await page.evaluate(size => document.body.style.setProperty('--font-scale', `${size / 15}`), textSize);
    await expect
      .poll(() => unreachable(room), { ...LONG_TIMEOUT, message: `${width} × ${height}` })
      .toEqual([]);
  }
}, 300_000);
