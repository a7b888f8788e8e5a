/*
 * Checks that drafts, links and edits end up in the right place when a channel or event disappears
 * or the user moves elsewhere. The person being tested uses a page, while Maya or Sam acts on the
 * same server through a connection without a browser. Each test makes the channel, event or
 * messages it needs, and stops that connection at the end.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Channel, Server } from '#contract/places/servers.ts';
import { signIn as connect } from '../localserver/testPerson.ts';
import { message, signInToHome, startApp } from './app.ts';

const app = startApp();

/** Signs in as Maya, who owns The Back Porch, and returns the path of that server. */
async function signInOwner() {
  const maya = await connect(app.server, 'maya');
  const servers: readonly Server[] = (await maya.request('GET', '/api/servers')).body;
  const porch = `/api/servers/${servers.find(({ name }) => name === 'The Back Porch')?.id}`;
  // The connection is still open when it is returned, so the caller has to stop `maya.hub`.
  return { maya, porch };
}

test('a draft in a channel that is deleted is not sent anywhere else', async () => {
  const { maya, porch } = await signInOwner();
  const made: Channel = (
    await maya.request('POST', `${porch}/channels`, { name: 'surprise-party', type: 'Text' })
  ).body;
  const kofi = await app.openPorchAs('kofi');
  await kofi.getByRole('button', { name: /surprise-party/ }).click();
  await kofi.getByRole('textbox', { name: 'Message #surprise-party' }).waitFor();
  // Typed without a click, since opening the channel puts the focus in its field. The channel is
  // deleted in the middle of the sentence.
  await kofi.keyboard.type('We hide the cake ');

  await maya.request('DELETE', `${porch}/channels/${made.id}`);
  await kofi.getByText('#surprise-party is no longer available').waitFor();
  await kofi.keyboard.type('in the attic');
  await kofi.keyboard.press('Enter');
  // The pattern accepts any channel, as Kofi is now in a different one. Its field must be empty,
  // and no message may contain the second half of the sentence.
  const field = kofi.getByRole('textbox', { name: /^Message #/ });
  expect([await field.inputValue(), await message(kofi, 'attic').count()]).toEqual(['', 0]);
  await maya.hub.stop();
});

test('a link to an event opens the event once after signing in, and inside the app if the link is in a message', async () => {
  const { maya, porch } = await signInOwner();
  // An event outside the app has a place and no channel. It starts 86,400,000 ms, which is one
  // day, from now.
  const plan = {
    name: 'Soup at the lake',
    description: null,
    locationType: 'External',
    channelId: null,
    externalLocation: 'The lake',
    startTime: new Date(Date.now() + 86_400_000).toISOString(),
    frequency: 'DoesNotRepeat',
    coverImageUrl: null,
  };
  const { id } = (await maya.request('POST', `${porch}/events`, plan)).body;
  const link = `${app.server.origin}/events/${id}`;
  const theo = await app.visit();
  await theo.goto(link);
  await signInToHome(theo, 'theo');
  const event = theo.getByRole('dialog', { name: 'Soup at the lake' });
  await event.waitFor();
  // The address no longer names the event, so reloading would not open it a second time.
  expect(theo.url()).toBe(`${app.server.origin}/`);
  await theo.keyboard.press('Escape');
  await theo.keyboard.press('Escape');

  const field = theo.getByRole('textbox', { name: /^Message #/ });
  await field.fill(link);
  await field.press('Enter');
  await theo.getByRole('link', { name: link }).click();
  await event.waitFor();
  // Still a single page: the link was handled inside the app and opened no new tab.
  expect(theo.context().pages()).toHaveLength(1);
  await theo.keyboard.press('Escape');
  await theo.keyboard.press('Escape');

  // The message with the link remains after the event is gone, so the same link must now lead to
  // an explanation.
  await maya.request('DELETE', `/api/events/${id}`);
  await theo.getByRole('link', { name: link }).click();
  await theo.getByText("This event can't be shown").waitFor();
  await maya.hub.stop();
});

const goHome = (page: Page) => page.getByRole('button', { name: /^Friends & Direct Messages/ }).click();

async function goToSam(page: Page) {
  await goHome(page);
  await page
    .getByRole('list', { name: 'Direct messages' })
    .getByRole('button', { name: 'Sam' })
    .last()
    .click();
}

test('starting to edit a message scrolls to it, and text typed after leaving the conversation is a new message', async () => {
  const jonas = await app.openPorchAs('jonas');
  await goToSam(jonas);
  // Without `exact`, the name would also match the field 'Edit message', because part of a label
  // is enough and capitals don't count.
  const field = jonas.getByRole('textbox', { name: 'Message', exact: true });
  const write = async (text: string) => {
    await field.fill(text);
    await field.press('Enter');
    await message(jonas, text).waitFor();
  };
  await write('Bring the ladder');
  const sam = await connect(app.server, 'sam');
  const [{ id }] = (await sam.request('GET', '/api/dms')).body.filter(
    ({ user }: { user: { userName: string } }) => user.userName === 'jonas',
  );
  // Plank 0 to Plank 39 push Jonas's message far up. Each one is awaited, so they are sent in
  // order and the wait for Plank 39 covers them all.
  for (let line = 0; line < 40; line += 1) {
    await sam.hub.invoke('SendDirectMessage', id, `Plank ${line}`, null, null);
  }
  await message(jonas, 'Plank 39').waitFor();

  const edit = jonas.getByLabel('Edit message');
  // The field is empty after sending, so ArrowUp edits Jonas's own last message, although 40 newer
  // ones from Sam follow it.
  await field.press('ArrowUp');
  await expect.poll(() => edit.evaluate(element => element === document.activeElement)).toBe(true);
  // Returns true if nothing covers the middle of the element.
  const isVisible = (element: Element) => {
    // A box at x 100 with a width of 300 is tested at x 250. Outside the window, elementFromPoint
    // returns null, so an element scrolled out of sight counts as hidden too.
    const { x, y, width, height } = element.getBoundingClientRect();
    return document.elementFromPoint(x + width / 2, y + height / 2) === element;
  };
  await expect.poll(() => edit.evaluate(isVisible)).toBe(true);

  await jonas.getByRole('button', { name: /^The Back Porch/ }).click();
  await jonas.getByRole('log').waitFor();
  await goHome(jonas);
  await field.waitFor();
  // Nothing is clicked first: the typing must go to the field for new messages, not to the edit
  // that is still open. The edit must keep its old text.
  await jonas.keyboard.type('Nails too');
  await jonas.keyboard.press('Enter');
  await message(jonas, 'Nails too').waitFor();
  expect(await edit.inputValue()).toBe('Bring the ladder');
  await sam.hub.stop();
});
