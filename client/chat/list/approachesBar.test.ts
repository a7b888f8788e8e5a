import { expect, test } from 'vitest';
import { approachesBar } from './approachesBar.ts';

const placed = { row: { bottom: 160 }, bar: { left: 700, top: 80, bottom: 120 } };

test.each([
  ['passes the message above', [300, 110], [320, 95], 10, true],
  ['goes up to the message above', [300, 85], [320, 70], 10, false],
  ['passes the message above on its way up the list', [300, 110], [304, 95], 10, false],
  ['leaves for the message below', [300, 150], [320, 170], 10, false],
  ['continues after a new message has pushed the row up', [300, 200], [320, 195], 10, true],
  ['turns to the message that has come there', [300, 200], [290, 205], 10, false],
  ['starts to move long after that', [300, 200], [320, 195], 500, false],
] as const)('when the mouse %s, the action bar stays: $4', (_what, from, to, ms, stays) => {
  const point = ([x, y]: readonly [number, number], at: number) => ({ x, y, at });
  expect(approachesBar(placed, point(from, 0), point(to, ms))).toBe(stays);
});
