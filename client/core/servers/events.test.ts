// @vitest-environment happy-dom

import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ServerEventInput } from '#contract/places/events.ts';
import type { LocalServer } from '../../../localserver/server.ts';
import { newWriting } from '../requests/makeOnce.ts';
import { desktopNotices } from '../testing/desktopNotices.ts';
import { closePage, intercept, openPageOf } from '../testing/page.ts';

let server: LocalServer;
let store: typeof import('./events.ts')['useEvents'];
let household: string;
let garden: string;
/** What the desktop showed, as "title: body". */
let shown: readonly string[];

beforeEach(async () => {
  server = await openPageOf('maya');
  const { useEvents, startEvents } = await import('./events.ts');
  store = useEvents;
  const { startHub } = await import('../hub/chatHub.ts');
  const { useServers } = await import('./servers.ts');
  household = (await useServers.getState().create(newWriting(), 'Household', '#ff8552')).id;
  garden = (await useServers.getState().create(newWriting(), 'Garden', '#ff8552')).id;
  await startHub();
  startEvents();
  shown = desktopNotices();
});
afterEach(() => closePage(server));

const state = () => store.getState();
const names = () => state().events.map(({ name }) => name);

const plan = (name: string, startsInMs: number): ServerEventInput => ({
  name,
  description: null,
  locationType: 'External',
  channelId: null,
  externalLocation: 'the kitchen',
  startTime: new Date(Date.now() + startsInMs).toISOString(),
  frequency: 'DoesNotRepeat',
  coverImageUrl: null,
});

const HOUR = 3_600_000;

test('events stand in the order of their starts until they are over, and only those of the server on screen', async () => {
  await state().load(household);
  const film = await state().create(newWriting(), household, plan('Film', 3 * HOUR));
  const soup = await state().create(newWriting(), household, plan('Soup', 2 * HOUR));
  await state().create(newWriting(), garden, plan('Weeding', HOUR));
  expect(names()).toEqual(['Soup', 'Film']);

  await state().update(film.id, plan('Film', HOUR));
  expect(names()).toEqual(['Film', 'Soup']);
  expect(await state().toggleInterest(soup.id, false)).toMatchObject({ interestedCount: 0 });
  expect(await state().start(soup.id)).toMatchObject({ status: 'Active' });
  await state().end(soup.id);
  expect(names()).toEqual(['Film']);
  await state().remove(film.id);
  expect(names()).toEqual([]);
  await expect(state().start(film.id)).rejects.toThrow('That event was cancelled.');
});

test('an event starts by itself and tells so, after telling that it starts soon', async () => {
  await state().load(household);
  await state().create(newWriting(), household, plan('Film', 1_500));
  await vi.waitFor(() => expect(state().events).toMatchObject([{ status: 'Active' }]), 5_000);
  expect(shown).toEqual([
    'New event · Household: Film in the kitchen',
    'Starting soon: Film: Your event starts soon in the kitchen · Household',
    'Film is live now: The event has started in the kitchen · Household',
  ]);
  const { useNews } = await import('../notices/news.ts');
  const text = 'The event has started in the kitchen · Household';
  expect(useNews.getState().news).toEqual({ title: 'Film is live now', text });
});

test('events never stand under the name of a server that the user has gone on to', async () => {
  await state().load(garden);
  await state().create(newWriting(), garden, plan('Weeding', HOUR));
  expect(names()).toEqual(['Weeding']);
  let answer: () => void = () => undefined;
  intercept(`/api/servers/${household}/events`, async () => {
    await new Promise<void>(resolve => {
      answer = resolve;
    });
    return Response.json({ error: 'Too late.' }, { status: 500 });
  });
  const late = state().load(household);
  expect(names()).toEqual([]);
  await state().load(garden);
  answer();
  await late;
  expect([names(), state().loading, state().serverId]).toEqual([['Weeding'], false, garden]);

  intercept(`/api/servers/${garden}/events`, async () => new Response(null, { status: 502 }));
  await state().load(garden);
  expect([names(), state().loading]).toEqual([['Weeding'], false]);
});
