import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { openRoomHub, signIn } from '../localserver/testPerson.ts';
import { enter, startApp } from './app.ts';
import { putCableIn } from './cable.ts';
import { visitUnseen } from './in3d.ts';

const app = startApp({ devices: true });
const PATIENT = { timeout: 90_000 };

/** Two armchairs facing each other across the first table, and a stool beside it. */
const SEATS = { maya: 6, sam: 7, ines: 10 } as const;
type Guest = keyof typeof SEATS;

/** Takes this guest's seat through another connection. The room puts people who return soon back in their last seat. */
async function keepSeat(guest: Guest) {
  const person = await signIn(app.server, guest);
  const { body: servers } = await person.ask('GET', '/api/servers');
  const [porch] = servers.filter(({ name }: { name: string }) => name === 'The Back Porch');
  const { body: channels } = await person.ask('GET', `/api/servers/${porch.id}/channels`);
  const room = channels.find(({ name }: { name: string }) => name === 'Game table');
  const { hub } = await openRoomHub(app.server, person);
  await hub.invoke('Join', room.id);
  await hub.invoke('MoveAt', 0, 0, 0, SEATS[guest], 0);
  await hub.stop();
}

/** Enters the game room, in the guest's seat. */
async function sitDown(page: Page, guest: Guest) {
  await page
    .getByRole('button', { name: /^Game table/ })
    .first()
    .click();
  await page.getByRole('toolbar', { name: 'Voice controls' }).waitFor(PATIENT);
  await keepSeat(guest);
  await page.getByRole('button', { name: 'Enter GameRoom room' }).first().click();
  await panelOf(page).waitFor(PATIENT);
}

const panelOf = (page: Page) => page.getByRole('complementary', { name: 'Table 1 panel' });

/** Chooses squares with only the keyboard. */
async function choose(page: Page, board: string, ...names: readonly string[]) {
  for (const name of names) {
    const square = page.getByRole('group', { name: board, exact: true }).getByRole('button', { name });
    await square.first().focus(PATIENT);
    await page.keyboard.press('Enter');
  }
}
const sees = (page: Page, text: string) => panelOf(page).getByText(text).first().waitFor(PATIENT);

test('two friends play at a table while a third watches', async () => {
  const sam = await visitUnseen(app);
  const cable = await putCableIn(sam);
  await enter(sam, 'sam');
  const [maya, ines] = [await visitUnseen(app), await visitUnseen(app)];
  await enter(maya, 'maya');
  await enter(ines, 'ines');
  await sitDown(ines, 'ines');
  await sitDown(sam, 'sam');
  await panelOf(sam).getByRole('radio', { name: 'Chess' }).check(PATIENT);
  await panelOf(sam).getByRole('radio', { name: 'Slow' }).check(PATIENT);
  await panelOf(sam).getByRole('button', { name: 'Set up table' }).click(PATIENT);
  await sees(sam, 'The game starts when every seat is taken.');
  await sitDown(maya, 'maya');

  await sees(maya, 'Maya (you)');
  // The Escape key goes back one step at a time: it puts the piece back, then leaves the game, then the room.
  await choose(maya, 'Chess', 'f2,');
  const picked = maya.getByRole('button', { name: /selected/ });
  await picked.waitFor(PATIENT);
  await maya.locator('canvas').first().focus(PATIENT);
  await maya.keyboard.press('Escape');
  await picked.waitFor({ state: 'detached', ...PATIENT });
  await panelOf(maya).waitFor(PATIENT);
  await maya.keyboard.press('Escape');
  const backToTable = maya.getByText('Back to table');
  await backToTable.waitFor({ state: 'attached', ...PATIENT });
  await backToTable.dispatchEvent('click');
  await choose(maya, 'Chess', 'f2,', 'f3');
  await sees(sam, 'f3');
  await choose(sam, 'Chess', 'e7,', 'e5');
  await sees(maya, 'e5');

  await cable.pull();
  await sees(sam, 'Resyncing the game…');
  await choose(maya, 'Chess', 'g2,', 'g4');
  cable.plugIn();
  await sees(sam, 'g4');
  await choose(sam, 'Chess', 'd8,', 'h4');
  for (const page of [sam, maya, ines]) await sees(page, 'Sam won by checkmate');

  // They play again, this time backgammon.
  await panelOf(maya).getByRole('radio', { name: 'Backgammon' }).check(PATIENT);
  await panelOf(maya).getByRole('button', { name: 'Set up table' }).click(PATIENT);
  await sees(ines, 'Backgammon');
  await panelOf(sam).getByRole('button', { name: 'Resign' }).click(PATIENT);
  expect(await panelOf(ines).getByRole('button', { name: 'Resign' }).count()).toBe(0);
  await panelOf(sam).getByRole('button', { name: 'Confirm resign' }).click(PATIENT);
  for (const page of [sam, maya, ines]) {
    await sees(page, 'Sam left the game');
    await sees(page, 'Maya won');
  }
}, 600_000);
