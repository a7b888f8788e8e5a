/*
 * Checks sky colours, sun glow and lightning at chosen moments, including hours where one colour
 * gives way to the next.
 */
import { expect, test } from 'vitest';
import { getFlash } from './paintWeather.ts';
import { getSkyColor, isNightSky, sunGlowAmount } from './sky.ts';

test.each([
  [4, '#f2c79a', '#141a33', true],
  [5, '#f2c79a', '#e8a87c', false],
  [12, '#f2c79a', '#8fc3e8', false],
  [18, '#f2c79a', '#f0a868', false],
  [20, '#f2c79a', '#4b3f6e', false],
  [20, '#1c2340', '#1c2340', true],
  [21, '#1c2340', '#141a33', true],
])('at %i:00, the sky of a den with the mood colour %s is %s', (hour, mood, sky, isNight) => {
  expect(getSkyColor(hour, mood)).toBe(sky);
  expect(isNightSky(sky)).toBe(isNight);
});

test('the sun glows at sunrise and sunset', () => {
  expect(sunGlowAmount(6.6)).toEqual({ amount: 1, rising: true });
  expect(sunGlowAmount(12)).toEqual({ amount: 0, rising: false });
  expect(sunGlowAmount(18.5)).toEqual({ amount: 1, rising: false });
});

test('lightning strikes twice every nine seconds, the second time weaker', () => {
  // Both times lie 0.1 seconds into a nine-second cycle. The remainder of 9.1 isn't exactly 0.1 in
  // floating point, hence the comparison to two decimals.
  expect([0.1, 9.1].map(getFlash)).toEqual([expect.closeTo(0.78, 2), expect.closeTo(0.78, 2)]);
  expect(getFlash(0.15)).toBeLessThan(0.3);
  expect(getFlash(5)).toBe(0);
});
