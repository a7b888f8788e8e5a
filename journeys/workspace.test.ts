/*
 * Plays four journeys in real browser pages: toasts, a long session without a reload, the members
 * panel, and the quick switcher with its menus. All of them take their pages from the one `app`,
 * and what one user does on one page is often awaited on the page of another. The order of the
 * steps matters: many of the waits are there because the next action needs what has just appeared
 * or gone.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { goToPorch, signInToHome, startApp } from './app.ts';
import { addCable } from './cable.ts';

const app = startApp();
const PHONE = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true };

const people = (page: Page) => page.getByRole('complementary', { name: 'Your people' });

/** Opens the quick switcher, types these letters and opens the first result. */
async function openByName(page: Page, letters: string) {
  await page.keyboard.press('Control+k');
  await page.keyboard.type(letters);
  // Enter opens whatever is selected, so it has to wait until the list shows a selected option.
  await page.getByRole('option', { selected: true }).waitFor();
  await page.keyboard.press('Enter');
}

/**
 * Right-clicks a person in the open tab of the members panel and returns the menu's labels from
 * top to bottom. The menu stays open, so a caller can go on to choose an entry, as the journey
 * with the report does.
 */
async function getMenuItems(page: Page, name: string): Promise<readonly string[]> {
  await people(page).getByRole('tabpanel').getByRole('button', { name }).click({ button: 'right' });
  const menu = page.getByRole('menu', { name: `${name} actions` });
  await menu.waitFor();
  // The prefix match also takes in `menuitemcheckbox` and `menuitemradio`. `allInnerTexts` reads
  // at once without waiting, hence the wait for the menu before it.
  return menu.locator('[role^=menuitem]').allInnerTexts();
}

test('a disappearing toast does not move the buttons of other toasts', async () => {
  const [maya, sam, theo] = await Promise.all([app.visit(), app.visit(), app.visit()]);
  await Promise.all([signInToHome(maya, 'maya'), signInToHome(sam, 'sam'), signInToHome(theo, 'theo')]);
  await goToPorch(theo);
  await theo.getByRole('button', { name: 'Invite to voice' }).last().click();
  const invite = theo.getByRole('button', { name: 'Invite Maya' });
  // The invite is made ready before the buzz is sent, so that a single click is enough to add the
  // second toast while the first is still showing.
  await invite.waitFor();
  await openByName(sam, 'maya');
  await sam.getByRole('button', { name: /^Buzz/ }).click();
  const buzz = maya.getByText('Sam buzzed you!');
  await buzz.waitFor();
  await invite.click();
  const toasts = maya.getByRole('region', { name: 'Friend activity notifications' });
  const join = toasts.getByRole('button', { name: 'Join' });
  await join.waitFor();
  // The box holds both position and size. It is taken before the wait for the buzz to go, so the
  // comparison spans the removal of that toast.
  const before = await join.boundingBox();
  await buzz.waitFor({ state: 'detached' });
  expect(await join.boundingBox()).toEqual(before);
});

test('an announcement, buzzes, an outage and a report do not reload the page', async () => {
  const sam = await app.visit();
  const cable = await addCable(sam);
  const announcement = { id: '7', level: 'warning', text: 'The lamp is changed at nine.' };
  await sam.route('**/api/announcement', route => route.fulfill({ json: announcement }));
  // The mark exists only in this document. A reload would build a new one without it, and the
  // count near the end would be 0 instead of 1.
  await sam.evaluate(() => document.documentElement.setAttribute('data-same-page', ''));
  const [maya] = await Promise.all([app.visit(PHONE), signInToHome(sam, 'sam')]);
  await signInToHome(maya, 'maya');

  await sam.getByText('The lamp is changed at nine.').waitFor();
  await sam.getByRole('button', { name: 'Close announcement' }).click();
  await sam.getByText('The lamp is changed at nine.').waitFor({ state: 'detached' });

  await openByName(sam, 'maya');
  await sam.getByRole('button', { name: /^Buzz/ }).click();
  await maya.getByText('Sam buzzed you!').waitFor();
  await maya.getByRole('button', { name: 'Buzz back' }).click();
  await sam.getByText('Maya buzzed you!').waitFor();

  await cable.unplug();
  // The notice must be seen first. Waiting only for it to be gone would succeed at once if it had
  // not appeared yet.
  await sam.getByText('Reconnecting to Quorvel…').waitFor();
  cable.plugIn();
  await sam.getByText('Reconnecting to Quorvel…').waitFor({ state: 'detached' });

  await openByName(sam, 'sofa');
  await getMenuItems(sam, 'Theo');
  await sam.getByRole('menuitem', { name: 'Report' }).click();
  const report = sam.getByRole('dialog', { name: 'Report @theo' });
  await report.waitFor();
  // The first reason has the focus.
  await sam.keyboard.press('ArrowDown');
  await report.getByRole('button', { name: 'Send report' }).click();
  await sam.getByRole('button', { name: 'Done' }).click();

  await sam.getByRole('button', { name: 'User Settings' }).click();
  expect(await sam.locator('[data-same-page]').count()).toBe(1);
  await sam.getByRole('button', { name: 'Log out' }).click();
  await sam.getByLabel('Username').waitFor();
});

