// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Stream, Track } from '../testing/microphones.ts';
import { createMicPipeline } from './micPipeline.ts';

const open = vi.fn<() => Promise<Stream>>();
const told = { onTrack: vi.fn(), onSpeaking: vi.fn(), onLost: vi.fn() };

function start(track: Track) {
  // The test plays the browser, whose types ask for far more than is used.
  const opened = new Stream([track]) as unknown as MediaStream;
  return createMicPipeline(opened, { threshold: () => 0.12, ...told });
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('MediaStream', Stream);
  vi.stubGlobal('AudioContext', undefined);
  vi.spyOn(console, 'warn').mockReturnValue();
  const value = Object.assign(new EventTarget(), { getUserMedia: open });
  Object.defineProperty(navigator, 'mediaDevices', { value, configurable: true });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  vi.clearAllMocks();
});

test('a microphone that comes back takes its place in the same stream, muted as it was', async () => {
  const [first, second] = [new Track(), new Track()];
  const pipeline = start(first);
  pipeline.setMuted(true);
  open
    .mockRejectedValueOnce(new DOMException('', 'NotFoundError'))
    .mockResolvedValueOnce(new Stream([second]));
  first.unplug();
  await vi.advanceTimersByTimeAsync(800);
  expect(told.onTrack).toHaveBeenCalledWith(second, pipeline.stream);
  expect(pipeline.stream.getTracks()).toEqual([second]);
  expect(second.enabled).toBe(false);
  pipeline.close();
  expect(second.readyState).toBe('ended');
});

test('a microphone that was pulled out before the talk began is looked for at once', async () => {
  const [gone, found] = [new Track(), new Track()];
  gone.unplug();
  open.mockResolvedValueOnce(new Stream([found]));
  const pipeline = start(gone);
  await vi.advanceTimersByTimeAsync(0);
  expect([pipeline.track, found.enabled]).toEqual([found, true]);
  pipeline.close();
});

test('a microphone that is pulled out again as it opens is looked for once more', async () => {
  const [gone, goneAgain, found] = [new Track(), new Track(), new Track()];
  const pipeline = start(gone);
  goneAgain.unplug();
  open.mockResolvedValueOnce(new Stream([goneAgain])).mockResolvedValueOnce(new Stream([found]));
  gone.unplug();
  await vi.advanceTimersByTimeAsync(800);
  expect(pipeline.track).toBe(found);
  pipeline.close();
});

test('three attempts, then the user hears why', async () => {
  const track = new Track();
  const pipeline = start(track);
  open.mockRejectedValue(new DOMException('', 'NotFoundError'));
  track.unplug();
  await vi.advanceTimersByTimeAsync(800 + 2_499);
  expect(told.onLost).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(open).toHaveBeenCalledTimes(3);
  expect(told.onLost).toHaveBeenCalledWith(expect.stringContaining('No microphone was found.'), true);

  const found = new Track();
  open.mockResolvedValueOnce(new Stream([found]));
  pipeline.setMuted(true);
  pipeline.setMuted(false);
  await vi.advanceTimersByTimeAsync(0);
  expect([pipeline.track, found.enabled]).toEqual([found, true]);
  pipeline.close();
});

test('with an audio graph, silence is sent for a lost microphone; one that takes no track leaves the microphone as it is', () => {
  const node = { connect: () => node, disconnect: () => undefined, start: () => undefined };
  const silence = new Track();
  const createMediaStreamSource = vi.fn(() => node);
  const graph = {
    state: 'suspended',
    createAnalyser: () => node,
    createMediaStreamSource,
    createMediaStreamDestination: () => ({ stream: new Stream([silence]) }),
    resume: async () => undefined,
    close: async () => undefined,
  };
  vi.stubGlobal('AudioContext', function openGraph() {
    return graph;
  });
  vi.stubGlobal('ConstantSourceNode', function openSource() {
    return node;
  });
  const lost = new Track();
  const pipeline = start(lost);
  open.mockReturnValue(new Promise(() => undefined));
  lost.unplug();
  expect(told.onTrack).toHaveBeenCalledWith(silence, pipeline.stream);
  pipeline.close();
  expect(silence.readyState).toBe('ended');

  createMediaStreamSource.mockImplementation(() => {
    throw new DOMException('', 'NotSupportedError');
  });
  const track = new Track();
  const ungated = start(track);
  vi.advanceTimersByTime(1_000);
  expect([ungated.track, track.enabled]).toEqual([track, true]);
  ungated.close();
});

test('a microphone that the device mutes is told of, unless it is muted here or only for a moment', async () => {
  const track = new Track();
  const pipeline = start(track);
  const mute = (muted: boolean) => {
    track.muted = muted;
    if (muted) track.dispatchEvent(new Event('mute'));
  };
  mute(true);
  await vi.advanceTimersByTimeAsync(1_000);
  mute(false);
  pipeline.setMuted(true);
  mute(true);
  await vi.advanceTimersByTimeAsync(2_000);
  expect(told.onLost).not.toHaveBeenCalled();
  pipeline.setMuted(false);
  await vi.advanceTimersByTimeAsync(2_000);
  expect(told.onLost).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('Nobody can hear you'), false);
  pipeline.close();
});

test('only what the gate lets through counts as speaking', () => {
  const node = { connect: () => node, disconnect: () => undefined };
  // A third of the full level.
  const getByteFrequencyData = (strengths: Uint8Array) => strengths.fill(23);
  const createAnalyser = () => ({ frequencyBinCount: 4, getByteFrequencyData });
  vi.stubGlobal('AudioContext', function openGraph() {
    return { state: 'running', createAnalyser, createMediaStreamSource: () => node, close: async () => node };
  });
  const loudness = { threshold: 0.4 };
  const opened = new Stream([new Track()]) as unknown as MediaStream;
  const pipeline = createMicPipeline(opened, { ...told, threshold: () => loudness.threshold });
  vi.advanceTimersByTime(1_000);
  expect([pipeline.track.enabled, told.onSpeaking.mock.calls]).toEqual([false, []]);
  loudness.threshold = 0.3;
  vi.advanceTimersByTime(100);
  expect([pipeline.track.enabled, told.onSpeaking.mock.calls]).toEqual([true, [[true]]]);
  pipeline.close();
});

test('a microphone that opens after the call has ended is let go at once', async () => {
  const [first, late] = [new Track(), new Track()];
  const pipeline = start(first);
  open.mockImplementationOnce(async () => {
    pipeline.close();
    return new Stream([late]);
  });
  expect(await pipeline.reacquire()).toBe(false);
  expect([first.readyState, late.readyState]).toEqual(['ended', 'ended']);
  expect(told.onTrack).not.toHaveBeenCalled();
});
