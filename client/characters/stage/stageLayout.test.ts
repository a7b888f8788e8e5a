import { expect, test } from 'vitest';
import { halfHeightOfStage, placeOnStage, stageRadius } from './stageLayout.ts';

test('people stand side by side around the middle, look inwards, and all of them are seen', () => {
  const alone = placeOnStage([stageRadius(false)]);
  expect(alone).toEqual({ places: [{ x: 0, radius: 0.57, yaw: 0.12 }], width: 1.14 });
  expect(halfHeightOfStage(1, alone.width, 340 / 192)).toBe(1.28);

  const { places, width } = placeOnStage([true, false].map(stageRadius));
  expect(places.map(({ x }) => x.toFixed(2))).toEqual(['-0.59', '1.22']);
  expect(places.map(({ yaw }) => yaw.toFixed(4))).toEqual(['0.0708', '-0.1464']);
  expect(halfHeightOfStage(2, width, 1)).toBeCloseTo(1.84);

  const nobody = placeOnStage([]);
  expect(nobody).toEqual({ places: [], width: 0 });
});
