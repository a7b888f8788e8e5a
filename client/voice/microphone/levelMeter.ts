import { ignoreFailure } from '#core/async.ts';

/** The average of the analyser's frequency data, 0 to 255, that counts as the full level. */
const FULL_LEVEL = 70;
const RESUME_EVERY_MS = 1_000;

/** Measures how loud a microphone is, even while its own track is muted. */
export type LevelMeter = {
  /** Starts measuring this track. Throws if the browser can't connect it. */
  listen(track: MediaStreamTrack): void;
  /** Returns the current level, 0 to 1, or null while the browser doesn't let the meter run. */
  level(): number | null;
  /** Returns a silent track, which ends when the meter is closed. */
  silence(): MediaStreamTrack | undefined;
  close(): void;
};

/** Returns a node that measures whatever is connected to it, and a function that returns its current level, 0 to 1. */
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

/** Throws if the browser doesn't support audio graphs. */
export function createLevelMeter(): LevelMeter {
  const context = new AudioContext();
  const meter = createLevelNode(context);
  let measured: { readonly copy: MediaStreamTrack; readonly source: AudioNode } | null = null;
  let lastResume = Number.NEGATIVE_INFINITY;

  function stopListening() {
    measured?.source.disconnect();
    measured?.copy.stop();
    measured = null;
  }

  return {
    listen(track) {
      stopListening();
      const copy = track.clone();
      copy.enabled = true;
      const source = context.createMediaStreamSource(new MediaStream([copy]));
      source.connect(meter.node);
      measured = { copy, source };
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
      // Without a source, nothing at all would be sent.
      const nothing = new ConstantSourceNode(context, { offset: 0 });
      nothing.connect(destination);
      nothing.start();
      return destination.stream.getAudioTracks()[0];
    },
    close() {
      stopListening();
      ignoreFailure(context.close(), 'it is closed already');
    },
  };
}
