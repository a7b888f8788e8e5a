/*
 * Checks `approachesBar` with single mouse movements near one bar.
 */
import { expect, test } from 'vitest';
import { approachesBar } from './approachesBar.ts';

const bar = { left: 700, top: 80, bottom: 120 };

// In the first case, the distance shrinks from 400 to 380. That gain of 20 exceeds half the
// movement, 25 / 2 = 12.5.
test.each([
  ['passes the message above', [300, 110], [320, 95], true],
  ['goes up to the message above', [300, 85], [320, 70], false],
  ['passes the message above on its way up the list', [300, 110], [304, 95], false],
  ['leaves for the message below', [300, 150], [320, 170], false],
] as const)('when the mouse %s, the action bar stays: $3', (_what, from, to, stays) => {
  const point = ([x, y]: readonly [number, number]) => ({ x, y });
  expect(approachesBar(bar, point(from), point(to))).toBe(stays);
});
