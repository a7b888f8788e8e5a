import { ignoreFailure } from '#core/async.ts';

/** A track whose samples come from the page. Only some browsers support it, and no type library has it. */
type GeneratedTrack = MediaStreamTrack & { readonly writable: WritableStream<AudioData> };
type TrackGenerator = new (options: { readonly kind: 'audio' }) => GeneratedTrack;

const trackGenerator = () =>
  (globalThis as { readonly MediaStreamTrackGenerator?: TrackGenerator }).MediaStreamTrackGenerator;

export const canGenerateAudio = () => trackGenerator() !== undefined && 'AudioData' in globalThis;

/** Interleaved samples, from -1 to 1. */
export type Sound = {
  readonly samples: Float32Array<ArrayBuffer>;
  readonly sampleRate: number;
  readonly channels: number;
};

/** A track that plays the pushed samples one after the other. */
export type PushedTrack = {
  readonly track: MediaStreamTrack;
  readonly push: (sound: Sound) => void;
  readonly stop: () => void;
};

/** Throws if the browser can't generate audio. */
export function generateTrack(): PushedTrack {
  const Generator = trackGenerator();
  if (!Generator) throw new Error('This browser cannot generate audio.');
  const track = new Generator({ kind: 'audio' });
  track.contentHint = 'music';
  const writer = track.writable.getWriter();
  /** In microseconds. */
  let timestamp = 0;
  let isStopped = false;

  return {
    track,
    push({ samples, sampleRate, channels }) {
      const numberOfFrames = Math.floor(samples.length / channels);
      if (isStopped || numberOfFrames === 0) return;
      const data = new AudioData({
        format: 'f32',
        sampleRate,
        numberOfChannels: channels,
        numberOfFrames,
        timestamp,
        data: samples,
      });
      timestamp += Math.round((numberOfFrames / sampleRate) * 1_000_000);
      ignoreFailure(writer.write(data), 'the track has just ended');
    },
    stop() {
      if (isStopped) return;
      isStopped = true;
      ignoreFailure(writer.close(), 'it was closed with its track');
      track.stop();
    },
  };
}
