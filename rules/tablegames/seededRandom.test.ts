/*
 * Compares the generator and the dice with fixed values, so that a change to their arithmetic
 * shows up.
 */
import { expect, test } from 'vitest';
import { rollDice, seededRandom } from './seededRandom.ts';

test('a seed produces the same numbers on every device, and only its low 32 bits count', () => {
  const first = (seed: number) => {
    const random = seededRandom(seed);
    return [random(), random(), random()];
  };
  expect(first(0)).toEqual([0.26642920868471265, 0.0003297457005828619, 0.2232720274478197]);
  expect(first(2 ** 32 + 5)).toEqual(first(5));
  // Both seeds have all of their low 32 bits set.
  expect(first(-1)).toEqual(first(2 ** 32 - 1));
});

test('the dice depend on the seed and on the number of earlier rolls', () => {
  const rolls = Array.from({ length: 8 }, (_, roll) => rollDice(2024, roll).join(''));
  // A double gives four equal values, as in 2222.
  expect(rolls).toEqual(['46', '46', '2222', '53', '14', '25', '36', '45']);
});
