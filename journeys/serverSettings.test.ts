/*
 * Plays through the life of a server, from creating it to deleting it, with the owner and a newly
 * appointed moderator in separate pages, and then checks an editor whose role disappears. Steps of
 * people who need no window go through the API with signIn from testPerson. The first test is one
 * long chain: channels must exist before anyone joins, people must have joined before they get a
 * role or are moderated, and the server is deleted last.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { type Person, signIn } from '../localserver/testPerson.ts';
import { signInToHome, startApp } from './app.ts';

const app = startApp({ otherServer: true });

/**
 * Searches the navigation only and matches exactly, so that the entry 'Delete Server' isn't
 * confused with the 'Delete server' button on the page it opens.
 */
const openPage = (page: Page, to: string) =>
  page
    .getByRole('navigation', { name: 'Server settings' })
    .getByRole('button', { name: to, exact: true })
    .click();

/**
 * The text may be any part of the row, in upper or lower case. It should fit a single row, since
 * waiting for or clicking several matches at once is an error in Playwright.
 */
const getRow = (page: Page, text: string) =>
  page.getByRole('dialog').getByRole('listitem').filter({ hasText: text });

/**
 * The pattern keeps other buttons of the channel list out of the result. It is tied only to the
 * start of the name, so extra text after it is accepted.
 */
const channelNames = (page: Page) =>
  page
    .getByRole('complementary', { name: 'Channels' })
    .getByRole('button', { name: /^(general|seedlings|compost)/ });

test('two people set up a new server with channels, roles and moderation', async () => {
  const maya = await app.visit();
  await signInToHome(maya, 'maya');
  await maya.getByRole('button', { name: 'Create a server', exact: true }).click();
  await maya.getByPlaceholder('Server name').fill('The Greenhouse');
  await maya.keyboard.press('Enter');
  await maya.getByRole('button', { name: 'Server settings', exact: true }).click();

  // Start listening before the click that opens the chooser: the event fires once and could be
  // missed afterwards.
  const chooser = maya.waitForEvent('filechooser');
  await maya.getByRole('button', { name: 'Change icon' }).click();
  // Playwright resolves this path against the working directory, so the tests have to be started
  // from the folder that contains localserver.
  await (await chooser).setFiles('localserver/demoData/pictures/porch-icon.webp');
  await maya.getByRole('button', { name: 'Apply' }).click();
  await maya.getByRole('button', { name: 'Remove icon' }).waitFor();

  await openPage(maya, 'Channels & Categories');
  await maya.getByPlaceholder('New category name').fill('Plants');
  await maya.keyboard.press('Enter');
  // A name that was changed but not saved is discarded when the page closes.
  await maya.getByRole('button', { name: 'Rename category' }).click();
  await maya.getByLabel('Category name', { exact: true }).fill('Plants and pots');
  await openPage(maya, 'Roles');
  await openPage(maya, 'Channels & Categories');
  await maya.getByRole('button', { name: 'Rename category' }).click();
  expect(await maya.getByLabel('Category name', { exact: true }).inputValue()).toBe('Plants');
  await maya.keyboard.press('Escape');
  for (const name of ['seedlings', 'compost']) {
    await maya.getByRole('button', { name: 'Add channel' }).last().click();
    await maya.getByPlaceholder('Channel name').fill(name);
    await maya.keyboard.press('Enter');
    // Waiting for the row before adding the next channel fixes the starting order as seedlings,
    // then compost, on which the move below depends.
    await getRow(maya, name).waitFor();
  }
  // Use the keyboard: the arrow button keeps the focus, even if its channel has reached the top.
  await getRow(maya, 'compost').getByRole('button', { name: 'Move up' }).press('Enter');
  // Compost has moved above seedlings, and general now joins the category behind both. This gives
  // the order compost, seedlings, general that Theo is expected to see.
  await getRow(maya, 'general').getByRole('combobox', { name: 'Move to category' }).click();
  await maya.getByRole('option', { name: 'Plants' }).click();

  await openPage(maya, 'Roles');
  await maya.getByRole('button', { name: 'Create Role' }).click();
  await maya.getByRole('button', { name: /^Moderator/ }).click();
  await maya.getByLabel('Role name').fill('Gardeners');
  await maya.getByRole('button', { name: 'Save Changes' }).click();
  // The notice disappears once the new name is saved. Only then does the test go on to hand out
  // the role.
  await maya.getByText('You have unsaved changes.').waitFor({ state: 'detached' });

  const theo = await app.visit();
  await signInToHome(theo, 'theo');
  await joinWithCode(theo, await invite());
  await theo.getByRole('button', { name: 'Server settings', exact: true }).waitFor();
  await expect.poll(() => channelNames(theo).allTextContents()).toEqual(['compost', 'seedlings', 'general']);
  // Noor and Ines are only acted upon, so they join without a browser page. Each of them uses a
  // newly requested invite.
  for (const name of ['noor', 'ines'])
    await (await signIn(app.server, name)).request('POST', '/api/servers/join', { code: await invite() });

  await maya.getByRole('tab', { name: 'Manage Members' }).click();
  await maya.getByRole('button', { name: 'Add: Theo' }).click();
  await maya.getByRole('button', { name: 'Assigned: Theo' }).waitFor();
  // Maya stays on this page while Theo acts, so the entries about him have to arrive without her
  // reopening it.
  await openPage(maya, 'Moderation');

  // Theo can use his new permissions immediately, and Maya sees what he does.
  await theo.getByRole('button', { name: 'Server settings', exact: true }).click();
  await openPage(theo, 'Moderation');
  await theo.getByRole('combobox', { name: 'Timeout Noor' }).click();
  await theo.getByRole('option', { name: '10 minutes' }).click();
  await getRow(maya, 'Theo timed out Noor (10 min)').waitFor();
  // Banning takes two clicks on a button of the same name, and the result is awaited after the
  // second.
  await maya.getByRole('button', { name: 'Ban Noor' }).click();
  await maya.getByRole('button', { name: 'Ban Noor' }).click();
  await maya.getByRole('button', { name: 'Unban Noor' }).waitFor();
  await openPage(theo, 'Members');
  await theo.getByRole('button', { name: 'Remove Ines' }).click();
  // Without exact, 'Remove' would also match names such as 'Remove Ines'.
  await theo.getByRole('button', { name: 'Remove', exact: true }).click();
  await getRow(theo, 'Ines').waitFor({ state: 'detached' });
  await getRow(maya, 'Theo removed Ines').waitFor();
  await getRow(maya, 'Maya banned Noor').waitFor();

  // If saving fails, the page stays open and shows the reason.
  await maya.route(/\/api\/servers\/[^/]+$/, route =>
    route.fulfill({ status: 503, json: { error: 'The server needs a minute.' } }),
  );
  // The pattern ends right after the server's id, so renaming and deleting are refused while
  // longer addresses, such as those for roles or invites, still reach the server. The locator is
  // looked up anew on each use and serves both refusals.
  const refused = maya.getByRole('alert').filter({ hasText: 'The server needs a minute.' });
  await openPage(maya, 'Overview');
  await maya.getByLabel('Server name').fill('The Winter Garden');
  await maya.keyboard.press('Enter');
  await refused.waitFor();
  // The typed name must survive the refusal, so that it can be sent again without retyping.
  expect(await maya.getByLabel('Server name').inputValue()).toBe('The Winter Garden');
  await openPage(maya, 'Delete Server');
  const remove = maya.getByRole('button', { name: 'Delete server', exact: true });
  await remove.click();
  await remove.click();
  await refused.waitFor();

  // When the server is deleted, its settings close for everyone.
  await maya.unrouteAll();
  await remove.click();
  await maya.getByRole('dialog').waitFor({ state: 'detached' });
  await theo.getByRole('dialog').waitFor({ state: 'detached' });
});

