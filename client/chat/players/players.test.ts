/*
 * Checks which sources are derived from a video's URL, and that a recording's bars depend only on
 * its URL.
 */
import { expect, test } from 'vitest';
import { getVideoSources } from './videoSources.ts';
import { waveformBars } from './waveform.ts';

const base = `https://quorvel.example/api/uploads/${'0123456789abcdef'.repeat(2)}`;

// Upper-case extensions count too, but a query after the extension means no poster and no copy.
test.each([
  [`${base}.mp4`, `${base}.poster.jpg`, [`${base}.mp4`]],
  [`${base}.MOV`, `${base}.poster.jpg`, [`${base}.web.mp4`, `${base}.MOV`]],
  [`${base}.mov?once`, undefined, [`${base}.mov?once`]],
  ['https://elsewhere.example/clip.mkv', undefined, ['https://elsewhere.example/clip.mkv']],
])('finds the poster and the converted copy of %s', (src, poster, played) => {
  const found = getVideoSources(src);
  expect(found.poster).toBe(poster);
  expect(found.sources.map(source => source.src)).toEqual(played);
});

test('a recording always has the same waveform', () => {
  // The hash of "abc" is 96354. Its remainder by 17 is 15, so the first bar is 6 + 15 = 21.
  expect(waveformBars('abc')).toEqual([21, 12, 19, 18, 21, 9, 6, 8, 13, 19, 17, 11, 11, 6, 7, 11, 17]);
});
