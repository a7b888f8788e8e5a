// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Stream, Track } from '../testing/microphones.ts';
import { createMicPipeline } from './micPipeline.ts';

const open = vi.fn<() => Promise<Stream>>();
const callbacks = { onTrack: vi.fn(), onSpeaking: vi.fn(), onLost: vi.fn() };

function start(track: Track) {
  // The fake stream has only the parts that the code uses.
  const opened = new Stream([track]) as unknown as MediaStream;
  return createMicPipeline(opened, { threshold: () => 0.12, ...callbacks });
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('MediaStream', Stream);
  // Without this constructor, creating the level meter throws and the pipeline runs without one.
  // Its level is then null, which keeps the gate open, so `enabled` depends only on muting unless
  // a test stubs an audio graph.
  vi.stubGlobal('AudioContext', undefined);
  vi.spyOn(console, 'warn').mockReturnValue();
  const value = Object.assign(new EventTarget(), { getUserMedia: open });
  // Must be configurable, because the property is defined again before each test.
  Object.defineProperty(navigator, 'mediaDevices', { value, configurable: true });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  // `open` and the callbacks are shared by all tests, so calls left over from one would break the
  // call counts of the next.
  vi.clearAllMocks();
});

test('a microphone that is plugged in again joins the same stream, and is still muted', async () => {
  const [first, second] = [new Track(), new Track()];
  const pipeline = start(first);
  pipeline.setMuted(true);
  // The first attempt runs at once and fails. The second follows after a pause of 800 ms and gets
  // the new track.
  open
    .mockRejectedValueOnce(new DOMException('', 'NotFoundError'))
    .mockResolvedValueOnce(new Stream([second]));
  first.unplug();
  await vi.advanceTimersByTimeAsync(800);
  expect(callbacks.onTrack).toHaveBeenCalledWith(second, pipeline.stream);
  expect(pipeline.stream.getTracks()).toEqual([second]);
  // Attaching a track applies the current mute state to it, so a replacement can't start sending
  // by surprise.
  expect(second.enabled).toBe(false);
  pipeline.close();
  expect(second.readyState).toBe('ended');
});

test('looks for a microphone immediately if it was unplugged before the talk started', async () => {
  const [gone, found] = [new Track(), new Track()];
  // The track ends before the pipeline listens to it, so no event will report the loss. Only the
  // check of `readyState` at the end of the setup can notice it.
  gone.unplug();
  open.mockResolvedValueOnce(new Stream([found]));
  const pipeline = start(gone);
  await vi.advanceTimersByTimeAsync(0);
  expect([pipeline.track, found.enabled]).toEqual([found, true]);
  pipeline.close();
});

test('looks for a microphone again if one is unplugged while it opens', async () => {
  const [gone, goneAgain, found] = [new Track(), new Track(), new Track()];
  const pipeline = start(gone);
  // This track has already ended when `open` returns it. The pipeline treats that as a failed
  // attempt and tries again 800 ms later.
  goneAgain.unplug();
  open.mockResolvedValueOnce(new Stream([goneAgain])).mockResolvedValueOnce(new Stream([found]));
  gone.unplug();
  await vi.advanceTimersByTimeAsync(800);
  expect(pipeline.track).toBe(found);
  pipeline.close();
});

test('explains a missing microphone after three attempts, and looks again when the user unmutes', async () => {
  const track = new Track();
  const pipeline = start(track);
  open.mockRejectedValue(new DOMException('', 'NotFoundError'));
  track.unplug();
  // The pauses of 0, 800 and 2,500 ms add up, so the third attempt is due at 3,300 ms. This stops
  // 1 ms before it.
  await vi.advanceTimersByTimeAsync(800 + 2_499);
  expect(callbacks.onLost).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(open).toHaveBeenCalledTimes(3);
  expect(callbacks.onLost).toHaveBeenCalledWith(expect.stringContaining('No microphone was found.'), true);

  const found = new Track();
  // The one-time result is used before the lasting rejection set above.
  open.mockResolvedValueOnce(new Stream([found]));
  // Only the change back to unmuted starts a new search, and only because the microphone still
  // counts as missing.
  pipeline.setMuted(true);
  pipeline.setMuted(false);
  await vi.advanceTimersByTimeAsync(0);
  expect([pipeline.track, found.enabled]).toEqual([found, true]);
  pipeline.close();
});

