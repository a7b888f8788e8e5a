/*
 * Builds small recordings byte by byte and checks that `markSeekPoints` changes the flags of audio
 * blocks and nothing else.
 */
import { expect, test } from 'vitest';
import { markSeekPoints } from './webm.ts';

/**
 * A size of eight bytes with all its bits set, so `readElement` gives the element no end.
 */
const OPEN = [0x01, 255, 255, 255, 255, 255, 255, 255];
const bytesOf = async (file: Blob) => [...new Uint8Array(await file.arrayBuffer())];

/** A recording as Firefox writes it, without sizes. `flags` is the flags byte of each audio block. */
function recording(flags: number, ...end: readonly number[]): Blob {
  // 0x86 is a size of 6: two elements of three bytes each, the track's number and its type. Type 2
  // is sound, so track 2 is the audio track.
  const track = (number: number, type: number) => [0xae, 0x86, 0xd7, 0x81, number, 0x83, 0x81, type];
  const tracks = [0x16, 0x54, 0xae, 0x6b, 0x90, ...track(1, 1), ...track(2, 2)];
  // The content may look like the start of another block.
  const block = (number: number, its: number) => [0xa3, 0x87, 0x80 + number, 0, 20, its, 0xa3, 0x84, 0x82];
  const second = [0x1f, 0x43, 0xb6, 0x75, ...OPEN, 0xe7, 0x81, 6, ...block(1, 0), ...block(2, flags)];
  const segment = [0x18, 0x53, 0x80, 0x67, ...OPEN, ...tracks, ...second, ...second, ...end];
  return new Blob([Uint8Array.from([0x1a, 0x45, 0xdf, 0xa3, 0x80, ...segment])], { type: 'video/webm' });
}

// The cut-off block has no flags byte, and a write past the end of a `Uint8Array` does nothing.
// The zeros must neither stop the loop from advancing nor be changed.
test.each([
  ['', []],
  [', even if its end is missing', [0xa3, 0x87, 0x82]],
  [', even if what follows is damaged', [0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0]],
])('marks all audio blocks of a recording as keyframes, and no video blocks%s', async (_, end) => {
  const marked = await markSeekPoints(recording(0, ...end));
  expect(marked.type).toBe('video/webm');
  expect(await bytesOf(marked)).toEqual(await bytesOf(recording(0x80, ...end)));
});

test('does not change other kinds of recordings', async () => {
  for (const file of [new Blob(['OggS and so on']), new Blob()])
    expect(await markSeekPoints(file)).toBe(file);
});
