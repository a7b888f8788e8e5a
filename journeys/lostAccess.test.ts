/*
 * Follows unfinished writing through the loss of a channel, of membership and finally of the whole
 * server. Maya acts through the API as the owner of a new server, while Theo works in a browser
 * and writes drafts in two channels. After each loss, the page must show a notice whose button
 * copies the drafts, and after the first two the drafts must be back in their fields. The stages
 * build on each other: the channel Theo last had open decides which drafts a notice is expected to
 * copy.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Channel } from '#contract/places/servers.ts';
import { signIn as connect } from '../localserver/testPerson.ts';
import { message, pause, sendMessage, signInToHome, startApp } from './app.ts';

const app = startApp();

/**
 * The names become the labels of the entry form, which the draft helpers use to find the fields.
 */
const COLUMNS = [
  { id: 'dish', name: 'Dish', type: 'text', options: [] },
  { id: 'notes', name: 'Notes', type: 'text', options: [] },
];

/** Starts a message, an edit, a poll and a table entry, and leaves all of them unfinished. */
async function writeDrafts(theo: Page) {
  await theo.getByRole('button', { name: /^general/ }).click();
  await sendMessage(theo, 'I bring soup');
  await message(theo, 'I bring soup').hover();
  await theo.getByRole('button', { name: 'More', exact: true }).click();
  await theo.getByRole('menuitem', { name: 'Edit' }).click();
  await theo.getByLabel('Edit message').fill('I bring stew');
  // The edit above is still open, so this channel holds an edit and a new message at once.
  await theo.getByLabel('Message #general').fill('And who brings');
  await theo.getByRole('button', { name: 'Create a poll' }).click();
  await theo.getByLabel('Question').fill('Bowls or plates?');
  await theo.getByLabel('Option 1').fill('Bowls');
  // Closes the poll without creating it. What was entered has to outlive the closed dialog, as
  // with the table entry below.
  await theo.keyboard.press('Escape');
  await theo.getByRole('button', { name: /^menu/ }).click();
  await theo.getByRole('button', { name: 'Add entry' }).click();
  await theo.getByLabel('Dish').fill('Plum cake');
  await theo.getByLabel('Notes').fill('Without the stones');
  await theo.keyboard.press('Escape');
}

/**
 * The expected clipboard text, one field per line. The new message comes before the edit, although
 * it was written after it.
 */
const IN_GENERAL = ['And who brings', 'I bring stew', 'Bowls or plates?', 'Bowls'].join('\n');
const IN_MENU = ['Plum cake', 'Without the stones'].join('\n');

/**
 * Only opens and closes what was left unfinished, so the drafts stay as they are and can be
 * checked again later. It ends in general, and the notices about Attic after it are expected to
 * copy that channel's drafts.
 */
async function checkDrafts(theo: Page) {
  await theo.getByRole('button', { name: /^menu/ }).click();
  await theo.getByRole('button', { name: 'Add entry' }).click();
  expect(await theo.getByLabel('Notes').inputValue()).toBe('Without the stones');
  await theo.keyboard.press('Escape');
  await theo.getByRole('button', { name: /^general/ }).click();
  // Polled because the channel has just been opened. The edit is read once this draft is there.
  await expect.poll(() => theo.getByLabel('Message #general').inputValue()).toBe('And who brings');
  expect(await theo.getByLabel('Edit message').inputValue()).toBe('I bring stew');
  await theo.getByRole('button', { name: 'Create a poll' }).click();
  expect(await theo.getByLabel('Option 1').inputValue()).toBe('Bowls');
  await theo.keyboard.press('Escape');
}

test('keeps all drafts when a channel or server becomes unavailable, and restores them when it is back', async () => {
  const maya = await connect(app.server, 'maya');
  const make = async (path: string, body: object) => (await maya.request('POST', path, body)).body;
  // The path of the new server, which serves as the prefix for its channels, roles, invites,
  // members and bans.
  const attic = `/api/servers/${(await make('/api/servers', { name: 'Attic', iconColor: '#ff8552' })).id}`;
  const menu: Channel = await make(`${attic}/channels`, { name: 'menu', type: 'Text' });
  const table = `/api/channels/${menu.id}/table/`;
  const plain = (await maya.request('GET', table)).body;
  // Sends the settings just read back with two of them replaced, so the others keep their values.
  await maya.request('PUT', table, { ...plain, enabled: true, columns: COLUMNS });

  const theo = await app.visit({ permissions: ['clipboard-read', 'clipboard-write'] });
  await signInToHome(theo, 'theo');
  // Makes a fresh invite on each call, because Theo joins a second time after the ban is lifted.
  const join = async () => {
    const { code } = await make(`${attic}/invites`, {});
    await theo.getByRole('button', { name: 'Join a server with an invite' }).click();
    await theo.getByPlaceholder('Invite code').fill(code);
    await theo.keyboard.press('Enter');
    await theo.getByRole('button', { name: /^general/ }).waitFor();
  };
  const getNotice = (what: string) => theo.getByText(`${what} is no longer available`);
  const copy = async () => {
    await pause(theo);
    await theo.getByRole('button', { name: 'Copy what you wrote' }).click();
    // Reads the real clipboard, which is why the page is opened with clipboard permissions.
    return theo.evaluate(() => navigator.clipboard.readText());
  };
  await join();
  await writeDrafts(theo);

  // Also keeps the role's original permissions, which are needed below to give back exactly what
  // `grant(0)` takes away.
  const [member] = (await maya.request('GET', `${attic}/roles`)).body;
  const grant = (permissions: number) =>
    maya.request('PATCH', `${attic}/roles/${member.id}`, { permissions });
  await grant(0);
  // `writeDrafts` ended in the menu channel, so the notice names that one and copies the table
  // entry.
  await getNotice('#menu').waitFor();
  await theo.getByText("You don't have access to any channels in Attic yet.").waitFor();
  // Checked after the other text has appeared, since a count of 0 would prove nothing on a page
  // that hasn't updated yet.
  expect(await theo.getByText('No channels yet').count()).toBe(0);
  expect(await copy()).toBe(IN_MENU);
  // The channel becomes available again while Theo is in another server.
  await theo.getByRole('button', { name: /^The Back Porch/ }).click();
  await grant(member.permissions);
  await getNotice('#menu').waitFor({ state: 'detached' });
  await theo.getByRole('button', { name: /^Attic/ }).click();
  await checkDrafts(theo);

  const { body: members } = await maya.request('GET', `${attic}/members`);
  const { id } = members.find(({ userName }: { userName: string }) => userName === 'theo');
  await maya.request('POST', `${attic}/moderation/members/${id}/ban`, {});
  await getNotice('Attic').waitFor();
  expect(await copy()).toBe(IN_GENERAL);
  // The ban has to be lifted before Theo can join again. Joining is what should remove the notice.
  await maya.request('DELETE', `${attic}/moderation/bans/${id}`);
  await join();
  await getNotice('Attic').waitFor({ state: 'detached' });
  await checkDrafts(theo);

  // This time nothing comes back, so each notice has to be dismissed, and the drafts of both
  // channels are offered one after the other.
  await maya.request('DELETE', attic);
  await getNotice('Attic').waitFor();
  expect(await copy()).toBe(IN_GENERAL);
  await theo.getByRole('button', { name: 'Dismiss' }).click();
  // The next notice is about the other channel's draft.
  await getNotice('That channel').waitFor();
  expect(await copy()).toBe(IN_MENU);
  await theo.getByRole('button', { name: 'Dismiss' }).click();
  await getNotice('That channel').waitFor({ state: 'detached' });
  await maya.hub.stop();
});
