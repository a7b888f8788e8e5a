// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { SETTINGS_KEY, useSettings } from '#core/settings/settings.ts';
import { sounds } from '#core/sounds/sounds.ts';
import { IDLE_TALK } from '../stores/idleTalk.ts';
import { Stream, Track } from '../testing/microphones.ts';
import { createRemoteMedia } from './remoteMedia.ts';
import type { TalkRules, TalkStore } from './rules.ts';
import { NOT_MUTED, type TalkState } from './talkState.ts';

// The settings store is shared by all tests here, so a mute or volume left behind would change the
// next test.
afterEach(() => {
  vi.unstubAllGlobals();
  useSettings.setState({ mutedUsers: [], userVolumes: {} });
});

/** Plays Ann's voice and the sound of her screen, which the user is watching. */
function playAnn(rules: Partial<TalkRules> = {}) {
  // Holds every `Audio` in the order of creation: Ann's voice, the sound of her screen, then any
  // soundboard sounds.
  const elements: { muted: boolean; volume: number; paused: boolean }[] = [];
  vi.stubGlobal('MediaStream', Stream);
  vi.stubGlobal(
    'Audio',
    class {
      muted = false;
      volume = 1;
      srcObject = null;
      constructor() {
        elements.push(this);
      }
      /**
       * Starts as true, like a real audio element, so a sound counts as playing only once `play`
       * has been called.
       */
      paused = true;
      pause() {
        this.paused = true;
      }
      async play() {
        this.paused = false;
      }
      removeAttribute = () => undefined;
    },
  );
  // The first stream is Ann's voice and the second her screen. Watched screens are listed as user
  // id and stream id together, because a stream id alone doesn't tell whose it is.
  const streams = [new Stream(), new Stream()];
  let state: TalkState = {
    ...IDLE_TALK,
    ...NOT_MUTED,
    watchedScreenIds: streams.map(({ id }) => `ann ${id}`),
  };
  const store = {
    getState: () => state,
    setState: (change: Partial<TalkState>) => {
      state = { ...state, ...change };
    },
    // Never reports a change. A test that changes this state must therefore call `media.apply`
    // itself before it checks the elements.
    subscribe: () => () => undefined,
  } satisfies TalkStore;
  const sendState = (muted: boolean) =>
    store.setState({ peers: { a: { userId: 'ann', speaking: false, deafened: false, muted } } });
  // Connection `a` must belong to Ann before its tracks are added.
  sendState(false);
  // The test needs only these parts of the browser's types and of the rules.
  const media = createRemoteMedia(store, { maxVolume: 1, ...rules } as TalkRules);
  for (const stream of streams)
    media.add('a', new Track() as unknown as MediaStreamTrack, stream as unknown as MediaStream);
  const played = elements.slice(0, 2);
  const screenId = streams[1]?.id ?? '';
  return {
    media,
    sendState,
    screenId,
    isMuted: () => played.map(({ muted }) => muted),
    volume: () => played[0]?.volume,
    setState: store.setState,
    /** For each soundboard sound, in order: true if it has stopped. */
    areOver: () => elements.slice(2).map(({ paused }) => paused),
  };
}

test('applies mutes and volumes immediately, even if they were changed in another window', () => {
  const { media, isMuted, volume } = playAnn();
  expect(isMuted()).toEqual([false, false]);
  useSettings.getState().toggleUserMute('ann');
  // The user's own mute silences both her voice and her screen, unlike `isSilent` in the next
  // test.
  expect(isMuted()).toEqual([true, true]);

  const stored = JSON.parse(localStorage.getItem(SETTINGS_KEY) ?? '');
  localStorage.setItem(
    SETTINGS_KEY,
    JSON.stringify({ ...stored, mutedUsers: [], userVolumes: { ann: 0.5 } }),
  );
  // Browsers send this event only to the other windows, so the test has to send it after writing
  // to the storage itself.
  window.dispatchEvent(new StorageEvent('storage', { key: SETTINGS_KEY }));
  // The new settings lift the mute. The volume setting of 0.5 is played as 0.125, which is 0.5
  // cubed.
  expect([isMuted(), volume()]).toEqual([[false, false], 0.125]);

  media.close();
  useSettings.getState().toggleUserMute('ann');
  // After `close`, changes to the settings no longer reach the elements.
  expect(isMuted()).toEqual([false, false]);
});

