import { ignoreFailure } from '#core/async.ts';

/** The mean strength of the frequencies that counts as full level. */
const FULL_LEVEL = 70;
const RESUME_EVERY_MS = 1_000;

/** How loud a microphone is, also while its own track is muted. */
export type LevelMeter = {
  /** Measures this track from now on. Fails where the browser cannot connect it. */
  listen(track: MediaStreamTrack): void;
  /** 0 to 1; null while the browser does not let the meter run. */
  level(): number | null;
  /** A silent track, until the meter is closed. */
  silence(): MediaStreamTrack | undefined;
  close(): void;
};

/** A node that measures whatever is connected to it, and how loud that is right now, from 0 to 1. */
export function createLevelNode(context: AudioContext) {
  const analyser = context.createAnalyser();
  analyser.fftSize = 512;
  const strengths = new Uint8Array(analyser.frequencyBinCount);
  function level(): number {
    analyser.getByteFrequencyData(strengths);
    let sum = 0;
    for (const strength of strengths) sum += strength;
    return Math.min(1, sum / strengths.length / FULL_LEVEL);
  }
  return { node: analyser, level };
}

/** Fails where the browser has no audio graph. */
export function createLevelMeter(): LevelMeter {
  const context = new AudioContext();
  const meter = createLevelNode(context);
  let heard: { readonly copy: MediaStreamTrack; readonly source: AudioNode } | null = null;
  let lastResume = Number.NEGATIVE_INFINITY;

  function forget() {
    heard?.source.disconnect();
    heard?.copy.stop();
    heard = null;
  }

  return {
    listen(track) {
      forget();
      const copy = track.clone();
      copy.enabled = true;
      const source = context.createMediaStreamSource(new MediaStream([copy]));
      source.connect(meter.node);
      heard = { copy, source };
    },
    level() {
      if (context.state !== 'running') {
        if (performance.now() - lastResume > RESUME_EVERY_MS) {
          lastResume = performance.now();
          ignoreFailure(context.resume(), 'it is asked again a second later');
        }
        return null;
      }
      return meter.level();
    },
    silence() {
      const destination = context.createMediaStreamDestination();
      // With nothing connected, nothing is sent at all.
      const nothing = new ConstantSourceNode(context, { offset: 0 });
      nothing.connect(destination);
      nothing.start();
      return destination.stream.getAudioTracks()[0];
    },
    close() {
      forget();
      ignoreFailure(context.close(), 'it is closed already');
    },
  };
}
