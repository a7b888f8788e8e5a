/*
 * Checks that the row from `placeOnStage` has no overlapping neighbours, stays within its reported
 * width, and fits sideways into the view that `getStageHalfHeight` asks for.
 */
import { expect, test } from 'vitest';
import { getStageHalfHeight, getStageRadius, placeOnStage } from './stageLayout.ts';

test.each([
  [[false], 340 / 192],
  [[true, false], 1],
  [[false, true, true, false, false], 2],
])('people with and without pets (%j) stand beside each other, and everyone is visible', (pets, aspect) => {
  const { places, width } = placeOnStage(pets.map(getStageRadius));
  for (const [index, { x, radius }] of places.entries()) {
    const next = places[index + 1];
    if (next) expect(next.x - next.radius).toBeGreaterThanOrEqual(x + radius);
    // The outermost platforms end exactly at half the width, so rounding needs a small tolerance.
    expect(Math.abs(x) + radius).toBeLessThanOrEqual(width / 2 + 1e-9);
  }
  const halfHeight = getStageHalfHeight(places.length, width, aspect);
  expect(halfHeight * aspect).toBeGreaterThanOrEqual(width / 2);
});