test('sends silence for a lost microphone, and keeps a microphone open if its level cannot be measured', () => {
  const node = { connect: () => node, disconnect: () => undefined, start: () => undefined };
  const silence = new Track();
  const createMediaStreamSource = vi.fn(() => node);
  // A meter whose context isn't running returns null instead of a level, so the gate stays open.
  const graph = {
    state: 'suspended',
    createAnalyser: () => node,
    createMediaStreamSource,
    createMediaStreamDestination: () => ({ stream: new Stream([silence]) }),
    resume: async () => undefined,
    close: async () => undefined,
  };
  // A regular function, because an arrow function can't be called with `new`. The object it
  // returns becomes the result of `new`.
  vi.stubGlobal('AudioContext', function openGraph() {
    return graph;
  });
  vi.stubGlobal('ConstantSourceNode', function openSource() {
    return node;
  });
  const lost = new Track();
  const pipeline = start(lost);
  // This promise never settles, so the search stays pending and the silent track remains in place
  // until the pipeline closes.
  open.mockReturnValue(new Promise(() => undefined));
  lost.unplug();
  expect(callbacks.onTrack).toHaveBeenCalledWith(silence, pipeline.stream);
  pipeline.close();
  expect(silence.readyState).toBe('ended');

  // Now the meter can be created but can't listen to the track. The pipeline then drops the meter
  // and sends the microphone ungated.
  createMediaStreamSource.mockImplementation(() => {
    throw new DOMException('', 'NotSupportedError');
  });
  const track = new Track();
  const ungated = start(track);
  vi.advanceTimersByTime(1_000);
  expect([ungated.track, track.enabled]).toEqual([track, true]);
  ungated.close();
});

test('says when the device has muted its microphone, but not for a short moment or while the user is muted', async () => {
  const track = new Track();
  const pipeline = start(track);
  const mute = (muted: boolean) => {
    track.muted = muted;
    // Unmuting needs no event here, because the pipeline reads `muted` again when its 1,500 ms
    // timer fires.
    if (muted) track.dispatchEvent(new Event('mute'));
  };
  mute(true);
  await vi.advanceTimersByTimeAsync(1_000);
  mute(false);
  pipeline.setMuted(true);
  // This restarts the timer. It fires after 1,500 ms, but reports nothing while the user is muted.
  mute(true);
  await vi.advanceTimersByTimeAsync(2_000);
  expect(callbacks.onLost).not.toHaveBeenCalled();
  // Unmuting starts the wait afresh, so the message comes 1,500 ms later, within the 2,000 ms
  // below.
  pipeline.setMuted(false);
  await vi.advanceTimersByTimeAsync(2_000);
  expect(callbacks.onLost).toHaveBeenCalledExactlyOnceWith(
    expect.stringContaining('Nobody can hear you'),
    false,
  );
  pipeline.close();
});

test('only sound that passes the noise gate counts as speaking', () => {
  const node = { connect: () => node, disconnect: () => undefined };
  // A third of the full level.
  const getByteFrequencyData = (strengths: Uint8Array) => strengths.fill(23);
  const createAnalyser = () => ({ frequencyBinCount: 4, getByteFrequencyData });
  vi.stubGlobal('AudioContext', function openGraph() {
    return { state: 'running', createAnalyser, createMediaStreamSource: () => node, close: async () => node };
  });
  // The pipeline asks for the threshold at every check, so changing this object takes effect while
  // it runs.
  const loudness = { threshold: 0.4 };
  const opened = new Stream([new Track()]) as unknown as MediaStream;
  const pipeline = createMicPipeline(opened, { ...callbacks, threshold: () => loudness.threshold });
  vi.advanceTimersByTime(1_000);
  // The level is 23 / 70, about 0.33. That is above the speaking level of 0.17 but below the
  // threshold of 0.4, so the gate blocks it and nobody counts as speaking.
  expect([pipeline.track.enabled, callbacks.onSpeaking.mock.calls]).toEqual([false, []]);
  loudness.threshold = 0.3;
  vi.advanceTimersByTime(100);
  // Several checks pass in 100 ms, but the callback runs only when the state changes, hence a
  // single call.
  expect([pipeline.track.enabled, callbacks.onSpeaking.mock.calls]).toEqual([true, [[true]]]);
  pipeline.close();
});

test('closes a microphone that opens after the call has ended', async () => {
  const [first, late] = [new Track(), new Track()];
  const pipeline = start(first);
  // Closes the pipeline while the microphone is still being opened. The pipeline has to check for
  // this after the wait, or the late track would keep recording with no owner.
  open.mockImplementationOnce(async () => {
    pipeline.close();
    return new Stream([late]);
  });
  expect(await pipeline.reacquire()).toBe(false);
  expect([first.readyState, late.readyState]).toEqual(['ended', 'ended']);
  expect(callbacks.onTrack).not.toHaveBeenCalled();
});
