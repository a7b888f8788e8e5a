import { seededLcg } from '../../client/rooms/themes/kit/seededLcg.ts';

export const SAMPLE_RATE = 44_100;
const FIRE_SECONDS = 10;

/** Creates a low-pass filter. Each sound needs its own. */
function lowPass(frequency: number): (value: number) => number {
  const share = 1 - Math.exp((-2 * Math.PI * frequency) / SAMPLE_RATE);
  let kept = 0;
  return value => {
    kept += share * (value - kept);
    return kept;
  };
}

function setPeakLevel(samples: Float32Array, level: number): Float32Array {
  const peak = samples.reduce((most, value) => Math.max(most, Math.abs(value)), 0);
  return samples.map(value => (value / peak) * level);
}

type Step = {
  readonly seconds: number;
  /** Pitch of the thud. It drops slightly. */
  readonly note: number;
  readonly noteFade: number;
  /** Cut-off frequency of the scraping noise. */
  readonly brightness: number;
  readonly rubFade: number;
  readonly rub: number;
};

/** A footstep: first the heel, then the ball of the foot. */
function footstep(seed: number, { seconds, note, noteFade, brightness, rubFade, rub }: Step): Float32Array {
  const random = seededLcg(seed);
  const vary = (around: number) => around * (0.9 + 0.2 * random());
  const samples = new Float32Array(Math.round(vary(seconds) * SAMPLE_RATE));
  const toes = vary(0.065);
  for (const [start, level] of [
    [0, 1],
    [toes, 0.45 + 0.2 * random()],
  ] as const) {
    const pitch = vary(note);
    const filter = lowPass(vary(brightness));
    let phase = 0;
    for (let at = Math.round(start * SAMPLE_RATE); at < samples.length; at++) {
      const time = at / SAMPLE_RATE - start;
      phase += (2 * Math.PI * pitch * (0.7 + 0.3 * Math.exp(-time * 40))) / SAMPLE_RATE;
      const body = Math.sin(phase) * Math.exp(-time / noteFade);
      const noise = filter(random() * 2 - 1) * Math.exp(-time / rubFade);
      samples[at] = (samples[at] ?? 0) + level * (body + rub * noise);
    }
  }
  // Fades out the end, so that it doesn't click.
  const fade = 0.03 * SAMPLE_RATE;
  return setPeakLevel(
    samples.map((value, at) => value * Math.min(1, (samples.length - at) / fade)),
    0.5,
  );
}

/** On a rug: dull and short. */
const SOFT: Step = { seconds: 0.24, note: 78, noteFade: 0.035, brightness: 700, rubFade: 0.045, rub: 2.2 };
/** On wood or stone: a knock with a click. */
const HARD: Step = { seconds: 0.28, note: 165, noteFade: 0.028, brightness: 3600, rubFade: 0.012, rub: 1.5 };

/** A fire that loops without a gap: sounds that pass the end continue at the start. */
function fireLoop(): Float32Array {
  const random = seededLcg(9137);
  const samples = new Float32Array(FIRE_SECONDS * SAMPLE_RATE);
  const add = (at: number, value: number) => {
    const index = at % samples.length;
    samples[index] = (samples[index] ?? 0) + value;
  };
  // The flames swell and fade in whole waves around the loop. The filter starts earlier, so that it has
  // settled at the first sample.
  const [deep, high] = [lowPass(160), lowPass(900)];
  const noise = Array.from({ length: samples.length }, () => random() * 2 - 1);
  for (let at = -SAMPLE_RATE; at < samples.length; at++) {
    const value = noise.at(at) ?? 0;
    const [low, middle] = [deep(value), high(value)];
    const turn = (2 * Math.PI * at) / samples.length;
    const breath = 0.7 + 0.18 * Math.sin(3 * turn) + 0.12 * Math.sin(7 * turn + 1);
    if (at >= 0) add(at, breath * (1.5 * low + 0.22 * middle));
  }
  /** Cracking wood: mostly small ticks, rarely a snap. */
  function crack(start: number, level: number): void {
    const filter = lowPass(1500 + 6000 * random());
    const fade = 0.0012 + 0.006 * random() * level;
    for (let at = 0; at < 8 * fade * SAMPLE_RATE; at++)
      add(start + at, level * filter(random() * 2 - 1) * Math.exp(-at / SAMPLE_RATE / fade));
  }
  for (let burst = 0; burst < 46; burst++) {
    const start = Math.floor(random() * samples.length);
    const level = 0.15 + 0.85 * random() ** 4;
    const ticks = 1 + Math.floor(random() * 7);
    for (let tick = 0; tick < ticks; tick++)
      crack(start + Math.floor(random() * 0.16 * SAMPLE_RATE), level * (0.3 + 0.7 * random()));
  }
  return setPeakLevel(samples, 0.6);
}

const takes = (kind: string, step: Step, seed: number) =>
  [1, 2, 3, 4].map(take => [`${kind}-${take}`, () => footstep(seed + take, step)] as const);

export const SOUNDS: readonly (readonly [name: string, make: () => Float32Array])[] = [
  ...takes('soft', SOFT, 100),
  ...takes('hard', HARD, 200),
  ['fire-loop', fireLoop],
];
