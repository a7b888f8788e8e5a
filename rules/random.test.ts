import { expect, test } from 'vitest';
import { randomItem } from './random.ts';

test.each([
  [0, 'a'],
  [0.5, 'b'],
  [0.99, 'c'],
  [1, 'c'],
])('the fraction %d picks %s', (fraction, entry) => {
  expect(randomItem(['a', 'b', 'c'], fraction)).toBe(entry);
});
