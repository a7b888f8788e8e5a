/*
 * Checks that text is compared by the numbers in it and without regard to capitals, and that
 * missing values stay last when the direction turns.
 */
import { expect, test } from 'vitest';
import { sortRows } from './sortRows.ts';

test.each([
  { values: ['room 10', 'Room 9', 'attic'], isDown: false, sorted: ['attic', 'Room 9', 'room 10'] },
  { values: [3, undefined, 20, 1], isDown: false, sorted: [1, 3, 20, undefined] },
  { values: [3, undefined, 20, 1], isDown: true, sorted: [20, 3, 1, undefined] },
])('sorts $values, descending: $isDown', ({ values, isDown, sorted }) => {
  expect(sortRows<string | number | undefined>(values, value => value, isDown)).toEqual(sorted);
});
