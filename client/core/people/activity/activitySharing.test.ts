// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ActivityMap, SpotifyActivity, SpotifyActivityMap } from '#contract/people/presence.ts';
import type { LocalServer } from '../../../../localserver/server.ts';
import { inviteFriend, type Person } from '../../../../localserver/testPerson.ts';
import { closePage, openPageOf } from '../../testing/page.ts';

const SONG: SpotifyActivity = { title: 'Porch light', artist: 'The Neighbours' };

/** Maya uses the page in the desktop app. Sam receives the activity that she shares. They aren't friends yet. */
let server: LocalServer;
let sam: Person;
let sharing: typeof import('./activitySharing.ts');
let settings: typeof import('../../settings/settings.ts')['useSettings'];
let hub: typeof import('../../hub/chatHub.ts');
let stop: () => void;
let mayaId: string;
/**
 * What Sam was last told about Maya. Undefined means that he sees no game or no song.
 */
let seenBySam: [game?: string, song?: string];
/** `play` and `playTrack` simulate what the desktop program detects. `scans` lists the commands it has received. */
let play: (game: string | null) => void;
let playTrack: (track: SpotifyActivity | null) => void;
/**
 * Booleans come from `enable`, numbers from `setInterval`, and "deaf" marks the end of listening
 * for games.
 */
let scans: unknown[];

beforeEach(async () => {
  server = await openPageOf('maya');
  const { api } = await import('../../requests/api.ts');
  const { useAuth } = await import('../../session/auth.ts');
  mayaId = useAuth.getState().user?.id ?? '';
  sharing = await import('./activitySharing.ts');
  ({ useSettings: settings } = await import('../../settings/settings.ts'));
  hub = await import('../../hub/chatHub.ts');

  sam = await inviteFriend(server, 'sam', (await api.createInvite()).code);
  seenBySam = [];
  sam.hub.on('ActivityChanged', (games: ActivityMap | null) => {
    // Each event carries a whole map, so a null map or one without Maya clears what Sam saw
    // before.
    seenBySam[0] = games?.[mayaId];
  });
  sam.hub.on('SpotifyActivityChanged', (tracks: SpotifyActivityMap | null) => {
    seenBySam[1] = tracks?.[mayaId]?.title;
  });

  scans = [];
  const activity = {
    enable: (on: boolean) => scans.push(on),
    setInterval: (seconds: number) => scans.push(seconds),
    // The game that already runs when sharing starts. This is why Sam sees it in the first test
    // before `play` is called.
    current: async () => 'Stardew Valley',
    currentSpotify: async () => null,
    onChanged(callback: typeof play) {
      play = callback;
      return () => scans.push('deaf');
    },
    onSpotifyChanged(callback: typeof playTrack) {
      playTrack = callback;
      return () => undefined;
    },
  };
  globalThis.quorvel = { activity };
  // Starting registers the callbacks, so `play` and `playTrack` only work from here on. The fake
  // program must be in place before.
  stop = sharing.startActivitySharing();
  await vi.waitFor(() => expect(state().ready).toBe(true));
});
afterEach(async () => {
  stop();
  await closePage(server);
});

const state = () => sharing.useActivitySharing.getState();
/**
 * Waits until Sam sees exactly this pair. Without arguments, he must see neither a game nor a
 * song.
 */
const samSees = (game?: string, song?: string) =>
  vi.waitFor(() => expect([seenBySam[0], seenBySam[1]]).toEqual([game, song]));

async function befriendSam() {
  const { api } = await import('../../requests/api.ts');
  await api.sendFriendRequest('sam');
  await sam.request('POST', `/api/friends/${mayaId}/accept`);
}

