/*
 * Synthesises the den's sounds from Web Audio nodes, without audio files. Each sound schedules all
 * its nodes at once on the clock of a new context, which is closed after a fixed time. That time
 * therefore has to outlast the last node, or the end is cut off.
 */
import { ignoreFailure, wait } from '#core/async.ts';

/** Plays a short sound in its own audio context. Does nothing on devices without sound. */
function playOnce(ms: number, play: (context: AudioContext) => void): void {
  // Being async turns an exception from the constructor into a rejection, which `ignoreFailure`
  // receives.
  async function start(): Promise<void> {
    const context = new AudioContext();
    try {
      play(context);
      await wait(ms);
    } finally {
      await context.close();
    }
  }
  ignoreFailure(start(), 'the den is as good without this sound');
}

/** The pop of a confetti cannon. */
export function playPop(): void {
  playOnce(800, context => {
    const { currentTime: now, destination, sampleRate } = context;
    const noise = context.createBuffer(1, 0.25 * sampleRate, sampleRate);
    const samples = noise.getChannelData(0);
    // The noise fades by a factor of e every 0.035 seconds. At the end of the buffer it is below a
    // thousandth, so it stops without a click.
    for (let at = 0; at < samples.length; at++)
      samples[at] = (2 * Math.random() - 1) * Math.exp(-at / (0.035 * sampleRate));
    const burst = new AudioBufferSourceNode(context, { buffer: noise });
    burst
      .connect(new BiquadFilterNode(context, { type: 'bandpass', frequency: 1400 }))
      .connect(new GainNode(context, { gain: 0.22 }))
      .connect(destination);
    burst.start();

    const thump = new OscillatorNode(context, { frequency: 140 });
    thump.frequency.setValueAtTime(140, now);
    thump.frequency.exponentialRampToValueAtTime(45, now + 0.14);
    const fade = new GainNode(context, { gain: 0.25 });
    fade.gain.setValueAtTime(0.25, now);
    // An exponential ramp can't reach zero, so it ends at 0.001 shortly before the oscillator
    // stops.
    fade.gain.exponentialRampToValueAtTime(0.001, now + 0.18);
    thump.connect(fade).connect(destination);
    thump.start();
    thump.stop(now + 0.2);
  });
}

/** The relative pitch and the volume of each part of a bell's sound. */
const PARTIALS = [
  [1, 0.07],
  [2.01, 0.03],
  [3.2, 0.012],
] as const;

export function playChime(strikes: number): void {
  // Three strikes start at 0, 1.1 and 2.2 seconds and the last tone stops at 4.7, well within the
  // 6.3 seconds the context lives.
  playOnce(1100 * strikes + 3000, context => {
    for (let strike = 0; strike < strikes; strike++) {
      const start = context.currentTime + 1.1 * strike;
      for (const [pitch, peak] of PARTIALS) {
        const tone = new OscillatorNode(context, { frequency: 392 * pitch });
        const fade = new GainNode(context, { gain: 0 });
        // Anchors the ramp at the strike. Without it, the tones of later strikes would have no
        // silent starting point there.
        fade.gain.setValueAtTime(0, start);
        fade.gain.linearRampToValueAtTime(peak, start + 0.015);
        fade.gain.exponentialRampToValueAtTime(0.0001, start + 2.4);
        tone.connect(fade).connect(context.destination);
        tone.start(start);
        tone.stop(start + 2.5);
      }
    }
  });
}
