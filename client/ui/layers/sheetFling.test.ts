/*
 * Checks that a release closes the sheet by speed or by distance, with a minimum pull that comes
 * before both.
 */
import { expect, test } from 'vitest';
import { shouldCloseSheet } from './sheetFling.ts';

// Half of 400 is 200, so slow pulls of 210 and 150 differ.
test.each([
  ['a flick down', { pulled: 40, speed: 0.9, height: 400 }, true],
  ['a slow pull past the middle', { pulled: 210, speed: 0.05, height: 400 }, true],
  ['a slow pull', { pulled: 150, speed: 0.1, height: 400 }, false],
  ['a pull down that was flicked back up', { pulled: 300, speed: -0.8, height: 400 }, false],
  ['a trembling tap', { pulled: 3, speed: 1.2, height: 400 }, false],
])('%s closes the sheet: $2', (_, fling, closes) => {
  expect(shouldCloseSheet(fling)).toBe(closes);
});
