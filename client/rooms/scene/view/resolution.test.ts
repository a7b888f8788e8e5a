/*
 * Feeds invented durations and times to the resolution control, so the result doesn't depend on a
 * real clock.
 */
import { expect, test } from 'vitest';
import { createResolution } from './resolution.ts';

test('slow frames reduce the resolution step by step, but a short pause does not', () => {
  const next = createResolution(1.25, 0);
  let now = 0;
  const run = (frames: number, duration: number) =>
    Array.from({ length: frames }).flatMap(() => {
      now += duration;
      const ratio = next(duration, now);
      return ratio === null ? [] : [[Math.round(now / 1000), ratio]];
    });
  // Counting starts at 6,000 ms, so the 60th slow frame comes at 8,950 ms. The next warm-up lasts
  // until 14,950 ms, which puts the second step at 17,900 ms.
  expect(run(600, 50)).toEqual([
    [9, 1],
    [18, 0.75],
  ]);
  expect(run(1_000, 80)).toEqual([]);

  // A pause in every 50 frames restarts the count before it reaches 60.
  const steady = createResolution(1, 0);
  const hitched = Array.from({ length: 400 }, (_, frame) => steady(frame % 50 === 0 ? 300 : 50, 50 * frame));
  expect(hitched.every(ratio => ratio === null)).toBe(true);
});
