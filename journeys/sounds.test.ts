/*
 * Bundles the two sound modules, loads them into a Chromium page as globals and analyses the WAV
 * data they return. `listen` renders a score in the page, `getSamples` decodes the result here,
 * and `getFrequency` and `getPitch` turn it back into note names to compare with the expected
 * melody. The browser and page are shared by all tests and only read from after `beforeAll`.
 */
import type { Browser, Page } from 'playwright-core';
import { build, type Rolldown } from 'vite';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { RING, SCORE, type ToneNote } from '#core/sounds/score.ts';
import { createWavFile } from '#rules/wavFile.ts';
import { launchChromium } from '../tools/chromium.ts';

/** Measures the sounds of the interface as a real audio engine plays them. */

const SCORES: Readonly<Record<string, readonly ToneNote[]>> = { ...SCORE, ring: RING };
/**
 * Has to equal the rate at which the modules render, because positions, pitches and lengths are
 * all calculated from it.
 */
const SAMPLE_RATE = 44_100;
const WAV_HEADER_BYTES = 44;

/**
 * These names exist only inside the page, where the bundles define them, so they can be used only
 * in functions passed to `page.evaluate`.
 */
declare const tones: typeof import('#core/sounds/renderTone.ts');
declare const files: typeof import('#core/sounds/soundFile.ts');

let browser: Browser;
let page: Page;

beforeAll(async () => {
  browser = await launchChromium();
  page = await browser.newPage();
  for (const [name, file] of [
    ['tones', 'renderTone'],
    ['files', 'soundFile'],
  ]) {
    const entry = `client/core/sounds/${file}.ts`;
    const [built] = (await build({
      configFile: false,
      logLevel: 'error',
      build: { write: false, lib: { entry, formats: ['iife'], name } },
    })) as Rolldown.RolldownOutput[];
    await page.addScriptTag({ content: built?.output[0].code });
  }
});
// If the launch failed, `browser` is still unset here.
afterAll(() => browser?.close());

const listen = async (notes: readonly ToneNote[]) =>
  getSamples(await page.evaluate(score => tones.renderTone(score), notes));

/** Returns the samples of a clip, from -1 to 1. */
function getSamples(url: string | null): readonly number[] {
  // Null ends up as an empty file. The count is then (0 - 44) / 2 = -22, which `Array.from` treats
  // as zero samples.
  const file = Buffer.from(url?.replace('data:audio/wav;base64,', '') ?? '', 'base64');
  const count = (file.length - WAV_HEADER_BYTES) / 2;
  return Array.from({ length: count }, (_, i) => file.readInt16LE(WAV_HEADER_BYTES + i * 2) / 32_768);
}

const getLoudest = (samples: readonly number[]) => Math.max(...samples.map(Math.abs));

/**
 * Returns the frequency of a note, from the times at which its wave rises through zero. Ignores the quiet start and end.
 */
function getFrequency(samples: readonly number[], { t, d }: ToneNote): number {
  const crossings: number[] = [];
  // For a note at 0 the search starts at sample 353, which is 8 ms in, and stops after 60% of its
  // length.
  for (let i = Math.ceil((t + 0.008) * SAMPLE_RATE); i < (t + d * 0.6) * SAMPLE_RATE; i += 1) {
    const before = samples[i] ?? 0;
    const after = samples[i + 1] ?? 0;
    // Interpolates between the two samples: from -0.1 to 0.3 the wave crosses zero a quarter of
    // the way, at i + 0.25. Whole samples would be too coarse for judging the tuning of high
    // notes.
    if (before < 0 && after >= 0) crossings.push(i + before / (before - after));
  }
  const [first = 0] = crossings;
  // There is one period fewer than there are crossings: 45 crossings over 4,410 samples give 44 *
  // 44,100 / 4,410 = 440 Hz. With fewer than two crossings the result is not a usable frequency,
  // and `getPitch` returns a question mark.
  return ((crossings.length - 1) * SAMPLE_RATE) / ((crossings.at(-1) ?? 0) - first);
}

const NAMES = ['C', 'C#', 'D', 'D#', 'E', 'F', 'F#', 'G', 'G#', 'A', 'A#', 'B'];

/** Returns the musical name of a frequency, or a question mark if it is out of tune. */
function getPitch(frequency: number): string {
  // Counts semitones as MIDI does, where 69 is the A at 440 Hz. 880 Hz gives 81, and 81 % 12 = 9
  // is A in octave 6 - 1 = 5.
  const semitones = 69 + 12 * Math.log2(frequency / 440);
  const key = Math.round(semitones);
  const isInTune = Math.abs(semitones - key) < 0.05;
  return isInTune ? `${NAMES[key % 12]}${Math.floor(key / 12) - 1}` : '?';
}

test.each([
  ['connect', 'C5 E5 G5', 520],
  ['click', 'A6', 105],
  ['peerJoin', 'D5 A5', 380],
  ['peerLeave', 'D5 G4', 400],
  ['videoStart', 'A4 D5 F#5', 420],
  ['videoStop', 'F#5 B4', 370],
  ['screenShareStart', 'C5 F5 C6', 480],
  ['screenShareStop', 'C6 F5 C5', 500],
  ['message', 'A5 D6', 310],
  ['notify', 'E5 B5', 350],
  ['mention', 'G5 C6 E6', 500],
  ['buzz', 'G3 D#3', 410],
  ['mute', 'E5 A4', 270],
  ['unmute', 'A4 E5', 270],
  ['deafen', 'C5 F4', 290],
  ['undeafen', 'F4 C5', 290],
  ['disconnect', 'E5 C5 G4', 540],
  ['ring', 'D5 A4', 900],
])('%s plays the notes %s', async (name, melody, milliseconds) => {
  const notes = SCORES[name] ?? [];
  const samples = await listen(notes);
  expect(notes.map(note => getPitch(getFrequency(samples, note))).join(' ')).toBe(melody);
  // One decimal means within 0.05 ms, about two samples.
  expect((samples.length / SAMPLE_RATE) * 1_000).toBeCloseTo(milliseconds, 1);

  expect(getLoudest(samples)).toBeGreaterThan(0.1);
  expect(getLoudest(samples)).toBeLessThan(0.9);
});

test('every sound fades in and out, without clicks', async () => {
  for (const [name, notes] of Object.entries(SCORES)) {
    const samples = await listen(notes);
    // The first 3 ms are 132 samples, the last 40 ms are 1,764.
    expect(getLoudest(samples.slice(0, 0.003 * SAMPLE_RATE)), name).toBeLessThan(0.005);
    expect(getLoudest(samples.slice(-0.04 * SAMPLE_RATE)), name).toBeLessThan(0.001);

    // The first sample is compared with silence, so a sound that starts abruptly also counts as a
    // jump.
    const jumps = samples.map((sample, i) => sample - (samples[i - 1] ?? 0));
    // The buzz is meant to rattle.
    expect(getLoudest(jumps), name).toBeLessThan(name === 'buzz' ? 1 : 0.07);
  }
});

test('a custom sound file plays at the chosen volume and is cut to the maximum length', async () => {
  const loud = Buffer.from(createWavFile(new Float32Array(8_000 * 7).fill(0.5), 8_000)).toString('base64');
  const url = `data:audio/wav;base64,${loud}`;
  const samples = getSamples(await page.evaluate(file => files.soundFile(file)(0.2), url));
  expect(samples.length / SAMPLE_RATE).toBe(5.5);
  // One second in, 0.5 at volume 0.2 should give 0.1.
  expect(samples[SAMPLE_RATE]).toBeCloseTo(0.1, 2);
});
