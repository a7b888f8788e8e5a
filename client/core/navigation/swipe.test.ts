/*
 * Runs single swipes through `getDrawerAfterSwipe`, each with the drawer open before it and the
 * one expected after.
 */
import { expect, test } from 'vitest';
import { type DrawerName, getDrawerAfterSwipe } from './swipe.ts';

// Some rows sit right at a limit: a start at 30 opens but 31 doesn't, 59 is too short, and a dy of
// 36 is just allowed for 60 across.
test.each<[string, [startX: number, dx: number, dy: number], DrawerName | null, DrawerName | null]>([
  ['pulls the channels in from the edge', [30, 60, 36], null, 'channels'],
  ['does nothing from the middle', [31, 200, 0], null, null],
  ['is too short', [10, 59, 0], null, null],
  ['is too steep', [10, 100, -61], null, null],
  ['closes the channels to the left', [300, -100, 0], 'channels', null],
  ['does not open anything to the left', [380, -200, 0], null, null],
  ['closes the members to the right, also from the edge', [10, 100, 0], 'members', null],
  ['leaves the members open to the left', [300, -100, 0], 'members', 'members'],
])('a swipe %s', (_, [startX, dx, dy], open, after) => {
  expect(getDrawerAfterSwipe({ startX, dx, dy }, open)).toBe(after);
});
