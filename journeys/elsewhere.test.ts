/*
 * Checks what a visitor's page does when something it refers to is changed or deleted elsewhere.
 * Maya creates and deletes channels and events through the API, without a page of her own, while
 * Kofi or Theo watches in a browser. Each test opens its own connection for Maya and stops it at
 * the end.
 */
import { expect, test } from 'vitest';
import type { Channel, Server } from '#contract/places/servers.ts';
import { signIn as connect } from '../localserver/testPerson.ts';
import { arrive, enter, message, startApp } from './app.ts';

const app = startApp();

/** Maya keeps the household's server. */
async function keepPorch() {
  const maya = await connect(app.server, 'maya');
  const servers: readonly Server[] = (await maya.ask('GET', '/api/servers')).body;
  // The path is a prefix for further requests, such as `${porch}/channels`.
  const porch = `/api/servers/${servers.find(({ name }) => name === 'The Back Porch')?.id}`;
  return { maya, porch };
}

test('words for a channel that is deleted meanwhile are posted nowhere else, and can be saved', async () => {
  const { maya, porch } = await keepPorch();
  const made: Channel = (
    await maya.ask('POST', `${porch}/channels`, { name: 'surprise-party', type: 'Text' })
  ).body;
  // The test reads the clipboard itself to check the copied text, which the browser allows only
  // with this permission.
  const kofi = await app.visit({ permissions: ['clipboard-read', 'clipboard-write'] });
  await enter(kofi, 'kofi');
  await kofi.getByRole('button', { name: /surprise-party/ }).click();
  await kofi.getByRole('textbox', { name: 'Message #surprise-party' }).waitFor();
  await kofi.keyboard.type('We hide the cake ');

  await maya.ask('DELETE', `${porch}/channels/${made.id}`);
  await kofi.getByText('#surprise-party is gone').waitFor();
  // These words are typed after the channel is gone. They must not end up in the field of the
  // channel that is shown instead, nor be posted there.
  await kofi.keyboard.type('in the attic');
  await kofi.keyboard.press('Enter');
  const field = kofi.getByRole('textbox', { name: /^Message #/ });
  expect([await field.inputValue(), await message(kofi, 'attic').count()]).toEqual(['', 0]);
  await kofi.getByRole('button', { name: 'Copy what you wrote' }).click();
  await kofi.getByText('Copied!').waitFor();
  // The space typed after "cake" is missing from the copy, and so is everything typed after the
  // deletion.
  expect(await kofi.evaluate(() => navigator.clipboard.readText())).toBe('We hide the cake');
  await maya.hub.stop();
});

test('a link to an event opens it after signing in, once, and in a message without a second page', async () => {
  const { maya, porch } = await keepPorch();
  // The event starts in 86,400,000 ms, which is 24 hours from now, so it is still ahead during the
  // test.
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
  const { id } = (await maya.ask('POST', `${porch}/events`, plan)).body;
  const link = `${app.server.origin}/events/${id}`;
  const theo = await app.visit();
  await theo.goto(link);
  await arrive(theo, 'theo');
  const event = theo.getByRole('dialog', { name: 'Soup at the lake' });
  await event.waitFor();
  // The address no longer names the event, so reloading the page would not open it again.
  expect(theo.url()).toBe(`${app.server.origin}/`);
  await theo.keyboard.press('Escape');
  await theo.keyboard.press('Escape');

  const field = theo.getByRole('textbox', { name: /^Message #/ });
  await field.fill(link);
  await field.press('Enter');
  await theo.getByRole('link', { name: link }).click();
  await event.waitFor();
  // The link was followed inside the app, without opening another tab.
  expect(theo.context().pages()).toHaveLength(1);
  await theo.keyboard.press('Escape');
  await theo.keyboard.press('Escape');

  await maya.ask('DELETE', `/api/events/${id}`);
  await theo.getByRole('link', { name: link }).click();
  await theo.getByText('This event cannot be shown').waitFor();
  await maya.hub.stop();
});
