/*
 * Checks `findFreePosition` in one fixed view of 1000 by 700 with a header, a chat and a toolbar,
 * listed from top to bottom as the search requires. A case names only the fields that matter to
 * it, and `toMatchObject` ignores the others.
 */
import { expect, test } from 'vitest';
import { findFreePosition } from './freePosition.ts';

const view = { width: 1000, height: 700 };
const box = (left: number, top: number, right: number, bottom: number) => ({ left, top, right, bottom });
const header = box(0, 0, 1000, 60);
const chat = box(16, 500, 346, 680);
const bar = box(400, 620, 984, 680);

const strip = { width: 200, height: 46 };
const form = { width: 560, height: 500 };

// Above the chat, the strip for (100, 520) starts 74 pixels above its point, which costs 4 × 74 =
// 296. Moving it right to 354 would cost 346.
test.each([
  ['at their point in the room', { x: 600, y: 300 }, strip, { left: 500, top: 300, height: 46 }],
  ['below the header', { x: 600, y: 10 }, strip, { left: 500, top: 68 }],
  ['above the toolbar', { x: 700, y: 690 }, strip, { left: 600, top: 566 }],
  ['inside the view', { x: 990, y: 300 }, strip, { left: 792, top: 300 }],
  ['above the chat', { x: 100, y: 520 }, strip, { left: 8, top: 446 }],
  [
    'beside the chat, if they fit there completely',
    { x: 400, y: 300 },
    form,
    { left: 354, top: 112, height: 500 },
  ],
  [
    'beside the chat and above the toolbar',
    { x: 500, y: 700 },
    { width: 600, height: 46 },
    { left: 354, top: 566 },
  ],
  [
    'with less height if there is not enough space',
    { x: 700, y: 300 },
    { width: 500, height: 900 },
    { top: 68, height: 544 },
  ],
])('places controls %s', (_, point, size, place) => {
  expect(findFreePosition(point, size, { view, taken: [header, chat, bar] })).toMatchObject(place);
});

// Below the box, only 692 − 688 = 4 pixels are left, less than the minimum height of 38.
test('returns nothing if there is no free space', () => {
  expect(findFreePosition({ x: 9, y: 9 }, strip, { view, taken: [box(0, 0, 1000, 680)] })).toBeNull();
});
