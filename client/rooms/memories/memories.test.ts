/*
 * Checks the rules for photo size, JPEG quality and note age with tables of examples.
 */
import { expect, it } from 'vitest';
import { findSmallEnough, getReducedSize } from './preparePhoto.ts';
import { relativeTimeText } from './relativeTimeText.ts';

// The first is scaled by 1600 / 4000 = 0.4. In the last, the width would round to 0 and is raised
// to 1.
it.each([
  [4000, 3000, '1600 × 1200'],
  [1200, 800, '1200 × 800'],
  [1, 9000, '1 × 1600'],
])('saves a photo of %d × %d at %s', (width, height, kept) => {
  const size = getReducedSize({ width, height });
  expect(`${size.width} × ${size.height}`).toBe(kept);
});

// The limit is 3 MB, so 2.9 at the second quality is the first to fit.
it.each([
  [[2, 1, 1], 0.88],
  [[3.5, 2.9, 2], 0.7],
  [[9, 8, 7], undefined],
])('with encoded sizes of %j MB, chooses the quality %s', async (sizes, expected) => {
  const left = [...sizes];
  const found = await findSmallEnough(async quality => ({ quality, size: (left.shift() ?? 0) * 1_048_576 }));
  expect(found?.quality).toBe(expected);
});

// Halves round up: 90 seconds are 1.5 minutes, shown as 2.
it.each([
  [29, 'just now'],
  [90, '2m ago'],
  [150 * 60, '3h ago'],
  [-60, 'just now'],
])('shows the time of a note written %d seconds ago as "%s"', (seconds, expected) => {
  expect(relativeTimeText(new Date(Date.now() - seconds * 1_000).toISOString())).toBe(expected);
});