test('the member panel can be resized on either side, shows what people play, and keeps its stage hidden after a reload', async () => {
  const sam = await app.openPorchAs('sam');
  await people(sam).getByText('+4 more in the member list').waitFor();
  const handle = sam.getByRole('separator', { name: 'Resize members panel' });
  const width = async () => (await people(sam).boundingBox())?.width;
  const drag = async (dx: number) => {
    // Measured again for each drag, because the handle moves with the edge of the panel.
    const box = await handle.boundingBox();
    const x = (box?.x ?? 0) + 4;
    await sam.mouse.move(x, 400);
    await sam.mouse.down();
    await sam.mouse.move(x + dx, 400, { steps: 4 });
    await sam.mouse.up();
  };
  expect(await width()).toBe(360);
  // The panel starts on the right, so moving its handle to the left widens it: 360 + 40 for this
  // key, then 400 + 60 for the drag.
  await handle.press('Shift+ArrowLeft');
  await expect.poll(width).toBe(400);
  await drag(-60);
  await expect.poll(width).toBe(460);

  await sam.getByRole('button', { name: 'User Settings' }).click();
  await sam.getByRole('button', { name: /^Layout/ }).click();
  await sam.getByRole('radiogroup', { name: 'Members panel' }).getByRole('radio', { name: 'Left' }).click();
  await sam.keyboard.press('Escape');
  // On the left side the handle sits on the other edge, so a drag to the left now narrows the
  // panel: 460 - 100 = 360.
  await drag(-100);
  await expect.poll(width).toBe(360);

  await people(sam).getByRole('button', { name: 'Hide the stage' }).click();
  await people(sam)
    .getByRole('tab', { name: /^Activity/ })
    .click();
  await people(sam).getByText('Playing Paper Harbor').waitFor();
  await people(sam)
    .getByRole('button', { name: /^Watched/ })
    .click();
  await expect
    .poll(() =>
      people(sam)
        .getByText(/^Played /)
        .count(),
    )
    .toBe(1);

  await sam.reload();
  await goToPorch(sam);
  await people(sam)
    .getByRole('button', { name: /^Hanging out/ })
    .waitFor();
  expect(await width()).toBe(360);
});

test('the quick switcher finds servers, people and channels, and menus only offer what the user has permission to do', async () => {
  const [sam, maya] = await Promise.all([app.visit(), app.openPorchAs('maya')]);
  await signInToHome(sam, 'sam');
  await sam.getByRole('heading', { name: 'Home' }).waitFor();
  // Choosing a server in the quick switcher opens its first channel.
  await openByName(sam, 'sunday');
  await sam.getByRole('heading', { name: 'match-day' }).waitFor();
  await openByName(sam, 'kofi');
  await sam.getByRole('textbox', { name: /^Message/ }).waitFor();
  // The text field's label begins with "Message" in a channel too. The name of the log is what
  // shows that the conversation with Kofi is open.
  await sam.getByRole('log', { name: /Kofi/ }).waitFor();
  await openByName(sam, 'sofa');
  await sam.getByRole('heading', { name: 'the-sofa' }).waitFor();

  const forEveryone = ['Profile', 'Message', 'Call', 'Mute', 'Disable Video', 'Block', 'Report'];
  // The whole list is compared, in order, so an extra entry such as Kick would fail here.
  expect(await getMenuItems(sam, 'Maya')).toEqual(forEveryone);
  const mayas = await getMenuItems(maya, 'Sam');
  expect(mayas).toEqual([...forEveryone, 'Roles', 'Kick', 'Ban']);
});
