/*
 * Follows a visit to a den from both sides: Priya opens hers, Sam asks to come in, and she
 * approves. What Sam does there, such as requesting a song or signing the guestbook, must show up
 * on Priya's page, and the furniture she saves must reach Sam's. Nearly every step has a long
 * timeout, because two 3D rooms run at once. The order matters: Priya must be in her den to
 * approve, and Sam must still be there when she saves.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { signInToHome, startApp } from './app.ts';
import { getSmallRoomOptions } from './in3d.ts';

const app = startApp({ devices: true, otherServer: true });

const LONG_TIMEOUT = { timeout: 180_000 };

async function openHome(userName: string): Promise<Page> {
  const page = await app.visit(getSmallRoomOptions(app, { width: 940, height: 560 }));
  await signInToHome(page, userName);
  await page.getByRole('heading', { name: 'Home' }).waitFor();
  // Wait, because the friends list moves down until everything has loaded.
  await page.waitForLoadState('networkidle', LONG_TIMEOUT);
  return page;
}

/** Waits until the den is open. Then stops the room from capturing the mouse and hiding its controls. */
async function waitForDen(page: Page) {
  // The controls can appear while the room is still opening, so wait for both signs.
  await page.getByRole('button', { name: 'Who is in this room' }).waitFor(LONG_TIMEOUT);
  await page.getByText(/^Opening .*…$/).waitFor({ state: 'detached', ...LONG_TIMEOUT });
  await page.evaluate(() => {
    // These changes belong to the loaded page, and a reload would undo them.
    setInterval(() => dispatchEvent(new PointerEvent('pointermove')), 1_000);
    HTMLElement.prototype.requestPointerLock = async () => undefined;
  });
}

const press = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).click(LONG_TIMEOUT);

test('a friend visits a den, plays music and signs the guestbook while its owner decorates', async () => {
  const priya = await openHome('priya');
  await press(priya, '🏡 Visit My Room');
  await waitForDen(priya);

  const sam = await openHome('sam');
  await press(sam, "Visit Priya's den");
  await sam.getByText('Waiting for the owner to approve your visit...').waitFor(LONG_TIMEOUT);
  await press(priya, 'Approve visit');
  await waitForDen(sam);
  // Priya's own page must count both people before the visit goes on.
  await expect
    .poll(() => priya.getByRole('button', { name: 'Who is in this room' }).innerText(), LONG_TIMEOUT)
    .toContain('2');

  await press(sam, 'Music');
  await sam.getByLabel('Song name or link').fill('Slow Tide');
  await sam.getByLabel('Song name or link').press('Enter');
  await sam.getByText('Now playing: Slow Tide').waitFor(LONG_TIMEOUT);
  await press(sam, 'Close music');
  await priya.getByText('Requested by Sam').waitFor(LONG_TIMEOUT);

  await press(sam, 'Guestbook');
  await sam.getByLabel('Note', { exact: true }).fill('Good lamp.');
  await press(sam, 'Leave it');
  await sam.getByText('Sam: Good lamp.').waitFor(LONG_TIMEOUT);
  await press(sam, 'Close guestbook');

  // Decorate with only the keyboard. Leaving without saving asks first.
  await press(priya, 'Decorate');
  const plan = priya.locator('svg[tabindex="0"]');
  // `press` focuses an element before sending the key, so no mouse is needed to choose the beanbag
  // and put it on the plan.
  await priya.getByRole('button', { name: 'Beanbag', exact: true }).press('Enter', LONG_TIMEOUT);
  await plan.press('Enter', LONG_TIMEOUT);
  await plan.press('Escape', LONG_TIMEOUT);
  await priya.getByText('31 pieces').waitFor(LONG_TIMEOUT);
  await press(priya, 'Close lounge');
  // Staying keeps the unsaved beanbag, which is then saved below.
  await press(priya, 'Keep editing');
  const builds = () => sam.locator('canvas[data-room-theme="Den"]').getAttribute('data-den-builds');
  // Read the value before saving. Only a difference counts, so the test doesn't depend on how
  // often Sam's room was built earlier.
  const before = await builds();
  await press(priya, 'Save room');
  await priya.getByRole('button', { name: 'Decorate' }).waitFor(LONG_TIMEOUT);
  await expect.poll(builds, LONG_TIMEOUT).not.toBe(before);

  // Sam wrote the note on his own page. Here, it must have reached the owner's guestbook.
  await press(priya, 'Guestbook');
  await priya.getByText('Sam: Good lamp.').waitFor(LONG_TIMEOUT);
  await press(priya, 'Close guestbook');
  await press(priya, 'Close lounge');
  await priya.getByRole('heading', { name: 'Home' }).waitFor(LONG_TIMEOUT);
}, 600_000);
