/*
 * Checks the scroll rules as plain functions, without a DOM. Prepared states are combined with
 * measurements that differ from `last` in a few values. `afterChange` and `afterScroll` give the
 * next state, from which `getEffectiveAnchor` reads what stays in place: the end or a row. Two
 * more tables check which scrolls are put down to the browser, and where a smooth scroll begins.
 */
import { expect, it } from 'vitest';
import {
  afterChange,
  afterScroll,
  getEffectiveAnchor,
  holdRow,
  isBrowserScroll,
  type ListMeasurements,
  type ScrollState,
  smoothScrollStart,
  UNOPENED,
} from './scrollState.ts';

const last: ListMeasurements = { ...UNOPENED.last, newestId: 50, height: 5_000, view: 500 };
const atEnd: ScrollState = { ...UNOPENED, last };
/** Message 7 is the anchor, with the end in view or not. */
const nearEnd = holdRow(atEnd, { id: 7, top: 12 }, 0);
const above = holdRow(atEnd, { id: 7, top: 12 }, 900);
/** The user is pressing message 48. */
const pressing: ScrollState = { ...atEnd, pressed: { id: 48, top: 300, until: 'release' } };
/**
 * Unlike a press held until release, this one keeps its row only while the measurements report
 * `hasButtons`.
 */
const choosing: ScrollState = { ...atEnd, pressed: { id: 48, top: 300, until: 'choice' } };

/**
 * A message raises both the newest id and the height, a picture the height alone. After a jump
 * near the end, only the former leads to the end.
 */
const message = { newestId: 51, height: 5_060 };
const picture = { height: 5_300 };
const smaller = { height: 4_800 };
const keyboard = { view: 250 };

it.each<[string, ScrollState, Partial<ListMeasurements>, number | 'end']>([
  ['at the end, when a message arrives', atEnd, message, 'end'],
  ['further up, when a message arrives', above, message, 7],
  ['after opening near the end, when its messages load', { ...nearEnd, last: UNOPENED.last }, {}, 7],
  ['after a jump near the end, when an image loads', nearEnd, picture, 7],
  ['after a jump near the end, when a message arrives', nearEnd, message, 'end'],
  ['after a jump near the end, when the phone is turned', nearEnd, keyboard, 7],
  [
    'after a jump near the end, when the keyboard opens for a reply',
    nearEnd,
    { ...keyboard, isWriting: true },
    'end',
  ],
  ['while the mouse is pressed, when a message arrives', pressing, message, 48],
  [
    'further up, while the mouse is pressed, when an image loads',
    { ...pressing, anchor: above.anchor },
    picture,
    7,
  ],
  [
    'while the buttons of a long press are open, when a message arrives',
    choosing,
    { ...message, hasButtons: true },
    48,
  ],
  ['after those buttons have closed, when a message arrives', choosing, message, 'end'],
  [
    'while those buttons are open, when the phone is turned',
    choosing,
    { ...keyboard, hasButtons: true },
    'end',
  ],
])('%s, the anchor is $3', (_, before, change, stays) => {
  const held = getEffectiveAnchor(afterChange(before, { ...last, ...change }));
  expect(held === 'end' ? held : held.id).toBe(stays);
});

it('shows messages that arrive during a press once the press ends', () => {
  const now = { ...last, ...message };
  const during = afterChange({ ...nearEnd, pressed: pressing.pressed }, now);
  expect(getEffectiveAnchor(during)).toMatchObject({ id: 48 });
  // The measurements are the same as in the first call, so the end can only come from what the
  // state has kept about the arrival during the press.
  expect(getEffectiveAnchor(afterChange({ ...during, pressed: null }, now))).toBe('end');
});

// The number is the distance scrolled, negative for up. The upward scrolls that count as the
// browser's come with a shorter content or view, which can force the position up by itself.
it.each<[string, ScrollState, Partial<ListMeasurements>, number, boolean, boolean]>([
  ['at the end, with nothing changed', atEnd, {}, -90, false, false],
  ['at the end, as images shrink', atEnd, smaller, -90, false, true],
  ['at the end, as the list shrinks', atEnd, keyboard, -90, false, true],
  ['at the end, as images shrink while the wheel turns', atEnd, smaller, -90, true, false],
  ['at the end, while text is being selected', pressing, message, -90, false, false],
  ['further up, as images shrink', above, smaller, -90, true, true],
  ['further up, not to the end', above, { ...smaller, toEnd: 40 }, -90, true, false],
  ['further up, down to the end', above, smaller, 90, true, false],
])('a scroll %s counts as the browser’s: $5', (_, state, change, by, isTouched, pushed) => {
  expect(isBrowserScroll(state, { ...last, ...change }, by, isTouched)).toBe(pushed);
});

// At 80 from the end, the list no longer follows. The message adds 60 to the height, so 130 after
// it was 70 before, which is still near. Someone already further up gets no such allowance.
it.each<[string, ScrollState, Partial<ListMeasurements>, number | 'end']>([
  ['a little', atEnd, { toEnd: 79 }, 'end'],
  ['up', atEnd, { toEnd: 80 }, 30],
  ['a little while a message arrives', atEnd, { ...message, toEnd: 130 }, 'end'],
  ['a little during a press, after a message has arrived', pressing, { ...message, toEnd: 130 }, 48],
  ['down to the end', above, { toEnd: 0 }, 'end'],
  ['near the end while a message arrives', above, { ...message, toEnd: 130 }, 30],
])('after scrolling %s, the anchor is $3', (_, before, change, stays) => {
  const held = getEffectiveAnchor(afterScroll(before, { ...last, ...change }, { id: 30, top: -4 }));
  expect(held === 'end' ? held : held.id).toBe(stays);
});

// A longer way than 1,600 begins that far from the target, on the side it comes from: 2,000 +
// 1,600 = 3,600, and 90,000 - 1,600 = 88,400. The near one is just 1,000 long and begins where it
// is.
it.each([
  ['far above', 90_000, 2_000, 3_600],
  ['far below', 0, 90_000, 88_400],
  ['near', 1_000, 2_000, 1_000],
])('limits the length of a smooth scroll when the message is %s', (_, from, target, start) => {
  expect(smoothScrollStart(from, target, 1_600)).toBe(start);
});
