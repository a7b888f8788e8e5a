import { decodeBase64 } from '../records/base64.ts';
import { TOLERATED_SECONDS } from './soundLength.ts';
import { SAMPLE_RATE, wavUrl } from './wavUrl.ts';

/** Returns a function that creates a clip of a sound file at any loudness: the file itself, or a quieter copy. */
export const soundFile = (url: string) => async (loudness: number) =>
  loudness === 1 ? url : wavUrl(await renderQuieter(url, loudness));

async function renderQuieter(url: string, loudness: number): Promise<AudioBuffer> {
  const clip = await new OfflineAudioContext(1, 1, SAMPLE_RATE).decodeAudioData(await loadBytes(url));
  const length = Math.min(clip.length, TOLERATED_SECONDS * SAMPLE_RATE);
  const context = new OfflineAudioContext(1, length, SAMPLE_RATE);
  const source = new AudioBufferSourceNode(context, { buffer: clip });
  source.connect(new GainNode(context, { gain: loudness })).connect(context.destination);
  source.start();
  return context.startRendering();
}

async function loadBytes(url: string): Promise<ArrayBuffer> {
  // The ringtone is a data URL, which the page's CSP doesn't allow to fetch.
  const [, data] = /^data:[^,]*;base64,(.*)$/.exec(url) ?? [];
  return data === undefined ? (await fetch(url)).arrayBuffer() : decodeBase64(data).buffer;
}
