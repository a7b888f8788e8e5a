/*
 * Checks the text colour chosen for an accent, and which preset a set of effects counts as.
 */
import { expect, test } from 'vitest';
import { performancePresetOf } from './presets.ts';
import { textColorOnAccent } from './themes.ts';

// The '#' is optional. '#fa5' gets white although it is lighter than '#ff8552': short codes and
// names aren't measured.
test.each([
  ['#ff8552', '#1d0f14'],
  ['FF8552', '#1d0f14'],
  ['#6d5cff', '#fff'],
  ['#ffffff', '#1d0f14'],
  ['#000000', '#fff'],
  ['red', '#fff'],
  ['#fa5', '#fff'],
])('text on the accent %s is %s', (accent, text) => {
  expect(textColorOnAccent(accent)).toBe(text);
});

test('effects that match no preset are a mix of their own', () => {
  expect(performancePresetOf({ fxBackdrop: 'off', fxGlass: false, fxGlow: false })).toBe('lite');
  expect(performancePresetOf({ fxBackdrop: 'still', fxGlass: false, fxGlow: true })).toBe('custom');
});
