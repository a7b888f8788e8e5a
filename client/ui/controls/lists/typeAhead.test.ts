/*
 * Checks how typed text picks an index, by comparing names, so that a failure is easy to read.
 */
import { expect, test } from 'vitest';
import { findItemForText } from './typeAhead.ts';

const NAMES = ['Fireplace', 'Night Lounge', 'Film club', 'the-sofa'];

// "ff" is one letter repeated, so it moves on from item 2 and wraps round. "fi" is a word, so item
// 2 stays.
test.each([
  { typed: 'f', current: -1, finds: 'Fireplace' },
  { typed: 'f', current: 0, finds: 'Film club' },
  { typed: 'ff', current: 2, finds: 'Fireplace' },
  { typed: 'fi', current: 2, finds: 'Film club' },
  { typed: 'fir', current: 2, finds: 'Fireplace' },
  { typed: 'night l', current: -1, finds: 'Night Lounge' },
  { typed: 'x', current: 1, finds: undefined },
])('typing "$typed" on item $current finds $finds', ({ typed, current, finds }) => {
  const found = findItemForText(typed, NAMES, current);
  expect(found === undefined ? undefined : NAMES[found]).toBe(finds);
});
