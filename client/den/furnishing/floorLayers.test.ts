import { expect, test } from 'vitest';
import type { DenItem } from '#contract/places/denLayout.ts';
import { floorLayers } from './floorLayers.ts';

const item = (type: DenItem['type'], x: number, own: Partial<DenItem> = {}): DenItem => ({
  type,
  x,
  z: 0,
  rot: 0,
  ...own,
});

test('later rugs lie on top of earlier ones, with their shadows in between', () => {
  const [first, second, shag, far, sofa] = floorLayers([
    item('rugRect', 0),
    item('rugRound', 0.5),
    item('rugRect', 0, { variant: 'shag' }),
    item('bathMat', 5),
    item('sofa', 0),
  ]);
  const top = 0.022;
  expect(first).toEqual({ lift: 0, shadow: expect.closeTo(0.0015) });
  // The shadow is on the first rug and below the second one.
  expect(second?.lift).toBeGreaterThan(0);
  expect(second?.shadow).toBeGreaterThan(top);
  expect(second?.shadow).toBeLessThan(top + (second?.lift ?? 0));
  // Thick enough to cover both rugs without being raised.
  expect(shag?.lift).toBe(0);
  expect(far).toEqual(first);
  expect(sofa?.lift).toBe(0);
  expect(sofa?.shadow).toBeGreaterThan(0.037);
});
