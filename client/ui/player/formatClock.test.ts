/*
 * Checks rounding down, minutes beyond an hour, and durations that are not finite numbers.
 */
import { expect, test } from 'vitest';
import { formatClock } from './formatClock.ts';

test.each([
  [7.9, '0:07'],
  [754, '12:34'],
  [4500, '75:00'],
  [Number.POSITIVE_INFINITY, '0:00'],
  [Number.NaN, '0:00'],
])('formats %d seconds as %s', (seconds, text) => {
  expect(formatClock(seconds)).toBe(text);
});