test('shares the game and the music with friends, without hidden titles and launchers', async () => {
  playTrack(SONG);
  await samSees();
  await befriendSam();
  // Asks for the current activity again, now that Sam is a friend.
  await sam.hub.invoke('RequestPresence');
  await samSees('Stardew Valley', 'Porch light');

  settings.getState().toggleHiddenActivity('Stardew Valley');
  await samSees(undefined, 'Porch light');
  play('Factorio');
  await samSees('Factorio', 'Porch light');
  // The spaces around the name must not keep the launcher from being recognised.
  play(' Battle.net ');
  await samSees(undefined, 'Porch light');
  // The hidden game stays in the list, but the launcher never enters it.
  expect(settings.getState().knownActivities).toEqual(['Factorio', 'Stardew Valley']);

  play('Factorio');
  // Sharing is on but has no audience, neither friends nor a server, so Sam loses both the game
  // and the song.
  await state().save({ enabled: true, friends: false, serverIds: [] });
  await samSees();
  await state().save({ enabled: true, friends: true, serverIds: [] });
  await samSees('Factorio', 'Porch light');
  // `enabled` outranks the audience: friends are still selected, yet nothing is shared.
  await state().save({ enabled: false, friends: true, serverIds: [] });
  await samSees();
  expect([settings.getState().shareActivity, state().busy, state().error]).toEqual([false, false, null]);
});

test('keeps a choice from another device even if a save is still running here', async () => {
  const choice = (serverIds: string[]) => ({ enabled: true, friends: true, serverIds });
  // Becomes the function that answers the pending save, so the test decides when the response
  // arrives.
  let store: (sharing: unknown) => void = () => undefined;
  const invoke = vi.spyOn(hub.getHub(), 'invoke').mockImplementation(async (...[method]) => {
    return new Promise(resolve => {
      // Other methods publish the user's activity, and need no response here.
      if (method === 'SetActivitySharing') store = resolve;
    });
  });
  // Not awaited, because this save stays pending until `store` is called.
  const save = state().save(choice(['mine']));
  // Returns without sending anything while the first save is running, so the count below stays at
  // 1.
  await state().save(choice(['second']));
  const saves = () => invoke.mock.calls.filter(([method]) => method === 'SetActivitySharing').length;
  await vi.waitFor(() => expect(saves()).toBe(1));
  // The other device's choice arrives before the response to the older save. That late response
  // must end the busy state without bringing "mine" back.
  sharing.applyActivitySharing(choice(['other device']));
  store(choice(['mine']));
  await save;
  expect(state()).toMatchObject({ busy: false, sharing: choice(['other device']) });
});

test('shows an error when saving fails, and clears it on the next try', async () => {
  vi.spyOn(console, 'error').mockReturnValue(undefined);
  const invoke = vi.spyOn(hub.getHub(), 'invoke').mockRejectedValue(new Error('down'));
  // The failed save leaves the previous choice in place, so `enabled` is still true in the state
  // below.
  await state().save({ enabled: false, friends: true, serverIds: [] });
  expect(state()).toMatchObject({
    busy: false,
    sharing: { enabled: true },
    error: 'Could not confirm activity sharing was saved. Retry to check your saved audience.',
  });
  // Gives the hub its real `invoke` back, so that the retry can succeed.
  invoke.mockRestore();
  await state().retry();
  expect(state()).toMatchObject({ error: null, ready: true });
});

test('scans for games as often as the user has chosen, and stops when sharing ends', async () => {
  settings.getState().update({ activityScanSeconds: 0 });
  settings.getState().update({ activityScanSeconds: 30 });
  // Starting gave `true, 8`. An interval of 0 switches scanning off and adds `false`, and 30
  // switches it on again with `true, 30`.
  expect(scans).toEqual([true, 8, false, true, 30]);
  stop();
  // Skips the five entries from before. Stopping first ends the listening, then the scanning.
  expect(scans.slice(5)).toEqual(['deaf', false]);
  expect(state()).toMatchObject({ game: null, ready: false });
  // After stopping, neither a detected game nor a new interval may reach the desktop program, so
  // the list stays at 5 + 2 = 7 entries.
  play('Factorio');
  settings.getState().update({ activityScanSeconds: 8 });
  expect(scans.length).toBe(7);
});
