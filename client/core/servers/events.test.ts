// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ServerEventInput } from '#contract/places/events.ts';
import type { LocalServer } from '../../../localserver/server.ts';
import { desktopNotifications } from '../testing/desktopNotifications.ts';
import { closePage, intercept, openPageOf } from '../testing/page.ts';

let server: LocalServer;
let store: typeof import('./events.ts');
let select: (serverId: string) => void;
let household: string;
let garden: string;
/** Notifications on the desktop, as "title: body". */
let shown: readonly string[];

// The page is opened before the modules are imported, and the live connection is up before the
// events are followed, so no alert is missed. Each test selects its server itself.
beforeEach(async () => {
  server = await openPageOf('maya');
  store = await import('./events.ts');
  const { startHub } = await import('../hub/chatHub.ts');
  const { useServers } = await import('./servers.ts');
  household = (await useServers.getState().create('Household', '#ff8552')).id;
  garden = (await useServers.getState().create('Garden', '#ff8552')).id;
  ({ select } = useServers.getState());
  await startHub();
  store.startEvents();
  shown = desktopNotifications();
});
afterEach(() => closePage(server));

/**
 * Undefined while no list is loaded, which differs from an empty list.
 */
const names = () => store.events.now()?.map(({ name }) => name);

/**
 * The start is relative to now, in milliseconds. The external location is what the notifications
 * name as "in the kitchen".
 */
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

// Film starts in three hours and Soup in two, so Soup comes first. Weeding starts sooner than both
// but belongs to the other server.
test('lists the events of the current server by start time, until they end', async () => {
  select(household);
  const film = await store.createEvent(household, plan('Film', 3 * HOUR));
  const soup = await store.createEvent(household, plan('Soup', 2 * HOUR));
  await store.createEvent(garden, plan('Weeding', HOUR));
  expect(names()).toEqual(['Soup', 'Film']);

  // Film now starts in one hour, ahead of Soup, so the reloaded list must change its order.
  await store.updateEvent(film.id, plan('Film', HOUR));
  expect(names()).toEqual(['Film', 'Soup']);
  expect(await store.setInterest(soup.id, false)).toMatchObject({ interestedCount: 0 });
  expect(await store.startEvent(soup.id)).toMatchObject({ status: 'Active' });
  await store.endEvent(soup.id);
  expect(names()).toEqual(['Film']);
  await store.cancelEvent(film.id);
  expect(names()).toEqual([]);
  await expect(store.startEvent(film.id)).rejects.toThrow('That event was cancelled.');
});

// The faked response reverses the order and adds an ended copy of Film with the same start time,
// so only the client's own filter and sort can give the expected list.
test('sorts the list by start time and leaves out events that have ended, whatever the server sends', async () => {
  select(household);
  await store.createEvent(household, plan('Film', 3 * HOUR));
  await store.createEvent(household, plan('Soup', 2 * HOUR));
  intercept(`/api/servers/${household}/events`, async send => {
    const [soup, film] = await (await send()).json();
    return Response.json([film, { ...film, id: 'old', status: 'Ended' }, soup]);
  });
  // The interception affects only requests made from now on, so the list has to be fetched again.
  await store.events.reload();
  expect(names()).toEqual(['Soup', 'Film']);
});

// The start lies 1.5 seconds ahead, so the early notice and the start itself both fall within the
// test.
test('starts an event automatically, and notifies about it shortly before and at the start', async () => {
  select(household);
  await store.createEvent(household, plan('Film', 1_500));
  await vi.waitFor(() => expect(shown).toHaveLength(1));
  await vi.waitFor(() => expect(store.events.now()).toMatchObject([{ status: 'Active' }]));
  expect(shown).toEqual([
    'New event · Household: Film in the kitchen',
    'Starting soon: Film: Your event starts soon in the kitchen · Household',
    'Film is live now: The event has started in the kitchen · Household',
  ]);
});

test('does not show the events of another server, and keeps the list when a reload fails', async () => {
  select(garden);
  await store.createEvent(garden, plan('Weeding', HOUR));
  expect(names()).toEqual(['Weeding']);
  let answer: () => void = () => undefined;
  // Holds back the household's response until `answer` is called, so that it arrives after the
  // user has gone back to the garden.
  const late = intercept(`/api/servers/${household}/events`, async () => {
    await new Promise<void>(resolve => {
      answer = resolve;
    });
    return Response.json([{ name: 'Too late' }]);
  });
  select(household);
  // The old list is dropped as soon as the server changes, not when the new one arrives.
  expect(names()).toBeUndefined();
  // The request must be under way before the user switches back, or there would be no late
  // response to ignore.
  await vi.waitFor(() => expect(late).toHaveBeenCalled());
  select(garden);
  await vi.waitFor(() => expect(names()).toEqual(['Weeding']));
  answer();
  await Promise.all(late.mock.results.map(({ value }) => value));
  // Gives the client one more turn to process the late response. Without it, the check could pass
  // before a wrong list had a chance to appear.
  await new Promise(resolve => setTimeout(resolve));
  expect(names()).toEqual(['Weeding']);

  const failing = intercept(`/api/servers/${garden}/events`, async () => new Response(null, { status: 502 }));
  await store.events.reload();
  const error = () => store.events.store.getState().error;
  // The failure sets the error text but leaves the loaded events in place.
  expect([names(), error()]).toEqual([['Weeding'], 'Could not load the events.']);

  // A request that failed while online is repeated when the user returns to the window. Nothing else is loaded again.
  const { emitMissed } = await import('../hub/missed.ts');
  // Lets requests through to the local server again, so the repeated one can succeed.
  failing.mockImplementation(send => send());
  emitMissed('sleep');
  await vi.waitFor(() => expect(error()).toBe(''));
  // Empties the record of calls but keeps the implementation, so the last check counts only what
  // the second `emitMissed` causes.
  failing.mockClear();
  emitMissed('sleep');
  expect(failing).not.toHaveBeenCalled();
});

test('does not show a cancelled event again when an older response arrives late', async () => {
  select(household);
  const soup = await store.createEvent(household, plan('Soup', HOUR));
  const { api } = await import('../requests/api.ts');
  let answer: () => void = () => undefined;
  // The change reaches the server at once and only its response is held back, so that response
  // describes the event as it was before the cancellation.
  const interest = intercept(`/api/events/${soup.id}/interest`, async send => {
    const late = await send();
    return new Promise(resolve => {
      answer = () => resolve(late);
    });
  });
  // Not awaited here, because it can't settle before `answer` is called.
  const changing = store.setInterest(soup.id, false);
  // The reload that follows the response hasn't run yet, so the list learns of this change through
  // the live connection.
  await vi.waitFor(() => expect(store.events.now()?.[0]?.isInterested).toBe(false));
  expect(interest).toHaveBeenCalledOnce();
  // Someone else cancels the event.
  await api.deleteEvent(soup.id);
  // The deletion went directly through `api`, without the store's own reload, so the list follows
  // it by the live event too.
  await vi.waitFor(() => expect(names()).toEqual([]));
  answer();
  // Settles after the outdated response and the reload behind it. The list must come from that
  // reload, not from the response.
  await changing;
  await vi.waitFor(() => expect(names()).toEqual([]));
});
