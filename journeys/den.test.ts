import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { arrive, look, startApp } from './app.ts';
import { drawnSmall } from './in3d.ts';

const app = startApp({ devices: true });

const PATIENT = { timeout: 180_000 };

async function comeHome(userName: string): Promise<Page> {
  const page = await app.visit(drawnSmall(app, { width: 940, height: 560 }));
  await arrive(page, userName);
  await page.getByRole('heading', { name: 'Home' }).waitFor();
  // The friends list moves down until everything has loaded.
  await page.waitForLoadState('networkidle', PATIENT);
  return page;
}

/** Waits until the den is open, then keeps the mouse free and the controls visible. */
async function settleIn(page: Page) {
  await page.getByRole('button', { name: 'Who is in this room' }).waitFor(PATIENT);
  await page.getByText(/^Opening .*…$/).waitFor({ state: 'detached', ...PATIENT });
  await page.evaluate(() => {
    setInterval(() => dispatchEvent(new PointerEvent('pointermove')), 1_000);
    HTMLElement.prototype.requestPointerLock = async () => undefined;
  });
}

async function press(page: Page, name: string) {
  const button = page.getByRole('button', { name, exact: true });
  await button.waitFor(PATIENT);
  await button.scrollIntoViewIfNeeded(PATIENT);
  await look(page);
  await button.click(PATIENT);
}

test('a friend visits a den, plays music and signs the guestbook while its owner decorates', async () => {
  const priya = await comeHome('priya');
  await press(priya, '🏡 Visit My Room');
  await settleIn(priya);

  const sam = await comeHome('sam');
  await press(sam, "Visit Priya's den");
  await sam.getByText('Waiting for the owner to approve your visit...').waitFor(PATIENT);
  await press(priya, 'Approve visit');
  await settleIn(sam);
  await expect
    .poll(() => priya.getByRole('button', { name: 'Who is in this room' }).innerText(), PATIENT)
    .toContain('2');

  await press(sam, 'Music');
  await sam.getByLabel('Song name or link').fill('Slow Tide');
  await sam.getByLabel('Song name or link').press('Enter');
  await sam.getByText('Now playing: Slow Tide').waitFor(PATIENT);
  await press(sam, 'Close music');
  await priya.getByText('Requested by Sam').waitFor(PATIENT);

  await press(sam, 'Guestbook');
  await sam.getByLabel('Note', { exact: true }).fill('Good lamp.');
  await press(sam, 'Leave it');
  await sam.getByText('Sam: Good lamp.').waitFor(PATIENT);
  await press(sam, 'Close guestbook');

  // Decorate with only the keyboard. Leaving without saving asks first.
  await press(priya, 'Decorate');
  const plan = priya.locator('svg[tabindex="0"]');
  await priya.getByRole('button', { name: 'Beanbag', exact: true }).press('Enter', PATIENT);
  await plan.press('Enter', PATIENT);
  await plan.press('Escape', PATIENT);
  await priya.getByText('31 pieces').waitFor(PATIENT);
  await press(priya, 'Close lounge');
  await press(priya, 'Keep editing');
  const builds = () => sam.locator('canvas[data-room-theme="Den"]').getAttribute('data-den-builds');
  const before = await builds();
  await press(priya, 'Save room');
  await priya.getByRole('button', { name: 'Decorate' }).waitFor(PATIENT);
  await expect.poll(builds, PATIENT).not.toBe(before);

  await press(priya, 'Guestbook');
  await priya.getByText('Sam: Good lamp.').waitFor(PATIENT);
  await press(priya, 'Close guestbook');
  await press(priya, 'Close lounge');
  await priya.getByRole('heading', { name: 'Home' }).waitFor(PATIENT);
}, 600_000);
