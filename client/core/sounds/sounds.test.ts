// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useSettings } from '../settings/settings.ts';
import { playSoundUrl } from './play.ts';
import { startRingLoop } from './ringLoop.ts';
import { useRingtone } from './ringtone.ts';
import { getSoundLengthError } from './soundLength.ts';
import { sounds } from './sounds.ts';

// There is no audio engine here, so a clip is identified by its first note. The journeys test real sounds.
vi.mock('./renderTone.ts', () => ({
  // Only the first note's frequency and the loudness reach the text, so a click starting at 1760
  // gives `tone:1760` at loudness 1 and `tone:1760 at 0.3` at loudness 0.3.
  renderTone: async ([first]: [{ f: number }], loudness: number) =>
    `tone:${first.f}${loudness === 1 ? '' : ` at ${loudness}`}`,
}));
/**
 * Vitest moves `vi.mock` above the imports, so the function that its factory uses must be created
 * by `vi.hoisted` to exist by then.
 */
const isVolumeFixed = vi.hoisted(() => vi.fn(() => false));
vi.mock('./fixedVolume.ts', () => ({ isVolumeFixed }));

const RING = 'tone:587.33';

/** All sounds that were played, in order. */
let played: { readonly url: string; readonly volume: number; readonly speaker: HTMLMediaElement }[];
const urls = () => played.map(({ url }) => url);
/** Lets pending sounds start. */
const settle = () => vi.advanceTimersByTimeAsync(0);

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'info').mockReturnValue();
  played = [];
  // A `function` rather than an arrow, because `this` has to be the element that plays. The
  // address and volume are copied at that moment, while `speaker` stays a live reference whose
  // `sinkId` can still change.
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(async function (this: HTMLMediaElement) {
    played.push({ url: this.src, volume: this.volume, speaker: this });
  });
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  useSettings.getState().reset();
  useRingtone.getState().reset();
});

test('plays four sounds together, and replaces the first one with the fifth', async () => {
  for (const name of ['click', 'message', 'notify', 'mention', 'mute'] as const) {
    sounds[name]();
    // Each sound has to start before the next call, so that the order of `played` is the order of
    // the calls.
    await settle();
  }
  const speakers = played.map(({ speaker }) => speaker);
  // `getNextSpeaker` counts modulo 4 and keeps its count between tests. Wherever it begins, the
  // fifth slot equals the first: 1, 2, 3, 0, 1.
  expect(new Set(speakers).size).toBe(4);
  expect(speakers[4]).toBe(speakers[0]);
});

test('plays each sound with the current volume and device', async () => {
  useSettings.getState().update({ soundVolume: 1.5, outputDeviceId: 'headphones' });
  void playSoundUrl('file:mine');
  await settle();
  // A media element accepts volumes from 0 to 1 only, so the setting 1.5 has to arrive as 1. This
  // is checked before the settings change below, as the element may be used again.
  expect(played[0]).toMatchObject({ volume: 1, speaker: { sinkId: 'headphones' } });
  useSettings.getState().update({ soundVolume: 0.3, outputDeviceId: '' });
  void playSoundUrl('file:mine');
  await settle();
  expect(played[1]).toMatchObject({ volume: 0.3, speaker: { sinkId: '' } });
});

test('makes the clips themselves quieter if the browser ignores the volume, and plays nothing at 0', async () => {
  isVolumeFixed.mockReturnValue(true);
  // Plays one ring and one click. Stopping the loop right after they have started keeps a later
  // ring out of the next result.
  const ringOnce = async () => {
    const stop = startRingLoop();
    sounds.click();
    await settle();
    stop();
  };
  useSettings.getState().update({ soundVolume: 0 });
  await ringOnce();
  void playSoundUrl('file:mine');
  await settle();
  expect(urls()).toEqual([]);
  useSettings.getState().update({ soundVolume: 0.3 });
  await ringOnce();
  // Sorted because the order in which the two clips get ready doesn't matter here. As text, 1760
  // comes before 587.33.
  expect(urls().toSorted()).toEqual(['tone:1760 at 0.3', `${RING} at 0.3`]);
  // The mock is shared by the whole file, so its usual answer is put back for the tests that
  // follow.
  isVolumeFixed.mockReturnValue(false);
});

