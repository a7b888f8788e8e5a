/*
 * Plays two games at one table through three browser pages: Sam's, which has touch and a cable
 * that can be unplugged, Maya's, and that of Ines, who only watches. Every guest enters the same
 * way: a second connection claims the seat first, and the page then enters the room and waits for
 * the table's panel. The steps build on each other, as the moves add up to one checkmate and the
 * second game is set up after it. A move is looked for on the opponent's page before the reply is
 * made.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { openRoomHub, signIn } from '../localserver/testPerson.ts';
import { signInToPorch, startApp } from './app.ts';
import { addCable } from './cable.ts';
import { visitWithoutDrawing } from './in3d.ts';

const app = startApp({ devices: true });
/**
 * Applies to a single wait. The whole test has ten minutes, so one stuck step fails by itself, at
 * its own locator, before the test runs out of time.
 */
const LONG_TIMEOUT = { timeout: 90_000 };

/** Two armchairs facing each other across the first table, and a stool beside it. */
const SEATS = { maya: 6, sam: 7, ines: 10 } as const;
type Guest = keyof typeof SEATS;

/**
 * Takes this guest's seat through another connection, and leaves. When the guest enters soon after, the room puts
 * them back in their last seat.
 */
async function takeSeat(guest: Guest) {
  const person = await signIn(app.server, guest);
  const { body: servers } = await person.request('GET', '/api/servers');
  const [porch] = servers.filter(({ name }: { name: string }) => name === 'The Back Porch');
  const { body: channels } = await person.request('GET', `/api/servers/${porch.id}/channels`);
  const room = channels.find(({ name }: { name: string }) => name === 'Game table');
  const { hub } = await openRoomHub(app.server, person);
  await hub.invoke('Join', room.id);
  await hub.invoke('MoveAt', 0, 0, 0, SEATS[guest], 0);
  await hub.stop();
}

/**
 * The order matters: the page joins the channel, the other connection then takes the seat and
 * leaves, and only after that does the page enter the room. The panel appearing is the sign that
 * the guest has arrived at the table.
 */
async function enterSeated(page: Page, guest: Guest) {
  await page
    .getByRole('button', { name: /^Game table/ })
    .first()
    .click();
  await page.getByRole('toolbar', { name: 'Voice controls' }).waitFor(LONG_TIMEOUT);
  await takeSeat(guest);
  await page.getByRole('button', { name: 'Enter GameRoom room' }).first().click();
  await getPanel(page).waitFor(LONG_TIMEOUT);
}

const getPanel = (page: Page) => page.getByRole('complementary', { name: 'Table 1 panel' });

/** Chooses squares with only the keyboard. */
async function chooseSquares(page: Page, board: string, ...names: readonly string[]) {
  for (const name of names) {
    // A name given as a string matches any part of a label. 'f2,' therefore needs a label that
    // goes on after the square's name, while 'f3' matches with or without more text.
    const square = page.getByRole('group', { name: board, exact: true }).getByRole('button', { name });
    await square.first().focus(LONG_TIMEOUT);
    await page.keyboard.press('Enter');
  }
}
const waitForText = (page: Page, text: string) =>
  getPanel(page).getByText(text).first().waitFor(LONG_TIMEOUT);

test('two friends play at a table while a third watches', async () => {
  // Without hasTouch, Playwright refuses the tap further down.
  const sam = await visitWithoutDrawing(app, { hasTouch: true });
  const cable = await addCable(sam);
  await signInToPorch(sam, 'sam');
  const [maya, ines] = [await visitWithoutDrawing(app), await visitWithoutDrawing(app)];
  await signInToPorch(maya, 'maya');
  await signInToPorch(ines, 'ines');
  await enterSeated(ines, 'ines');
  await enterSeated(sam, 'sam');
  await getPanel(sam).getByRole('radio', { name: 'Chess' }).check(LONG_TIMEOUT);
  // While the room's controls are hidden, the panel stays visible and reacts to the first tap.
  await sam.locator('.lounge-ui-idle').waitFor(LONG_TIMEOUT);
  const slow = getPanel(sam).getByRole('radio', { name: 'Slow' });
  // One tap and one reading without polling, so a tap that merely brought the controls back would
  // fail the test.
  await slow.tap(LONG_TIMEOUT);
  expect(await slow.isChecked()).toBe(true);
  await getPanel(sam).getByRole('button', { name: 'Set up table' }).click(LONG_TIMEOUT);
  await waitForText(sam, 'The game starts when every seat is taken.');
  // Maya enters last, because the message about empty seats can only be seen while her chair is
  // free.
  await enterSeated(maya, 'maya');

  await waitForText(maya, 'Maya (you)');
  // The Escape key goes back one step at a time: it deselects the piece, then leaves the game, then the room.
  await chooseSquares(maya, 'Chess', 'f2,');
  const picked = maya.getByRole('button', { name: /selected/ });
  await picked.waitFor(LONG_TIMEOUT);
  // Choosing a square left the focus on that square's button. Escape has to reach the room
  // instead.
  await maya.locator('canvas').first().focus(LONG_TIMEOUT);
  await maya.keyboard.press('Escape');
  await picked.waitFor({ state: 'detached', ...LONG_TIMEOUT });
  await getPanel(maya).waitFor(LONG_TIMEOUT);
  await maya.keyboard.press('Escape');
  const backToTable = maya.getByText('Back to table');
  // Waiting for 'attached' and sending the click event directly works even if the button is
  // invisible or covered.
  await backToTable.waitFor({ state: 'attached', ...LONG_TIMEOUT });
  await backToTable.dispatchEvent('click');
  // Escape dropped the piece, so f2 is chosen again. The game is the shortest possible mate: f3,
  // e5, g4, then the queen from d8 to h4.
  await chooseSquares(maya, 'Chess', 'f2,', 'f3');
  await waitForText(sam, 'f3');
  await chooseSquares(sam, 'Chess', 'e7,', 'e5');
  await waitForText(maya, 'e5');

  await cable.unplug();
  await getPanel(sam).waitFor({ state: 'detached', ...LONG_TIMEOUT });
  // Maya moves while Sam is cut off, so his page can only learn of g4 after the cable is back.
  await chooseSquares(maya, 'Chess', 'g2,', 'g4');
  cable.plugIn();
  await waitForText(sam, 'g4');
  await chooseSquares(sam, 'Chess', 'd8,', 'h4');
  for (const page of [sam, maya, ines]) await waitForText(page, 'Sam won by checkmate');

  await getPanel(maya).getByRole('radio', { name: 'Backgammon' }).check(LONG_TIMEOUT);
  await getPanel(maya).getByRole('button', { name: 'Set up table' }).click(LONG_TIMEOUT);
  await waitForText(ines, 'Backgammon');
  await getPanel(sam).getByRole('button', { name: 'Resign' }).click(LONG_TIMEOUT);
  // The count is read at once, without waiting. That is sound here because Sam's own Resign button
  // has just been clicked, so the game is already running.
  expect(await getPanel(ines).getByRole('button', { name: 'Resign' }).count()).toBe(0);
  await getPanel(sam).getByRole('button', { name: 'Confirm resign' }).click(LONG_TIMEOUT);
  for (const page of [sam, maya, ines]) {
    await waitForText(page, 'Sam left the game');
    await waitForText(page, 'Maya won');
  }
}, 600_000);
