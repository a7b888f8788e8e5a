/*
 * Checks planned events from two sides. The first two tests sign people in to one shared local
 * server and work through its HTTP endpoints and alerts, so they need `beforeAll` to have
 * finished. The third runs `startDueEvents` on a bare `Database` and passes the time in, which
 * lets it step through a week without waiting. The last one checks the date arithmetic of
 * `nextStart` alone, as a table of cases.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { PublicUser } from '#contract/people/session.ts';
import type { Channel, Server } from '#contract/places/servers.ts';
import { Database } from '../database.ts';
import { type LocalServer, startLocalServer } from '../server.ts';
import { signIn } from '../testPerson.ts';
import { addEvent, nextStart, startDueEvents } from './events.ts';
import { addServer } from './servers.ts';

let server: LocalServer;
beforeAll(async () => {
  server = await startLocalServer({ demo: true });
});
afterAll(() => server.close());

test('rejects events in channels of other servers, and no longer lists banned people as interested', async () => {
  const [maya, kofi, noor] = await Promise.all(['maya', 'kofi', 'noor'].map(name => signIn(server, name)));
  // The type of an array mapped from names has no fixed length, so this check lets TypeScript
  // treat all three as present.
  if (!maya || !kofi || !noor) throw new Error('Nobody is here.');
  const channelsOf = async (serverId: string): Promise<Channel[]> =>
    (await noor.request('GET', `/api/servers/${serverId}/channels`)).body;
  const servers: Server[] = (await noor.request('GET', '/api/servers')).body;
  const porch = servers.find(({ ownerId }) => ownerId === maya.id)?.id ?? '';
  const own = servers.find(({ ownerId }) => ownerId === noor.id)?.id ?? '';
  // Takes a voice channel from the given server but posts to the porch either way. With `own` the
  // channel and the server don't match, which is the case to be rejected. The start in 2999 keeps
  // the event from becoming due during the test.
  const planIn = async (serverId: string) => {
    const channelId = (await channelsOf(serverId)).find(({ type }) => type === 'Voice')?.id;
    const input = { name: 'Porridge', locationType: 'Voice', channelId, frequency: 'DoesNotRepeat' };
    return maya.request('POST', `/api/servers/${porch}/events`, {
      ...input,
      startTime: '2999-01-01T20:00:00Z',
    });
  };
  expect((await planIn(own)).status).toBe(404);

  const { id } = (await planIn(porch)).body;
  await kofi.request('POST', `/api/events/${id}/interest`, { interested: true });
  await maya.request('POST', `/api/servers/${porch}/moderation/members/${kofi.id}/ban`, {});
  const { interested } = (await maya.request('GET', `/api/events/${id}`)).body;
  // Maya is still listed because `addEvent` counts the creator as interested. Kofi was added by
  // the request above and dropped again by the ban.
  expect(interested.map(({ userName }: PublicUser) => userName)).toEqual(['maya']);
});

test('a weekly event is announced, starts on its own, and is scheduled again when it ends', async () => {
  const [sam, theo] = await Promise.all([signIn(server, 'sam'), signIn(server, 'theo')]);
  const porch = (await sam.request('GET', '/api/servers')).body[0].id;
  const waitForAlert = (kind: string, name: string) =>
    theo.next('EventAlert', alert => alert.kind === kind && alert.name === name);
  const plan = async (name: string, startsInMinutes: number) => {
    const input = {
      name,
      description: null,
      locationType: 'External',
      channelId: null,
      externalLocation: 'The kitchen',
      startTime: new Date(Date.now() + startsInMinutes * 60_000).toISOString(),
      frequency: 'Weekly',
      coverImageUrl: null,
    };
    return (await sam.request('POST', `/api/servers/${porch}/events`, input)).body;
  };

  // The waits are set up before the events are planned, so an alert sent while a request is still
  // running already has a listener.
  const alerts = [
    waitForAlert('created', 'Tea'),
    waitForAlert('startingSoon', 'Cake'),
    waitForAlert('started', 'Tea'),
  ];
  const tea = await plan('Tea', 0);
  // Ten minutes ahead is within the 15 minutes of `SOON_MS`, so Cake is announced but not started.
  // Tea, planned for the current moment, is already due.
  await plan('Cake', 10);
  await Promise.all(alerts);

  expect((await theo.request('POST', `/api/events/${tea.id}/end`)).status).toBe(403);
  await sam.request('POST', `/api/events/${tea.id}/end`);
  const events: { name: string }[] = (await theo.request('GET', `/api/servers/${porch}/events`)).body;
  // Tea is ended right after its start, so its next date is one week after `startTime`. The single
  // expected entry also proves that the ended event is no longer listed.
  const next = { status: 'Scheduled', startTime: nextStart({ ...tea, firstStart: tea.startTime }) };
  expect(events.filter(({ name }) => name === 'Tea')).toMatchObject([next]);
});

test('a repeated event that is left running ends shortly before its next date, and the next event starts as usual', () => {
  const database = new Database();
  const server = addServer(database, { name: 'Porch', iconColor: '#ff8552', ownerId: 'sam' });
  const first = march(2);
  addEvent(database, server, 'sam', {
    name: 'Soup night',
    description: null,
    locationType: 'External',
    channelId: null,
    externalLocation: 'The kitchen',
    startTime: first.toISOString(),
    frequency: 'Weekly',
    coverImageUrl: null,
  });
  const received: string[] = [];
  // Replaces the sending, so nothing goes out, and notes the kinds of alert in order.
  // 'EventsChanged' messages are ignored.
  vi.spyOn(database.hub, 'sendToPeople').mockImplementation((_, name, ...[carried]) => {
    if (name === 'EventAlert') received.push(Object(carried).kind);
  });
  const at = (now: Date) => {
    startDueEvents(database, now.getTime());
    return [...database.events.values()]
      .filter(({ status }) => status !== 'Ended')
      .map(({ status, startTime }) => [status, startTime]);
  };
  expect(at(first)).toEqual([['Active', first.toISOString()]]);
  // At 19:00 the next date is still 60 minutes away, so the event keeps running. At 19:45 it is
  // exactly 15 minutes away, which is enough to end it.
  expect(at(march(9, 19))).toEqual([['Active', first.toISOString()]]);
  const next = march(9).toISOString();
  expect(at(new Date(2026, 2, 9, 19, 45))).toEqual([['Scheduled', next]]);
  expect(at(march(9))).toEqual([['Active', next]]);
  // The first event has no 'startingSoon', because the first pass happens at its start. The second
  // gets one in the same pass that schedules it.
  expect(received).toEqual(['started', 'startingSoon', 'started']);
});

/**
 * Months count from 0, so 2 is March, and the hour is local time. The test above can use this
 * constant because its callback runs later, but the table below is evaluated at once and must come
 * after it.
 */
const march = (day: number, hour = 20) => new Date(2026, 2, day, hour);

test.each([
  ['short month', 'Monthly', new Date(2026, 0, 31, 20), new Date(2026, 1, 1), new Date(2026, 1, 28, 20)],
  ['same day in a longer month', 'Monthly', new Date(2026, 0, 31, 20), march(1), march(31)],
  ['ended on time', 'Weekly', march(2), march(2, 22), march(9)],
  ['ended weeks late', 'Biweekly', march(2), march(29), march(30)],
  ['ended before it was due', 'Weekly', march(9), march(3), march(16)],
] as const)('finds the next date of a repeated event: %s', (_, frequency, first, now, next) => {
  const start = first.toISOString();
  expect(nextStart({ firstStart: start, startTime: start, frequency }, now.getTime())).toBe(
    next.toISOString(),
  );
});
