/*
 * Tests how `getJumboSize` sizes messages by their emoji count.
 */
import { expect, it } from 'vitest';
import { getJumboSize } from './emoji.ts';

// Nine is the first count too many for 'md', and 31 the first above the maximum.
it.each([
  ['🎉🎉🎉', 'lg'],
  ['🎉🎉 🎉🎉', 'md'],
  ['🎉'.repeat(9), 'sm'],
  ['🎉'.repeat(31), null],
  [' :) ', 'lg'],
  ['👩‍👩‍👧🏽‍👦 👍🏽 🇩🇰', 'lg'],
  ['hello 🎉', null],
  ['', null],
])('returns the emoji size for “%s”: %s', (content, size) => {
  expect(getJumboSize(content)).toBe(size);
});
