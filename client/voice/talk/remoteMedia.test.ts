// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { SETTINGS_KEY, useSettings } from '#core/settings/settings.ts';
import { sounds } from '#core/sounds/sounds.ts';
import { IDLE_TALK } from '../stores/idleTalk.ts';
import { SOUND_ON } from '../stores/own/ownSound.ts';
import { Stream, Track } from '../testing/microphones.ts';
import { createRemoteMedia } from './remoteMedia.ts';
import type { TalkRules, TalkStore } from './rules.ts';
import type { TalkState } from './talkState.ts';

afterEach(() => {
  vi.unstubAllGlobals();
  useSettings.setState({ mutedUsers: [], userVolumes: {} });
});

/** Ann's voice and the sound of her screen, which the user watches, as this page plays them. */
function hearAnn(rules: Partial<TalkRules> = {}) {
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
  const streams = [new Stream(), new Stream()];
  let state: TalkState = {
    ...IDLE_TALK,
    ...SOUND_ON,
    watchedScreenIds: streams.map(({ id }) => `ann ${id}`),
  };
  const store = {
    getState: () => state,
    setState: (change: Partial<TalkState>) => {
      state = { ...state, ...change };
    },
    subscribe: () => () => undefined,
  } satisfies TalkStore;
  const say = (muted: boolean) =>
    store.setState({ peers: { a: { userId: 'ann', speaking: false, deafened: false, muted } } });
  say(false);
  // Of the browser's types and of the rules, no more is needed than is there.
  const media = createRemoteMedia(store, { maxVolume: 1, ...rules } as TalkRules);
  for (const stream of streams)
    media.add('a', new Track() as unknown as MediaStreamTrack, stream as unknown as MediaStream);
  const played = elements.slice(0, 2);
  const screenId = streams[1]?.id ?? '';
  return {
    media,
    say,
    screenId,
    isMuted: () => played.map(({ muted }) => muted),
    volume: () => played[0]?.volume,
    setState: store.setState,
    /** Of the soundboard's sounds, in order. */
    areOver: () => elements.slice(2).map(({ paused }) => paused),
  };
}

test('people who are muted on this device are silent in every talk, also when that was done in another window', () => {
  const { media, isMuted, volume } = hearAnn();
  expect(isMuted()).toEqual([false, false]);
  useSettings.getState().toggleUserMute('ann');
  expect(isMuted()).toEqual([true, true]);

  const stored = JSON.parse(localStorage.getItem(SETTINGS_KEY) ?? '');
  localStorage.setItem(
    SETTINGS_KEY,
    JSON.stringify({ ...stored, mutedUsers: [], userVolumes: { ann: 0.5 } }),
  );
  window.dispatchEvent(new StorageEvent('storage', { key: SETTINGS_KEY }));
  expect([isMuted(), volume()]).toEqual([[false, false], 0.125]);

  media.close();
  useSettings.getState().toggleUserMute('ann');
  expect(isMuted()).toEqual([false, false]);
});

test('of somebody who is to be silent, only the sound of their screen is heard', () => {
  const { media, say, isMuted } = hearAnn({ isSilent: ({ muted }) => muted });
  say(true);
  media.apply('ann');
  expect(isMuted()).toEqual([true, false]);
  media.close();
});

test('each announcement of a watched screen is answered by telling its owner of the viewer, until it ends', () => {
  const tellWatching = vi.fn();
  const { media, screenId } = hearAnn({ tellWatching });
  const announce = (screenStreamId: string | null) =>
    media.hearKinds({ userId: 'ann', cameraStreamId: null, screenStreamId });
  announce(screenId);
  announce(screenId);
  expect(tellWatching.mock.calls).toEqual([['ann'], ['ann']]);
  announce(null);
  announce(screenId);
  expect(tellWatching).toHaveBeenCalledTimes(2);
  media.close();
});

test('a screen announced under the id of another’s watched one is not watched', () => {
  const { media, setState, screenId, isMuted } = hearAnn();
  const [ann, kofi] = ['ann', 'kofi'].map(userId => ({
    userId,
    speaking: false,
    muted: false,
    deafened: false,
  }));
  if (ann && kofi) setState({ peers: { a: kofi, b: ann } });
  media.hearKinds({ userId: 'kofi', cameraStreamId: null, screenStreamId: screenId });
  media.apply();
  expect(isMuted()).toEqual([false, true]);
  media.close();
});

test('each person’s pictures are heard to come and go every two seconds at most, and those of muted people never', () => {
  vi.useFakeTimers();
  const chimes = (['screenShareStart', 'screenShareStop', 'videoStart', 'videoStop'] as const).map(name =>
    vi.spyOn(sounds, name).mockReturnValue(undefined),
  );
  const { media } = hearAnn();
  const flicker = (userId: string) => {
    for (const cameraStreamId of [null, 'a', null, 'b', null])
      media.hearKinds({ userId, cameraStreamId, screenStreamId: cameraStreamId });
  };
  const heard = () => chimes.reduce((sum, { mock }) => sum + mock.calls.length, 0);
  flicker('ann');
  flicker('kofi');
  expect(heard()).toBe(2);
  vi.advanceTimersByTime(2_000);
  useSettings.getState().toggleUserMute('kofi');
  flicker('ann');
  flicker('kofi');
  expect(heard()).toBe(3);
  media.close();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test.each([
  [
    'deafens',
    ({ setState, media }) => {
      setState({ deafened: true });
      media.apply();
    },
  ],
  ['silences that person', () => useSettings.getState().toggleUserMute('kofi')],
  ['leaves', ({ media }) => media.close()],
  ['waits for as long as a sound may be', () => vi.advanceTimersByTimeAsync(5_500)],
] satisfies [string, (page: ReturnType<typeof hearAnn>) => unknown][])(
  'a soundboard sound takes the place of the last of that person, and ends when one %s',
  async (_, end) => {
    vi.useFakeTimers();
    const page = hearAnn();
    for (const url of ['/a', '/b']) {
      page.media.playSoundboardUrl('kofi', url);
      await vi.advanceTimersByTimeAsync(0);
    }
    expect(page.areOver()).toEqual([true, false]);
    await end(page);
    expect(page.areOver()).toEqual([true, true]);
    page.media.close();
    vi.useRealTimers();
  },
);
