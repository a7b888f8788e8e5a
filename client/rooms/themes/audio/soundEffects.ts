/** A knock: a falling tone mixed with noise. */
export type Thump = {
  /**
   * The starting pitch in hertz. The tone falls to 55% of it, but not below 38. A value of 0
   * leaves the tone out.
   */
  readonly frequency: number;
  readonly seconds: number;
  /**
   * The peak gain, divided between noise and tone. The `capture` knock has level 0.4 and noise
   * 0.65, so its noise peaks at 0.26 and its tone at 0.14.
   */
  readonly level: number;
  /** The share of noise in the sound, from 0 to 1. The rest is the tone. */
  readonly noise: number;
};
/**
 * One note of a cue. `delay` and `seconds` are in seconds, with the delay counted from the moment
 * the cue is played. Without `wave` the note is a sine.
 */
export type Tone = {
  readonly frequency: number;
  readonly delay: number;
  readonly seconds: number;
  readonly level: number;
  readonly wave?: OscillatorType;
};
type Cue = { readonly thump?: Thump; readonly tones?: readonly Tone[] };

/** Used instead of a gain of 0, which an exponential ramp can't reach. */
const INAUDIBLE = 0.0001;
/**
 * `playNoise` starts up to 1.5 seconds into the buffer and doesn't loop, so the rest must cover
 * the longest knock. `SIT` with its 0.24 seconds reaches 1.74 at most.
 */
const NOISE_SECONDS = 2;

/** Repeats a tone at different pitches, one after the other. */
const run = (
  frequencies: readonly number[],
  apart: number,
  tone: Omit<Tone, 'frequency' | 'delay'>,
): Tone[] => frequencies.map((frequency, at) => ({ ...tone, frequency, delay: at * apart }));

const CUES: Readonly<Record<string, Cue>> = {
  move: { thump: { frequency: 520, seconds: 0.08, level: 0.3, noise: 0.5 } },
  capture: {
    thump: { frequency: 330, seconds: 0.14, level: 0.4, noise: 0.65 },
    tones: [{ frequency: 150, delay: 0, seconds: 0.1, level: 0.18, wave: 'triangle' }],
  },
  start: {
    tones: [
      { frequency: 523, delay: 0, seconds: 0.18, level: 0.16 },
      { frequency: 659, delay: 0.12, seconds: 0.22, level: 0.16 },
    ],
  },
  win: { tones: run([523, 659, 784, 1047], 0.11, { seconds: 0.26, level: 0.16 }) },
  lose: { tones: run([392, 330, 262], 0.16, { seconds: 0.3, level: 0.14, wave: 'triangle' }) },
};
const OTHER_CUE: Cue = { tones: run([440, 440], 0.2, { seconds: 0.2, level: 0.14 }) };

export const getCue = (kind: string): Cue => CUES[kind] ?? OTHER_CUE;

/** Creates noise that gets slightly quieter, for loops and short sounds. */
export function makeNoise(context: BaseAudioContext): AudioBuffer {
  const noise = context.createBuffer(1, NOISE_SECONDS * context.sampleRate, context.sampleRate);
  const samples = noise.getChannelData(0);
  // Each sample is a random value from -1 to 1 times a factor that falls from 1 at the start to
  // nearly 0.88 at the end.
  for (let at = 0; at < samples.length; at++)
    samples[at] = (Math.random() * 2 - 1) * (1 - (0.12 * at) / samples.length);
  return noise;
}

/**
 * Leaving out `q` keeps the default resonance of the filter node.
 */
export function lowPass(context: BaseAudioContext, frequency: number, q?: number): BiquadFilterNode {
  const filter = context.createBiquadFilter();
  filter.type = 'lowpass';
  filter.frequency.value = frequency;
  if (q !== undefined) filter.Q.value = q;
  return filter;
}

/**
 * Builds new nodes for each sound, because an audio source node can be started only once.
 * Everything made here ends in `output`.
 */
export function createSoundEffects(context: AudioContext, output: AudioNode, noise: AudioBuffer) {
  function playNoise({ seconds, level, noise: share }: Thump): void {
    const now = context.currentTime;
    const source = context.createBufferSource();
    source.buffer = noise;
    const gain = context.createGain();
    // The gain starts almost silent and reaches its peak within 8 milliseconds, which avoids a
    // click. The exponential fall can then end at `INAUDIBLE` but not at 0.
    gain.gain.setValueAtTime(INAUDIBLE, now);
    gain.gain.linearRampToValueAtTime(level * share, now + 0.008);
    gain.gain.exponentialRampToValueAtTime(INAUDIBLE, now + seconds);
    // A cutoff between 950 and 1350 Hz and a random start in the buffer make repeated knocks
    // differ a little.
    source
      .connect(lowPass(context, 950 + Math.random() * 400))
      .connect(gain)
      .connect(output);
    source.start(now, Math.random() * 1.5, seconds);
    source.stop(now + seconds + 0.01);
  }
  function playFall({ frequency, seconds, level, noise: share }: Thump): void {
    const now = context.currentTime;
    const oscillator = context.createOscillator();
    oscillator.frequency.setValueAtTime(frequency, now);
    // `STAND` falls from 110 to 60.5 Hz and `SIT` from 72 to 39.6. The limit of 38 takes effect
    // only for starting pitches below about 69.
    oscillator.frequency.exponentialRampToValueAtTime(Math.max(38, 0.55 * frequency), now + seconds);
    const gain = context.createGain();
    gain.gain.setValueAtTime(level * (1 - share), now);
    gain.gain.exponentialRampToValueAtTime(INAUDIBLE, now + seconds);
    oscillator.connect(gain).connect(output);
    oscillator.start(now);
    oscillator.stop(now + seconds + 0.01);
  }
  return {
    thump(thump: Thump): void {
      if (thump.noise > 0) playNoise(thump);
      if (thump.frequency > 0) playFall(thump);
    },
    tone({ frequency, delay, seconds, level, wave = 'sine' }: Tone): void {
      // Notes are scheduled ahead on the audio clock, so their spacing within a cue doesn't depend
      // on timers. The four notes of `win` start at 0, 0.11, 0.22 and 0.33 seconds.
      const start = context.currentTime + delay;
      const oscillator = context.createOscillator();
      oscillator.type = wave;
      oscillator.frequency.value = frequency;
      const gain = context.createGain();
      gain.gain.setValueAtTime(INAUDIBLE, start);
      gain.gain.linearRampToValueAtTime(level, start + 0.01);
      gain.gain.exponentialRampToValueAtTime(INAUDIBLE, start + seconds);
      oscillator.connect(gain).connect(output);
      oscillator.start(start);
      // The oscillator stops 0.02 seconds after the fade has ended, so that the stop itself can't
      // be heard.
      oscillator.stop(start + seconds + 0.02);
    },
  };
}
