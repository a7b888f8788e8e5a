/*
 * Runs the screen capture in a real browser page, with a fake plugin in place of the phone's. The
 * page keeps the plugin's calls and listeners in globals, through which the test sends frames and
 * sound and finally ends the sharing. It then checks the loudness, the picture size and that
 * everything was released.
 */
import { expect, test } from 'vitest';
import { openRealPage } from '../../../tools/realPage.ts';

/**
 * These exist in the page, not in the test's own process. They can only be used inside functions
 * passed to `evaluate`.
 */
declare const calls: string[];
declare const listeners: Map<string, (event: unknown) => void>;
declare const stream: MediaStream;

/** The test acts as the phone's plugin. */
const phone = openRealPage(`
  import { startNativeScreenCapture } from '/voice/capture/phoneScreen.ts';
  window.calls = [];
  window.listeners = new Map();
  const plugin = {
    start: async ({ includeAudio }) => {
      calls.push('start with sound: ' + includeAudio);
      return { width: 90, height: 160 };
    },
    stop: async () => calls.push('stop'),
    addListener: async (name, listener) => {
      listeners.set(name, listener);
      return { remove: async () => listeners.delete(name) };
    },
  };
  window.stream = await startNativeScreenCapture(plugin, { wantAudio: true });
`);

/** Sends half a second of video frames and sound, as the phone does. */
const send = () =>
  phone.page.evaluate(async () => {
    // Differs on purpose from the 90 × 160 that the plugin's `start` reports, to show that the
    // canvas follows the real frames.
    const canvas = Object.assign(document.createElement('canvas'), { width: 120, height: 200 });
    canvas.getContext('2d')?.fillRect(0, 0, 120, 200);
    // The plugin sends bare base64, so the data URL's prefix is cut off.
    const picture = canvas.toDataURL('image/jpeg').split(',')[1];
    // 9,600 values are 4,800 stereo frames, or 100 ms at 48 kHz, which matches the pause between
    // pieces. The peak is 16,000 / 32,768, about 0.49.
    const tone = Int16Array.from({ length: 9_600 }, (_, sample) => 16_000 * Math.sin(sample / 20));
    const sound = btoa(String.fromCharCode(...new Uint8Array(tone.buffer)));
    for (let piece = 0; piece < 5; piece += 1) {
      listeners.get('frame')?.({ data: picture });
      listeners.get('audio')?.({ data: sound });
      await new Promise(resolve => setTimeout(resolve, 100));
    }
  });

test('turns the phone’s video frames and sound into a stream, which ends when the phone stops sharing', async () => {
  // Not awaited yet, because the meter has to listen while the sound is being sent. Waiting here
  // would never end.
  const loudest = phone.page.evaluate(async () => {
    const context = new AudioContext();
    const meter = context.createAnalyser();
    context.createMediaStreamSource(new MediaStream(stream.getAudioTracks())).connect(meter);
    const samples = new Float32Array(meter.fftSize);
    let found = 0;
    while (found < 0.3) {
      await new Promise(resolve => setTimeout(resolve, 20));
      meter.getFloatTimeDomainData(samples);
      found = Math.max(found, ...samples);
    }
    return found;
  });
  await send();
  await send();
  // The tone peaks at about 0.49. Two pieces played on top of each other could reach 0.98 and
  // would fail here.
  expect(await loudest).toBeLessThan(0.7);

  const end = await phone.page.evaluate(async () => {
    const [video] = stream.getVideoTracks();
    const { width, height } = video?.getSettings() ?? {};
    // Must listen before `stopped` is sent, because the event is dispatched during that call.
    const ended = new Promise(resolve => video?.addEventListener('ended', resolve));
    listeners.get('stopped')?.({});
    await ended;
    // Listeners are removed in promise callbacks, so let those run before counting what is left.
    await new Promise(resolve => setTimeout(resolve));
    const tracks = stream.getTracks().map(({ readyState }) => readyState);
    return { size: [width, height], tracks, calls, listening: listeners.size };
  });
  expect(end).toEqual({
    size: [120, 200],
    tracks: ['ended', 'ended'],
    calls: ['start with sound: true', 'stop'],
    listening: 0,
  });
});
