/*
 * Checks the arithmetic of reordering without a DOM: the resulting order, the slot a dragged row
 * reaches, and the shifts that make room for it.
 */
import { expect, test } from 'vitest';
import { getReachedSlot, getRowDistance, getRowShift, moveItem } from './reorder.ts';

test.each([
  [0, 2, 'bcad'],
  [3, 0, 'dabc'],
  [1, 1, 'abcd'],
])('moves the item at %i to %i', (from, to, result) => {
  expect(moveItem([...'abcd'], from, to).join('')).toBe(result);
});

// Rows of 40, 80 and 40 pixels, with gaps of 10.
const slots = [
  { top: 0, bottom: 40 },
  { top: 50, bottom: 130 },
  { top: 140, bottom: 180 },
];

// Row 1 has its middle at 90. Row 0 ends at 40, so 49 pixels bring its edge to 89, and 51 to 91,
// which passes it.
test.each([
  { from: 0, dragged: 49, reached: 0 },
  { from: 0, dragged: 51, reached: 1 },
  { from: 0, dragged: 900, reached: 2 },
  { from: 2, dragged: -51, reached: 1 },
  { from: 1, dragged: -31, reached: 0 },
])('dragging row $from by $dragged pixels reaches position $reached', ({ from, dragged, reached }) => {
  expect(getReachedSlot(slots, from, dragged)).toBe(reached);
});

test('rows of different heights close the gap while one is moved', () => {
  expect([0, 1, 2].map(index => getRowShift(slots, 0, 2, index))).toEqual([0, -50, -50]);
  expect(getRowDistance(slots, 0, 2)).toBe(140);
  // The last row has no next one, so its shift comes from the bottoms: 180 - 130 = 50.
  expect([0, 1, 2].map(index => getRowShift(slots, 2, 0, index))).toEqual([50, 50, 0]);
  expect(getRowDistance(slots, 2, 0)).toBe(-140);
});
