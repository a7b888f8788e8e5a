/*
 * Plays through an event in a voice channel, from its start until everyone has left. Maya and Sam
 * join and use music commands, while Theo stays outside and serves as the observer: what he sees
 * shows that changes reach people who take no part. The event is planned through the API by a
 * separate connection that is closed right away.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Channel, Server } from '#contract/places/servers.ts';
import { signIn as connect } from '../localserver/testPerson.ts';
import { message, sendMessage, startApp } from './app.ts';

const app = startApp({ devices: true, otherServer: true });

/** Maya plans an event at the game table that starts now. */
async function planSoup() {
  const { request, hub } = await connect(app.server, 'maya');
  const servers: readonly Server[] = (await request('GET', '/api/servers')).body;
  const porch = `/api/servers/${servers.find(({ name }) => name === 'The Back Porch')?.id}`;
  const channels: readonly Channel[] = (await request('GET', `${porch}/channels`)).body;
  await request('POST', `${porch}/events`, {
    name: 'Soup night',
    locationType: 'Voice',
    channelId: channels.find(({ name }) => name === 'Game table')?.id,
    startTime: new Date().toISOString(),
    frequency: 'DoesNotRepeat',
  });
  await hub.stop();
}

const channel = (page: Page, name: RegExp) => page.getByRole('button', { name }).first();

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first().click();

test('friends join an event with music, and nothing is shown as live after they leave', async () => {
  const [maya, sam, theo] = await Promise.all([
    app.openPorchAs('maya'),
    app.openPorchAs('sam'),
    app.openPorchAs('theo'),
  ]);
  // All three pages are already open, so Theo's page has to learn about the event while it is
  // running.
  await planSoup();
  await theo.getByText('Happening now').waitFor();
  for (const page of [maya, sam]) {
    await channel(page, /^Game table/).click();
    await page.getByRole('toolbar', { name: 'Voice controls' }).waitFor();
  }

  await channel(sam, /^the-sofa/).click();
  await sendMessage(sam, '/play Slow Tide');
  // Theo's page is checked after each command, which also makes sure that the first one is done
  // before the next is typed.
  await message(theo, 'Queued Slow Tide.').waitFor();
  // Pressing Enter once sends the typed command, even while the list of suggestions is open.
  await sam.getByRole('textbox', { name: /^Message #/ }).pressSequentially('/pause');
  await sam.keyboard.press('Enter');
  await message(theo, '/pause').waitFor();

  // A locator searches anew each time it is used, so it can be defined before Theo opens Home.
  const live = theo.getByTestId('home-hub').getByText('Game table');
  await theo.getByRole('button', { name: /^Friends & Direct Messages/ }).click();
  await live.first().waitFor();
  await press(maya, 'Disconnect');
  // Maya planned the event, and leaving asks her whether to end it. Sam, who leaves next, gets no
  // such question.
  await maya.getByRole('button', { name: 'End Event & Leave' }).click();
  await press(sam, 'Disconnect');
  // Theo's page hears about the departures with a delay, so the count is polled.
  await expect.poll(() => live.count()).toBe(0);
  await channel(theo, /^The Back Porch/).click();
  // The count below is read only once. Without waiting for the messages, zero could simply mean
  // that the server has not been drawn yet.
  await theo.getByRole('log').waitFor();
  expect(await theo.getByText('Happening now').count()).toBe(0);
}, 240_000);