test('still plays if the device is refused, and logs a sound that the browser refuses', async () => {
  useSettings.getState().update({ outputDeviceId: 'unplugged' });
  vi.spyOn(HTMLMediaElement.prototype, 'setSinkId').mockRejectedValue(new Error('no such device'));
  sounds.click();
  await settle();
  expect(urls()).toEqual(['tone:1760']);
  // Replaces the recording `play` from `beforeEach`, so the second click shows only in the log.
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockRejectedValue(
    new DOMException('Touch it', 'NotAllowedError'),
  );
  sounds.click();
  await settle();
  expect(console.info).toHaveBeenCalledWith('[sound] play() FAILED: NotAllowedError Touch it');
});

test('plays no sound while sounds are off, and a ring that starts in that time stays silent', async () => {
  useSettings.getState().update({ sounds: false });
  // With a ringtone set, `connect` takes the path of a sound file, while `message` and the ring
  // loop take others. All of them must stay silent.
  useRingtone.getState().set('data:audio/mpeg;base64,AAAA', 'Mine');
  sounds.connect();
  sounds.message();
  const stop = startRingLoop();
  await settle();
  useSettings.getState().update({ sounds: true });
  // Long enough for three more rings, at 2.6, 5.2 and 7.8 seconds, if the loop had merely been
  // muted.
  await vi.advanceTimersByTimeAsync(10_000);
  stop();
  expect(played).toEqual([]);
});

test('plays the user’s own ringtone instead of the connecting sound', async () => {
  sounds.connect();
  await settle();
  useRingtone.getState().set('data:audio/mpeg;base64,AAAA', 'Mine');
  sounds.connect();
  await settle();
  expect(urls()).toEqual(['tone:523.25', 'data:audio/mpeg;base64,AAAA']);
});

test('rings every 2.6 seconds until it is stopped, even if that is before the first ring', async () => {
  const stop = startRingLoop();
  // Rings are due at 0, 2.6 and 5.2 seconds, and the fourth only at 7.8.
  await vi.advanceTimersByTimeAsync(5_300);
  expect(urls()).toEqual([RING, RING, RING]);
  stop();
  // Stopping twice must do no harm. The next line stops a loop before its first clip could start,
  // and the wait after it would reveal a timer that was left running.
  stop();
  startRingLoop()();
  await vi.advanceTimersByTimeAsync(5_300);
  expect(played).toHaveLength(3);
});

// `null` is valid JSON but no record, and `{` is no JSON at all. Both must lead to no ringtone
// instead of an error.
test.each([
  ['{"dataUrl":"data:,a","name":"Bells"}', 'data:,a', 'Bells'],
  ['{"dataUrl":"data:,a"}', 'data:,a', 'Custom ringtone'],
  ['{"dataUrl":"","name":"Bells"}', null, null],
  ['null', null, null],
  ['{', null, null],
])('reads the stored ringtone %s', async (stored, dataUrl, name) => {
  localStorage.setItem('quorvel.ringtone', stored);
  // The store reads the storage while its module loads. So the text is stored first, and the
  // emptied module cache makes the import run that code again, as a new start of the app would.
  vi.resetModules();
  const nextStart = await import('./ringtone.ts');
  expect(nextStart.useRingtone.getState()).toMatchObject({ dataUrl, name });
});

// The limit of 5.5 is inclusive, but the message names 5, the maximum without the tolerance.
// `soundLength` reports a file that it can't read as infinite.
test.each([
  [5.5, null],
  [5.6, 'Clip is 5.6s — the max is 5s.'],
  [Number.POSITIVE_INFINITY, 'That file does not look like audio.'],
  [Number.NaN, 'That file does not look like audio.'],
])('checks a sound of %s seconds: %s', (seconds, error) => {
  expect(getSoundLengthError(seconds)).toBe(error);
});
