/*
 * Checks the three outcomes of `withDuration`: a duration is added, a zero one is overwritten in
 * place, or the very same blob comes back. The recordings are put together from the byte lists
 * below.
 */
import { expect, test } from 'vitest';
import { withDuration } from './webmDuration.ts';

/**
 * The parts of a recording as browsers write it: a header, then a segment without an end, which contains
 * details of the recording.
 */
const HEADER = [0x1a, 0x45, 0xdf, 0xa3, 0x83, 1, 2, 3];
/**
 * The size has all its bits set, so the segment has no stated end and may grow.
 */
const OPEN_SEGMENT = [0x18, 0x53, 0x80, 0x67, 0x01, 255, 255, 255, 255, 255, 255, 255];
const TIMECODE_SCALE = [0x2a, 0xd7, 0xb1, 0x83, 0x0f, 0x42, 0x40];
const SOUND = [0x1f, 0x43, 0xb6, 0x75, 0xff, 9, 9, 9];
/**
 * Writes the size as one byte with the marker bit 0x80, so the content must stay below 127 bytes.
 */
const info = (...content: number[]) => [0x15, 0x49, 0xa9, 0x66, 0x80 + content.length, ...content];
const blob = (...parts: number[][]) => new Blob([Uint8Array.from(parts.flat())], { type: 'audio/webm' });
const bytesOf = async (file: Blob) => [...new Uint8Array(await file.arrayBuffer())];

test('writes the duration into a recording', async () => {
  const written = await withDuration(blob(HEADER, OPEN_SEGMENT, info(...TIMECODE_SCALE), SOUND), 1500);
  // The id 0x4489, the size 8 as 0x88, then 1500 as a big-endian 64-bit float.
  const duration = [0x44, 0x89, 0x88, 0x40, 0x97, 0x70, 0, 0, 0, 0, 0];
  // The size now takes eight bytes instead of one and counts both parts: 7 + 11 = 18.
  const size = [0x01, 0, 0, 0, 0, 0, 0, TIMECODE_SCALE.length + duration.length];
  expect(written.type).toBe('audio/webm');
  expect(await bytesOf(written)).toEqual(
    [HEADER, OPEN_SEGMENT, [0x15, 0x49, 0xa9, 0x66], size, TIMECODE_SCALE, duration, SOUND].flat(),
  );
});

test('replaces a duration of 0, even after some padding', async () => {
  // Already includes the duration's 11 bytes. Overwriting keeps the length, so this size must stay
  // as it is.
  const size = [0x01, 0, 0, 0, 0, 0, 0, 18];
  const empty = [0xec, 0x83, 0, 0, 0];
  const before = [HEADER, OPEN_SEGMENT, empty, [0x15, 0x49, 0xa9, 0x66], size, TIMECODE_SCALE].flat();
  const written = await withDuration(blob(before, [0x44, 0x89, 0x88, 0, 0, 0, 0, 0, 0, 0, 0], SOUND), 1500);
  expect(await bytesOf(written)).toEqual([
    ...before,
    0x44,
    0x89,
    0x88,
    0x40,
    0x97,
    0x70,
    0,
    0,
    0,
    0,
    0,
    ...SOUND,
  ]);
});

// In the second row, 0x94 states a segment of 20 bytes: 12 for the details and 8 for the sound.
// Inserting a duration would make that size wrong.
test.each([
  ['already has a duration', blob(HEADER, OPEN_SEGMENT, info(0x44, 0x89, 0x84, 1, 2, 3, 4), SOUND)],
  ['has a segment with an end', blob(HEADER, [0x18, 0x53, 0x80, 0x67, 0x94], info(...TIMECODE_SCALE), SOUND)],
  ['is not a WebM file', blob([79, 103, 103, 83, 0, 2, 0, 0, 0, 0])],
  ['is empty', blob()],
])('a recording that %s stays unchanged', async (_, recording) => {
  expect(await withDuration(recording, 1500)).toBe(recording);
});
