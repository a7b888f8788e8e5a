/*
 * Checks the positions of both profile cards in a window of fixed size, for owners in either half,
 * near the bottom, and with a card too tall to fit.
 */
import { expect, test } from 'vitest';
import { getHoverCardPosition, getProfileCardPosition } from './cardPosition.ts';

const view = { width: 1440, height: 900 };
const box = (left: number, top: number) => ({ left, top, right: left + 100, bottom: top + 40 });

test('places cards beside their owner, on the side with more room and inside the window', () => {
  // The size of 1 × 1 has no effect, because the hover card is placed as if it were 280 × 360.
  const hover = (left: number, top: number) =>
    getHoverCardPosition(box(left, top), { width: 1, height: 1 }, view);
  const full = (left: number, top: number, height: number) =>
    getProfileCardPosition(box(left, top), { width: 360, height }, view);
  // For `above`, 700 + 500 exceeds 892, so y is 700 − 500 − 8 = 192. For `tall`, the same sum
  // gives −108, and the title bar limit raises it to 48.
  expect({
    leftHalf: hover(100, 200),
    rightHalf: hover(1300, 200),
    nearBottom: hover(100, 880),
    below: full(100, 200, 500),
    above: full(1300, 700, 500),
    tall: full(1300, 700, 800),
  }).toEqual({
    leftHalf: { x: 210, y: 200 },
    rightHalf: { x: 1010, y: 200 },
    nearBottom: { x: 210, y: 532 },
    below: { x: 208, y: 200 },
    above: { x: 932, y: 192 },
    tall: { x: 932, y: 48 },
  });
});
