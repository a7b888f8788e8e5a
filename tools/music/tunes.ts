/** Creates the songs of the local server's music bot: `npx tsx tools/music/tunes.ts`. Needs `opusenc` (opus-tools). */
import { execFileSync } from 'node:child_process';
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createWavFile } from '../../rules/wavFile.ts';

/**
 * The samples are computed and handed to `createWavFile` at this one rate. Two different rates
 * would shift pitch and tempo together.
 */
const SAMPLE_RATE = 48_000;
/**
 * This folder must exist already, because `writeFileSync` creates no directories.
 */
const TARGET = join(import.meta.dirname, '../../localserver/voice/tunes');

/**
 * A bar has `2 * beatsPerBar` half beats. `picking` needs one character for each, and the lengths
 * in a bar of `melody` must add up to the same number: six with three beats. Bars start at their
 * own times, so a wrong sum leaves a gap or an overlap but shifts no later bar.
 */
type Tune = {
  readonly name: string;
  readonly beatsPerMinute: number;
  readonly beatsPerBar: number;
  /** One chord per bar, as semitones above the A string of a guitar. */
  readonly chords: readonly (readonly number[])[];
  /** The notes of the chord to pluck on each half beat. A dot is a rest. */
  readonly picking: string;
  /** For each bar, notes in semitones above the same A with their length in half beats. Null is a rest. */
  readonly melody: readonly (readonly (readonly [note: number | null, halfBeats: number])[])[];
};

const TUNES: readonly Tune[] = [
  {
    name: 'porch-light',
    beatsPerMinute: 84,
    beatsPerBar: 4,
    chords: [
      [3, 10, 15, 19],
      [0, 7, 12, 15],
      [8, 15, 20, 24],
      [10, 17, 22, 26],
    ],
    picking: '02131213',
    melody: [
      [
        [31, 3],
        [29, 1],
        [27, 4],
      ],
      [
        [24, 2],
        [27, 2],
        [31, 4],
      ],
      [
        [32, 3],
        [31, 1],
        [27, 2],
        [24, 2],
      ],
      [
        [26, 6],
        [null, 2],
      ],
      [
        [31, 2],
        [34, 2],
        [36, 3],
        [34, 1],
      ],
      [
        [31, 4],
        [27, 4],
      ],
      [
        [32, 2],
        [31, 2],
        [27, 2],
        [24, 2],
      ],
      [
        [22, 4],
        [null, 4],
      ],
    ],
  },
  {
    name: 'slow-tide',
    beatsPerMinute: 96,
    beatsPerBar: 3,
    chords: [
      [5, 12, 17, 21],
      [2, 9, 14, 17],
      [7, 14, 19, 22],
      [0, 7, 12, 16],
    ],
    picking: '012321',
    melody: [
      [
        [29, 4],
        [28, 2],
      ],
      [
        [26, 4],
        [24, 2],
      ],
      [
        [22, 2],
        [24, 2],
        [26, 2],
      ],
      [[28, 6]],
      [
        [33, 4],
        [31, 2],
      ],
      [
        [29, 4],
        [26, 2],
      ],
      [
        [31, 2],
        [29, 2],
        [26, 2],
      ],
      [
        [24, 4],
        [null, 2],
      ],
    ],
  },
  {
    name: 'paper-lanterns',
    beatsPerMinute: 112,
    beatsPerBar: 4,
    chords: [
      [0, 7, 12, 16],
      [9, 16, 21, 24],
      [5, 12, 17, 21],
      [7, 14, 19, 23],
    ],
    picking: '0.2132.3',
    melody: [
      [
        [28, 1],
        [31, 1],
        [33, 2],
        [31, 2],
        [28, 2],
      ],
      [
        [24, 2],
        [28, 2],
        [26, 1],
        [24, 1],
        [21, 2],
      ],
      [
        [24, 3],
        [26, 1],
        [28, 2],
        [33, 2],
      ],
      [
        [31, 6],
        [null, 2],
      ],
      [
        [36, 2],
        [33, 2],
        [31, 2],
        [28, 2],
      ],
      [
        [33, 2],
        [31, 1],
        [28, 1],
        [24, 4],
      ],
      [
        [29, 2],
        [28, 2],
        [26, 2],
        [24, 2],
      ],
      [
        [26, 4],
        [null, 4],
      ],
    ],
  },
];

