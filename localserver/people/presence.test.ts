/*
 * Checks presence and activity sharing through clients connected to a demo server. Both tests use
 * the same server and people, so what the first one sets on Priya is still there in the second.
 * Each wait for an event starts before the change that causes it, as the event could otherwise
 * arrive unnoticed.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type LocalServer, startLocalServer } from '../server.ts';
import { type Person, signIn } from '../testPerson.ts';

let server: LocalServer;
let sam: Person;
let priya: Person;
let luca: Person;

beforeAll(async () => {
  server = await startLocalServer({ demo: true });
  [sam, priya, luca] = await Promise.all([
    signIn(server, 'sam'),
    signIn(server, 'priya'),
    signIn(server, 'luca'),
  ]);
});
afterAll(() => server.close());

test('everyone sees who is away, busy or offline', async () => {
  const isListed = (ids: readonly string[]) => ids.includes(priya.id);
  const away = sam.next('AwayChanged', isListed);
  await priya.hub.invoke('SetAway', true);
  await away;
  const busy = sam.next('DndChanged', isListed);
  await priya.hub.invoke('SetStatus', 'dnd');
  await busy;

  const ada = await signIn(server, 'ada');
  const here = sam.next('PresenceChanged', ids => ids.includes(ada.id));
  await sam.hub.invoke('RequestPresence');
  await here;
  const gone = sam.next('PresenceChanged', ids => !ids.includes(ada.id));
  await ada.hub.stop();
  await gone;
});

test('only the chosen audience sees which games someone plays and has played', async () => {
  /** Makes the change and waits until the viewer sees Priya play this game, or none. */
  const shows = async (viewer: Person, game: string | undefined, change: () => Promise<unknown>) => {
    // People who share nothing with the viewer are left out of `games`, so `undefined` matches a
    // missing entry.
    const seen = viewer.next('ActivityChanged', games => games?.[priya.id] === game);
    await change();
    await seen;
  };
  const league = (await luca.request('GET', '/api/servers')).body[0].id;
  const share = (friends: boolean, serverIds: string[]) => () =>
    priya.hub.invoke('SetActivitySharing', { enabled: true, friends, serverIds });
  await shows(sam, 'Moth Hotel', () => priya.hub.invoke('SetActivity', 'Moth Hotel'));
  await shows(sam, undefined, share(false, []));
  // With `friends` off, the game can reach Luca only through the server.
  await shows(luca, 'Moth Hotel', share(false, [league]));

  // Play time is saved when the game changes, so this puts Moth Hotel in the history.
  await priya.hub.invoke('SetActivity', null);
  const played = async (viewer: Person) =>
    (await viewer.request('GET', `/api/users/${priya.id}/activity`)).body;
  expect(await played(luca)).toMatchObject([{ game: 'Moth Hotel' }]);
  // Sharing is applied when the history is read, so a game that Luca could see before disappears.
  await share(false, [])();
  expect(await played(luca)).toEqual([]);
});
