// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { retainVideoTrack } from '../stage/videoRetention.ts';
import { useVoice } from '../stores/voice.ts';
import { createClip, startRecording, useRecordings } from './recordings.ts';

/** A stream with one video track. Each piece that `Recorder` records of it contains `shows`. */
class Film extends EventTarget {
  readonly id = 'film';
  readonly active = true;
  readonly track = { kind: 'video', enabled: true };
  constructor(readonly shows: string) {
    super();
  }
  /**
   * The same track object is returned each time, so the test can read `enabled` on it after the
   * retention code has changed it.
   */
  getVideoTracks = () => [this.track];
  getAudioTracks = () => [];
}
class Recorder extends EventTarget {
  static isTypeSupported = () => true;
  state = 'inactive';
  constructor(readonly film: Film) {
    super();
  }
  /**
   * Ignores the interval that `startSegment` passes, so no piece arrives by itself. Data only
   * comes from `requestData`.
   */
  start() {
    this.state = 'recording';
  }
  stop() {
    this.state = 'inactive';
  }
  /**
   * Dispatches before returning, so it only works because `requestLastPiece` adds its listener
   * before calling this.
   */
  requestData() {
    this.dispatchEvent(Object.assign(new Event('dataavailable'), { data: new Blob([this.film.shows]) }));
  }
}

const shareScreens = (...films: Film[]) =>
  useVoice.setState({
    peers: { 0: { userId: 'maya', speaking: false, muted: false, deafened: false } },
    screenStreams: Object.fromEntries(films.map((film, index) => [index, film as unknown as MediaStream])),
  });
const screen = (film: Film) => ({ userId: 'maya', stream: film as unknown as MediaStream });
const clip = async (film: Film) => (await createClip(screen(film))).file.text();
/**
 * Checks for the key and not its value, so a screen whose stream is missing, with a null entry,
 * still counts as recorded.
 */
const isRecorded = () => 'maya film' in useRecordings.getState();

beforeEach(() => {
  vi.stubGlobal('MediaRecorder', Recorder);
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test('keeps recording a screen after its link is repaired, and stops when the user stops watching', async () => {
  const [before, after] = [new Film('before'), new Film('after')];
  shareScreens(before);
  useVoice.getState().watchScreenAudio('maya film');
  startRecording('voice', screen(before));
  expect(await clip(before)).toBe('before');
  // The video isn't visible anywhere, but is still recorded.
  retainVideoTrack(before.track as unknown as MediaStreamTrack, 0);
  expect(before.track.enabled).toBe(true);

  // Without a stream the entry becomes null, so `createClip` throws, but the screen is still
  // watched and the next stream is picked up.
  shareScreens();
  await expect(clip(before)).rejects.toThrow();
  shareScreens(after);
  expect(await clip(after)).toBe('after');

  useVoice.getState().unwatchScreenAudio('maya film');
  expect(isRecorded()).toBe(false);
  // Watching again must not resume the recording, because `startRecording` stopped following the
  // talk when watching ended.
  useVoice.getState().watchScreenAudio('maya film');
  expect(isRecorded()).toBe(false);
});

// At age 0 the data arrives at 3 s, which gives 3. At age 29 it arrives at 32 s, which is cut to
// 30.
test.each([
  { age: 0, length: 3 },
  { age: 29, length: 30 },
])(
  'a clip is as long as its recording, even if a busy device delivers the data late, but at most 30 seconds: $length',
  async ({ age, length }) => {
    vi.useFakeTimers();
    // Kept before the spy replaces it, or the delayed call would run the mock again.
    const deliver = Recorder.prototype.requestData;
    vi.spyOn(Recorder.prototype, 'requestData').mockImplementation(function (this: Recorder) {
      setTimeout(() => deliver.call(this), 3_000);
    });
    const film = new Film('late');
    shareScreens(film);
    useVoice.getState().watchScreenAudio('maya film');
    startRecording('voice', screen(film));
    await vi.advanceTimersByTimeAsync(age * 1_000);
    // Not awaited yet, because the clip can only finish once the fake clock moves past the 3
    // seconds of delay.
    const saving = createClip(screen(film));
    await vi.advanceTimersByTimeAsync(4_000);
    vi.useRealTimers();
    expect((await saving).seconds).toBe(length);
  },
);
