// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { recordVoice } from './recordVoice.ts';

/** Simulates a microphone, in a browser that records the given types. */
function mockMicrophone(...types: readonly string[]) {
  // Stopping changes this same object, so a test can read from the returned track whether the
  // microphone was released.
  const track = { readyState: 'live', stop: () => Object.assign(track, { readyState: 'ended' }) };
  vi.stubGlobal('navigator', {
    mediaDevices: { getUserMedia: async () => ({ getTracks: () => [track] }) },
  });
  vi.stubGlobal(
    'MediaRecorder',
    class {
      static isTypeSupported = (type: string) => types.includes(type);
      state = 'inactive';
      ondataavailable?: (event: { readonly data: Blob }) => void;
      onstop?: () => void;
      start() {
        this.state = 'recording';
      }
      /**
       * Hands over the data before it reports the stop, as browsers do. Otherwise `onstop` would
       * find no parts and report null.
       */
      stop() {
        this.state = 'inactive';
        this.ondataavailable?.({ data: new Blob(['la']) });
        this.onstop?.();
      }
    },
  );
  return track;
}

// The recorder measures its length with a clock and an interval, so five minutes can pass at once.
beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('a recording ends by itself after five minutes, ready to be sent', async () => {
  const track = mockMicrophone('audio/webm;codecs=opus', 'audio/mp4');
  const onTick = vi.fn();
  const onEnd = vi.fn();
  await recordVoice({ onTick, onEnd });
  // Ticks come every 250 ms. The last one so far was at 299_750 ms, which rounds down to 299. The
  // next, at 300_000 ms, reaches the limit.
  await vi.advanceTimersByTimeAsync(299_900);
  expect(onTick).toHaveBeenLastCalledWith(299);
  expect(onEnd).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(100);
  vi.useRealTimers();
  await vi.waitFor(() => expect(onEnd).toHaveBeenCalledOnce());
  // The type loses its codec: only the part before the semicolon is kept.
  const recording = expect.objectContaining({ name: 'voice-message.webm', type: 'audio/webm' });
  expect(onEnd).toHaveBeenCalledWith(recording, true);
  expect(track.readyState).toBe('ended');
});

test('keeps what was recorded before the microphone was unplugged', async () => {
  mockMicrophone('audio/webm');
  const onEnd = vi.fn();
  let recorder: { stop(): void } | undefined;
  const { MediaRecorder } = globalThis;
  // Catches the instance that `recordVoice` creates. Stopping it directly bypasses the returned
  // function, so no decision is stored and the recording counts as incomplete.
  vi.stubGlobal(
    'MediaRecorder',
    class extends MediaRecorder {
      constructor(microphone: MediaStream) {
        super(microphone);
        recorder = this;
      }
    },
  );
  await recordVoice({ onTick: vi.fn(), onEnd });
  recorder?.stop();
  vi.useRealTimers();
  await vi.waitFor(() => expect(onEnd).toHaveBeenCalledWith(expect.any(File), false));
});

test.each([
  [true, 'voice-message.m4a'],
  [false, undefined],
])('a stopped recording is returned or discarded (wanted: %s)', async (isWanted, name) => {
  const track = mockMicrophone('audio/mp4');
  const onEnd = vi.fn();
  const stop = await recordVoice({ onTick: vi.fn(), onEnd });
  // The microphone is released during this call, before `onEnd`, so the track can be checked
  // without waiting.
  stop(isWanted);
  expect(track.readyState).toBe('ended');
  vi.useRealTimers();
  await vi.waitFor(() => expect(onEnd).toHaveBeenCalledOnce());
  // A discarded recording is null, so its name is undefined here.
  expect(onEnd.mock.calls[0]?.[0]?.name).toBe(name);
});
