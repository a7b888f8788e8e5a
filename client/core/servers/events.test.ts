// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ServerEventInput } from '#contract/places/events.ts';
import type { LocalServer } from '../../../localserver/server.ts';
import { createSubmission } from '../requests/makeOnce.ts';
import { desktopNotifications } from '../testing/desktopNotifications.ts';
import { closePage, intercept, openPageOf } from '../testing/page.ts';

let server: LocalServer;
let store: typeof import('./events.ts');
let select: (serverId: string) => void;
let household: string;
let garden: string;
/** What the desktop showed, as "title: body". */
let shown: readonly string[];

beforeEach(async () => {
  server = await openPageOf('maya');
  store = await import('./events.ts');
  const { startHub } = await import('../hub/chatHub.ts');
  const { useServers } = await import('./servers.ts');
  household = (await useServers.getState().create(createSubmission(), 'Household', '#ff8552')).id;
  garden = (await useServers.getState().create(createSubmission(), 'Garden', '#ff8552')).id;
  ({ select } = useServers.getState());
  await startHub();
  store.startEvents();
  shown = desktopNotifications();
});
afterEach(() => closePage(server));

const names = () => store.events.now()?.map(({ name }) => name);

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
  select(household);
  const film = await store.createEvent(createSubmission(), household, plan('Film', 3 * HOUR));
  const soup = await store.createEvent(createSubmission(), household, plan('Soup', 2 * HOUR));
  await store.createEvent(createSubmission(), garden, plan('Weeding', HOUR));
  expect(names()).toEqual(['Soup', 'Film']);

  await store.updateEvent(film.id, plan('Film', HOUR));
  expect(names()).toEqual(['Film', 'Soup']);
  expect(await store.setInterest(soup.id, false)).toMatchObject({ interestedCount: 0 });
  expect(await store.startEvent(soup.id)).toMatchObject({ status: 'Active' });
  await store.endEvent(soup);
  expect(names()).toEqual(['Film']);
  // Also while the list cannot be loaded again.
  intercept(`/api/servers/${household}/events`, async () => new Response(null, { status: 503 }));
  await store.cancelEvent(film);
  expect(names()).toEqual([]);
  await expect(store.startEvent(film.id)).rejects.toThrow('That event was cancelled.');
});

test('an event starts by itself and tells so, after telling that it starts soon', async () => {
  select(household);
  const { useToastMessage } = await import('../notifications/toastMessage.ts');
  await store.createEvent(createSubmission(), household, plan('Film', 1_500));
  await vi.waitFor(() => expect(shown).toHaveLength(1));
  // Who plans it sees that.
  expect(useToastMessage.getState().news).toBeNull();
  await vi.waitFor(() => expect(store.events.now()).toMatchObject([{ status: 'Active' }]), 5_000);
  expect(shown).toEqual([
    'New event · Household: Film in the kitchen',
    'Starting soon: Film: Your event starts soon in the kitchen · Household',
    'Film is live now: The event has started in the kitchen · Household',
  ]);
  const text = 'The event has started in the kitchen · Household';
  expect(useToastMessage.getState().news).toEqual({ title: 'Film is live now', text });
});

test('events never stand under the name of a server that the user has gone on to', async () => {
  select(garden);
  await store.createEvent(createSubmission(), garden, plan('Weeding', HOUR));
  expect(names()).toEqual(['Weeding']);
  let answer: () => void = () => undefined;
  const late = intercept(`/api/servers/${household}/events`, async () => {
    await new Promise<void>(resolve => {
      answer = resolve;
    });
    return Response.json([{ name: 'Too late' }]);
  });
  select(household);
  expect(names()).toBeUndefined();
  await vi.waitFor(() => expect(late).toHaveBeenCalled());
  select(garden);
  await vi.waitFor(() => expect(names()).toEqual(['Weeding']));
  answer();
  await Promise.all(late.mock.results.map(({ value }) => value));
  await new Promise(resolve => setTimeout(resolve));
  expect(names()).toEqual(['Weeding']);

  const failing = intercept(`/api/servers/${garden}/events`, async () => new Response(null, { status: 502 }));
  await store.events.reload();
  const error = () => store.events.store.getState().error;
  expect([names(), error()]).toEqual([['Weeding'], 'Could not load the events.']);

  // What failed while the live connection stood is asked for again at the return to the window, and nothing else.
  const { emitMissed } = await import('../hub/missed.ts');
  failing.mockImplementation(send => send());
  emitMissed('sleep');
  await vi.waitFor(() => expect(error()).toBe(''));
  failing.mockClear();
  emitMissed('sleep');
  expect(failing).not.toHaveBeenCalled();
});

test('an answer that comes late brings back no event that was cancelled meanwhile', async () => {
  select(household);
  const soup = await store.createEvent(createSubmission(), household, plan('Soup', HOUR));
  const { api } = await import('../requests/api.ts');
  let answer: () => void = () => undefined;
  const interest = intercept(`/api/events/${soup.id}/interest`, async send => {
    const late = await send();
    return new Promise(resolve => {
      answer = () => resolve(late);
    });
  });
  const changing = store.setInterest(soup.id, false);
  await vi.waitFor(() => expect(store.events.now()?.[0]?.isInterested).toBe(false));
  expect(interest).toHaveBeenCalledOnce();
  // As somebody else does it.
  await api.deleteEvent(soup.id);
  await vi.waitFor(() => expect(names()).toEqual([]));
  answer();
  await changing;
  await vi.waitFor(() => expect(names()).toEqual([]));
});