/**
 * Zero is 110 Hz and twelve semitones double it, so 3 gives about 130.8 Hz and 12 gives 220 Hz.
 */
const pitch = (halfTones: number) => 110 * 2 ** (halfTones / 12);

/** Adds a plucked string. Its higher harmonics fade first. */
function pluck(into: Float32Array, from: number, frequency: number, level: number, fade: number) {
  // After five times `fade` seconds the fundamental is below 1% of its first level, so the rest is
  // skipped. A note near the end of `into` is cut off there.
  const length = Math.min(into.length - from, Math.round(fade * 5 * SAMPLE_RATE));
  for (let at = 0; at < length; at += 1) {
    const time = at / SAMPLE_RATE;
    let value = 0;
    for (let tone = 1; tone <= 6; tone += 1) {
      value +=
        (Math.sin(2 * Math.PI * frequency * tone * time) / tone ** 1.4) * Math.exp((-time * tone) / fade);
    }
    // Adds to the existing sound, so notes can overlap. The level rises over the first 4 ms, or
    // 192 samples, to soften the attack. `from` must be whole, because typed arrays ignore writes
    // to fractional indexes.
    into[from + at] = (into[from + at] ?? 0) + value * level * Math.min(1, time / 0.004);
  }
}

function perform({ beatsPerMinute, beatsPerBar, chords, picking, melody }: Tune): Float32Array {
  // At 96 beats per minute this is 15,000 samples. Other tempos give fractions, which are rounded
  // only when a note is placed, so that errors don't add up.
  const halfBeat = (30 / beatsPerMinute) * SAMPLE_RATE;
  const bar = halfBeat * 2 * beatsPerBar;
  // Plays the chords alone, then the melody twice over them.
  const bars = chords.length + melody.length * 2;
  // The two extra seconds let the last notes ring. For `slow-tide`, 20 bars of 90,000 samples plus
  // 96,000 make 39.5 seconds.
  const sound = new Float32Array(Math.round(bars * bar + 2 * SAMPLE_RATE));
  for (let index = 0; index < bars; index += 1) {
    const start = index * bar;
    const chord = chords[index % chords.length] ?? [];
    pluck(sound, Math.round(start), pitch((chord[0] ?? 0) - 12), 0.5, 0.9);
    for (const [step, string] of [...picking].entries()) {
      // A dot becomes NaN, which finds no note and so leaves a rest.
      const note = chord[Number(string)];
      if (note !== undefined) pluck(sound, Math.round(start + step * halfBeat), pitch(note), 0.22, 0.5);
    }
    let at = start;
    // With four chords and eight melody bars, the melody starts at index 4 and again at index 12,
    // both times over the first chord.
    for (const [note, halfBeats] of index < chords.length
      ? []
      : (melody[(index - chords.length) % melody.length] ?? [])) {
      // Longer notes also fade more slowly: 0.43 for one half beat, 0.83 for six.
      if (note !== null) pluck(sound, Math.round(at), pitch(note), 0.3, 0.35 + halfBeats * 0.08);
      at += halfBeats * halfBeat;
    }
  }
  // Overlapping notes can add up to more than 1, so the whole tune is scaled until its loudest
  // sample is 0.7.
  const peak = sound.reduce((most, value) => Math.max(most, Math.abs(value)), 0);
  return sound.map(value => (value / peak) * 0.7);
}

for (const tune of TUNES) {
  const input = createWavFile(perform(tune), SAMPLE_RATE);
  const encode = ['--quiet', '--bitrate', '28', '--framesize', '20', '-', '-'];
  // The encoder runs before the file is opened, so a failing `opusenc` stops the script and leaves
  // the previous file as it was.
  writeFileSync(
    join(TARGET, `${tune.name}.opus`),
    execFileSync('opusenc', encode, { input, maxBuffer: 2 ** 26 }),
  );
}
