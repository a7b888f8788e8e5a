import { ignoreFailure } from '#core/async.ts';
import { decodeBase64 } from '#core/records/base64.ts';
import type { AppAudioTrack } from './appAudio.ts';
import { canGenerateAudio, generateTrack, type PushedTrack, type Sound } from './generatedAudio.ts';

/** A short silence at the start, so that the first samples aren't already late. */
const HEAD_START_S = 0.02;

/** Decodes 16-bit little-endian PCM samples in base64 to numbers from -1 to 1. Ignores an incomplete last sample. */
export function decodePcm(base64: string): Float32Array<ArrayBuffer> {
  const bytes = decodeBase64(base64);
  const view = new DataView(bytes.buffer);
  const samples = new Float32Array(Math.floor(bytes.length / 2));
  for (let index = 0; index < samples.length; index += 1) {
    samples[index] = view.getInt16(index * 2, true) / 32_768;
  }
  return samples;
}

/** Returns the samples of one channel. */
function getChannel({ samples, channels }: Sound, channel: number) {
  const one = new Float32Array(Math.floor(samples.length / channels));
  for (let frame = 0; frame < one.length; frame += 1) one[frame] = samples[frame * channels + channel] ?? 0;
  return one;
}

/** Does the same as `generateTrack`, for browsers that don't support it. */
function scheduleTrack(sampleRate: number): PushedTrack {
  const context = new AudioContext({ sampleRate });
  ignoreFailure(context.resume(), 'it starts with the next touch');
  const output = context.createMediaStreamDestination();
  const [track] = output.stream.getAudioTracks();
  if (!track) throw new Error('This browser cannot make an audio track.');
  track.contentHint = 'music';
  let scheduledUntil = 0;
  let isStopped = false;

  return {
    track,
    push(sound) {
      const frames = Math.floor(sound.samples.length / sound.channels);
      if (isStopped || frames === 0) return;
      const buffer = context.createBuffer(sound.channels, frames, sound.sampleRate);
      for (let channel = 0; channel < sound.channels; channel += 1) {
        buffer.copyToChannel(getChannel(sound, channel), channel);
      }
      const source = context.createBufferSource();
      source.buffer = buffer;
      source.connect(output);
      source.onended = () => source.disconnect();
      const startsAt = Math.max(scheduledUntil, context.currentTime + HEAD_START_S);
      source.start(startsAt);
      scheduledUntil = startsAt + buffer.duration;
    },
    stop() {
      if (isStopped) return;
      isStopped = true;
      track.stop();
      ignoreFailure(context.close(), 'it is closed already');
    },
  };
}

/** `push` expects base64. */
type PcmTrack = AppAudioTrack & { readonly push: (base64: string) => void };

/** Creates an audio track from PCM samples that arrive in chunks. */
export function createPcmTrack(sampleRate: number, channels: number): PcmTrack {
  const { track, push, stop } = canGenerateAudio() ? generateTrack() : scheduleTrack(sampleRate);
  return { track, stop, push: base64 => push({ samples: decodePcm(base64), sampleRate, channels }) };
}
