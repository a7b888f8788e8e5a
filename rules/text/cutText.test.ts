/*
 * A cut inside an emoji backs up: 🎉 fills units 2 and 3, so 2 remain.
 */
import { expect, test } from 'vitest';
import { cutText } from './cutText.ts';

test.each([
  ['abc', 3, 'abc'],
  ['abcd', 3, 'abc'],
  ['ab🎉', 3, 'ab'],
  ['ab👩‍🚀', 6, 'ab'],
  ['', 3, ''],
])('shortens "%s" to %i characters: "%s"', (text, longest, cut) => {
  expect(cutText(text, longest)).toBe(cut);
});
