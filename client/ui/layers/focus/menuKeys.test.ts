/*
 * Checks which item a key leads to from the current index, where -1 stands for no item.
 */
import { expect, test } from 'vitest';
import { getItemForKey } from './menuKeys.ts';

const NAMES = ['Mark as Read', 'Invite People', 'Mute Server', 'Server Settings'];

// From 0, “m” searches 1, 2, 3, 0 and finds “Mute Server” at 2.
test.each([
  ['ArrowDown', 0, 1],
  ['ArrowDown', 3, 0],
  ['ArrowDown', -1, 0],
  ['ArrowUp', 0, 3],
  ['ArrowUp', -1, 3],
  ['Home', 2, 0],
  ['End', 0, 3],
  ['m', 0, 2],
  ['M', 2, 0],
  ['s', 3, 3],
  ['x', 0, undefined],
  [' ', 0, undefined],
  ['Shift', 0, undefined],
])('%s moves from item %i to %s', (key, current, next) => {
  expect(getItemForKey(key, NAMES, current)).toBe(next);
});
