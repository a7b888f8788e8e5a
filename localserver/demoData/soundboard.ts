/*
 * Computes the demo sounds from short lists of notes instead of shipping audio files. `play` mixes
 * the notes of one sound into a single track of samples and wraps it as a WAV file, which
 * `fillSoundboard` stores and lists on The Back Porch. The server, Sam and Maya must exist first.
 */
import { randomUUID } from 'node:crypto';
import { createWavFile } from '#rules/wavFile.ts';
import type { Database } from '../database.ts';
import { getAccountByName } from '../people/directory.ts';
import { storeFile } from '../web/uploads.ts';
import { getServerByName } from './servers.ts';

/**
 * Enough for pitches up to 8,000 Hz. The highest note here is 1,320 Hz, with an overtone at 2,640
 * Hz.
 */
const SAMPLE_RATE = 16_000;

/** Start and end of the pitch in Hz, then start time and length in seconds. */
type Note = readonly [from: number, to: number, at: number, length: number];

const sounds: readonly { readonly emoji: string; readonly name: string; readonly notes: readonly Note[] }[] =
  [
    {
      emoji: '📣',
      name: 'Dinner!',
      notes: [
        [392, 392, 0, 0.2],
        [523, 523, 0.2, 0.6],
      ],
    },
    { emoji: '🔔', name: 'Fog bell', notes: [[622, 618, 0, 1.6]] },
    { emoji: '🦆', name: 'One duck', notes: [[340, 250, 0, 0.18]] },
    {
      emoji: '🥁',
      name: 'Drum roll',
      notes: Array.from({ length: 14 }, (_, at) => [130, 70, at * 0.07, 0.09]),
    },
    { emoji: '🍞', name: 'Oven ping', notes: [[1_320, 1_320, 0, 0.9]] },
    {
      emoji: '🎺',
      name: 'Trumpet',
      notes: [
        [392, 392, 0, 0.16],
        [392, 392, 0.2, 0.1],
        [587, 587, 0.32, 0.7],
      ],
    },
    {
      emoji: '🚪',
      name: 'Old door',
      notes: [
        [180, 420, 0, 0.7],
        [420, 240, 0.7, 0.4],
      ],
    },
    { emoji: '⏰', name: 'Alarm', notes: [0, 0.25, 0.5, 0.75].map(at => [880, 880, at, 0.14]) },
    {
      emoji: '🎉',
      name: 'Hooray',
      notes: [
        [523, 523, 0, 0.12],
        [659, 659, 0.12, 0.12],
        [784, 1_046, 0.24, 0.6],
      ],
    },
  ];

function play(notes: readonly Note[]): Uint8Array {
  // The latest end of any note, not the sum of the lengths, because notes may overlap or leave
  // gaps. Fog bell ends at 1.6 seconds, which makes 25,600 samples. A sound without notes would
  // give minus infinity and throw on the next line.
  const end = Math.max(...notes.map(([, , at, length]) => at + length));
  const samples = new Float32Array(Math.ceil(end * SAMPLE_RATE));
  for (const [from, to, at, length] of notes) {
    const count = Math.floor(length * SAMPLE_RATE);
    let phase = 0;
    for (let index = 0; index < count; index += 1) {
      const done = index / count;
      // Adding up the phase step by step lets the pitch glide smoothly, as from 340 to 250 Hz in
      // One duck, without jumps in the wave.
      phase += (2 * Math.PI * (from + (to - from) * done)) / SAMPLE_RATE;
      const place = Math.floor(at * SAMPLE_RATE) + index;
      // Adds to what is there, because notes may overlap: those of Drum roll start every 0.07
      // seconds but last 0.09. Each note fades evenly to silence, which avoids a click at its end.
      // A single note stays below 0.4 × 4/3, about 0.53, and so leaves room for another.
      samples[place] = (samples[place] ?? 0) + 0.4 * (1 - done) * (Math.sin(phase) + Math.sin(2 * phase) / 3);
    }
  }
  return createWavFile(samples, SAMPLE_RATE);
}

/** Adds a few sounds to the household's own server. Sam has added the first three, and Maya the others. */
export function fillSoundboard(database: Database) {
  const shelf = getServerByName(database, 'The Back Porch').sounds;
  sounds.forEach(({ emoji, name, notes }, index) => {
    const id = randomUUID();
    const url = storeFile(database, `${name}.wav`, { bytes: play(notes), type: 'audio/wav' });
    const createdById = getAccountByName(database, index < 3 ? 'sam' : 'maya').id;
    shelf.set(id, { id, name, emoji, url, createdById });
  });
}
