/*
 * Checks that a duration is written into MP4 bytes built by hand, and that other input comes back
 * untouched. The helpers nest plain byte arrays into boxes, so the expected file is simply the
 * same call with other lengths.
 */
import { expect, test } from 'vitest';
import { withMp4Duration } from './mp4Duration.ts';

/**
 * Most significant byte first, as MP4 stores numbers: 1_000 becomes 0, 0, 3, 232.
 */
const number = (value: number) => [24, 16, 8, 0].map(shift => (value >>> shift) & 255);
/**
 * The size counts its own four bytes and the four of the type, so four bytes of content give 12.
 */
const box = (type: string, ...content: number[][]) => {
  const bytes = content.flat();
  return [...number(8 + bytes.length), ...[...type].map(letter => letter.charCodeAt(0)), ...bytes];
};
const empty = (length: number) => Array<number>(length).fill(0);

/**
 * Builds a recording as browsers write it: the head contains the length of the first fragment, and the fragments follow.
 */
const recording = (movie: number, track: number, sound: number, ...more: number[][]) =>
  new Blob([
    Uint8Array.from([
      ...box('ftyp', empty(4)),
      ...box(
        'moov',
        box('mvhd', empty(12), number(1_000), number(movie), empty(80)),
        box(
          'trak',
          box('tkhd', empty(20), number(track), empty(60)),
          box('mdia', box('mdhd', [1, ...empty(19)], number(48_000), number(0), number(sound), empty(4))),
        ),
        ...more,
      ),
      ...box('moof', empty(20)),
    ]),
  ]);
const bytesOf = async (file: Blob) => [...new Uint8Array(await file.arrayBuffer())];

// 4_500 ms are 4_500 units at scale 1_000, but 216_000 at 48_000.
test('writes the full length into a fragmented recording, in the time scale of each box', async () => {
  const pieces = box('mvex', box('trex', empty(24)));
  const changed = await withMp4Duration(recording(1_000, 1_000, 48_000, pieces), 4_500);
  expect(await bytesOf(changed)).toEqual(await bytesOf(recording(4_500, 4_500, 216_000, pieces)));
});

test.each([
  ['was written in one piece', recording(4_000, 4_000, 192_000)],
  ['is something else', new Blob(['OggS and so on'])],
  ['is empty', new Blob()],
])('a recording that %s stays unchanged', async (_, file) => {
  // `toBe` demands the same Blob, not an equal copy.
  expect(await withMp4Duration(file, 4_500)).toBe(file);
});