test('the role editor closes when someone else deletes the role', async () => {
  const maya = await app.openPorchAs('maya');
  await maya.getByRole('button', { name: 'Server settings', exact: true }).click();
  await openPage(maya, 'Roles');
  await maya.getByRole('button', { name: /^Night owls/ }).click();
  // The name is left unsaved on purpose: the editor has to close even with a change pending.
  await maya.getByLabel('Role name').fill('Early birds');

  // A separate session of the same user deletes the role, so the open page can learn about it only
  // from the server.
  const elsewhere = await signIn(app.server, 'maya');
  const porch = await getServerId(elsewhere, 'The Back Porch');
  const roles: Named[] = (await elsewhere.request('GET', `/api/servers/${porch}/roles`)).body;
  const owls = roles.find(({ name }) => name === 'Night owls');
  await elsewhere.request('DELETE', `/api/servers/${porch}/roles/${owls?.id}`);
  // This button belongs to the list of roles, so its return shows that the editor has closed. The
  // count below doesn't wait and needs the list to be there.
  await maya.getByRole('button', { name: 'Create Role' }).waitFor();
  expect(await maya.getByRole('button', { name: /^Night owls/ }).count()).toBe(0);
});

/**
 * Holds the fields that the tests read from both servers and roles.
 */
type Named = { readonly id: string; readonly name: string };

/**
 * Compares the full name and takes the first match. The result is undefined if the person's list
 * has no server of that name.
 */
async function getServerId(person: Person, serverName: string): Promise<string | undefined> {
  const servers: Named[] = (await person.request('GET', '/api/servers')).body;
  return servers.find(({ name }) => name === serverName)?.id;
}

/** Returns an invite code for The Greenhouse, requested by its owner. */
async function invite(): Promise<string> {
  // The server is found by its name, so this works only while it is called The Greenhouse. The
  // attempt to rename it comes after the last invite.
  const owner = await signIn(app.server, 'maya');
  const id = await getServerId(owner, 'The Greenhouse');
  return (await owner.request('POST', `/api/servers/${id}/invites`)).body.code;
}

/**
 * Returns once the code is submitted, not once the person has joined. Callers have to wait for a
 * sign of the new server themselves.
 */
async function joinWithCode(page: Page, code: string) {
  await page.getByRole('button', { name: 'Join a server with an invite' }).click();
  await page.getByPlaceholder('Invite code').fill(code);
  await page.keyboard.press('Enter');
}
