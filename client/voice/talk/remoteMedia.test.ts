// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { SETTINGS_KEY, useSettings } from '#core/settings/settings.ts';
import { IDLE_TALK } from '../stores/idleTalk.ts';
import { SOUND_ON } from '../stores/ownSound.ts';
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
  const elements: { muted: boolean; volume: number }[] = [];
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
      pause = () => undefined;
      play = () => Promise.resolve();
    },
  );
  const streams = [new Stream(), new Stream()];
  let state: TalkState = { ...IDLE_TALK, ...SOUND_ON, watchedScreenIds: streams.map(({ id }) => id) };
  const store: TalkStore = {
    getState: () => state,
    setState: change => {
      state = { ...state, ...change };
    },
    subscribe: () => () => undefined,
  };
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
  };
}

test('whoever is muted on this device falls silent in every talk, also when that was done in another window', () => {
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

test('whoever is to be silent is not heard, though the sound of their screen is', () => {
  const { media, say, isMuted } = hearAnn({ isSilent: ({ muted }) => muted });
  say(true);
  media.apply('ann');
  expect(isMuted()).toEqual([true, false]);
  media.close();
});

test('whoever shares the screen that one watches hears so again whenever they announce it, until it ends', () => {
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