test('a silenced person’s shared screen can still be heard', () => {
  const { media, sendState, isMuted } = playAnn({ isSilent: ({ muted }) => muted });
  sendState(true);
  media.apply('ann');
  // Only the voice, which comes first, is silenced by the rule.
  expect(isMuted()).toEqual([true, false]);
  media.close();
});

test('tells the sharer that the user is watching each time the screen is announced, until sharing stops', () => {
  const sendWatching = vi.fn();
  const { media, screenId } = playAnn({ sendWatching });
  const announce = (screenStreamId: string | null) =>
    media.handleVideoKinds({ userId: 'ann', cameraStreamId: null, screenStreamId });
  announce(screenId);
  announce(screenId);
  // The second announcement has the same id, but is answered again, not skipped as a duplicate.
  expect(sendWatching.mock.calls).toEqual([['ann'], ['ann']]);
  announce(null);
  announce(screenId);
  // The count stays at 2: once sharing has stopped, the same id no longer counts as watched.
  expect(sendWatching).toHaveBeenCalledTimes(2);
  media.close();
});

test('does not play a screen that has the same id as another person’s watched screen', () => {
  const { media, setState, screenId, isMuted } = playAnn();
  const [ann, kofi] = ['ann', 'kofi'].map(userId => ({
    userId,
    speaking: false,
    muted: false,
    deafened: false,
  }));
  // Swaps the owners: connection `a`, which carries both streams, is now Kofi's. The watched entry
  // still names Ann, so the same stream id under Kofi must stay muted. The condition only
  // satisfies the type checker.
  if (ann && kofi) setState({ peers: { a: kofi, b: ann } });
  media.handleVideoKinds({ userId: 'kofi', cameraStreamId: null, screenStreamId: screenId });
  media.apply();
  expect(isMuted()).toEqual([false, true]);
  media.close();
});

test('plays a sound for each video that someone turns on or off, but not for muted people', () => {
  const played: string[] = [];
  for (const name of ['screenShareStart', 'screenShareStop', 'videoStart', 'videoStop'] as const)
    vi.spyOn(sounds, name).mockImplementation(() => void played.push(name));
  const { media } = playAnn();
  const show = (userId: string) => {
    // Each row changes one video: camera on, screen on, camera off, screen off.
    for (const [cameraStreamId, screenStreamId] of [
      ['face', null],
      ['face', 'film'],
      [null, 'film'],
      [null, null],
    ] as const)
      media.handleVideoKinds({ userId, cameraStreamId, screenStreamId });
  };
  useSettings.getState().toggleUserMute('kofi');
  show('ann');
  show('kofi');
  // Ann's first row makes no sound, and her other three make one each. Kofi's four rows add
  // nothing, because he is muted.
  expect(played).toEqual(['screenShareStart', 'videoStop', 'screenShareStop']);
  media.close();
  // The spies sit on the shared `sounds` object, and `afterEach` only removes stubbed globals.
  vi.restoreAllMocks();
});

test.each([
  [
    'the user deafens themselves',
    ({ setState, media }) => {
      setState({ deafened: true });
      media.apply();
    },
  ],
  ['the user mutes that person', () => useSettings.getState().toggleUserMute('kofi')],
  ['the user leaves', ({ media }) => media.close()],
] satisfies [string, (page: ReturnType<typeof playAnn>) => unknown][])(
  'soundboard sounds from the same person play at the same time, and stop when %s',
  async (_, end) => {
    const page = playAnn();
    for (const url of ['/a', '/b']) page.media.playSoundboardUrl('kofi', url);
    // The sounds may start a little later. An empty list or a paused element fails this check, so
    // it waits until both are playing at once.
    await vi.waitFor(() => expect(page.areOver()).toEqual([false, false]));
    end(page);
    // Checked without waiting, so `end` must stop both sounds before it returns.
    expect(page.areOver()).toEqual([true, true]);
    // In the case where the user leaves, this is the second call, so `close` must allow being
    // repeated.
    page.media.close();
  },
);
