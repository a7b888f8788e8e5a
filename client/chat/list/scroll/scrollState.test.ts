import { expect, it } from 'vitest';
import {
  afterChange,
  afterScroll,
  getAnchor,
  glideStart,
  holdRow,
  isBrowserScroll,
  type ListSample,
  type ScrollState,
  UNOPENED,
} from './scrollState.ts';

const seen: ListSample = { ...UNOPENED.seen, newestId: 50, height: 5_000, view: 500 };
const atEnd: ScrollState = { ...UNOPENED, seen };
/** At message 7, with the end in view, and without. */
const nearEnd = holdRow(atEnd, { id: 7, top: 12 }, 0);
const above = holdRow(atEnd, { id: 7, top: 12 }, 900);
/** On message 48. */
const pressing: ScrollState = { ...atEnd, pressed: { id: 48, top: 300, until: 'release' } };
const choosing: ScrollState = { ...atEnd, pressed: { id: 48, top: 300, until: 'choice' } };

const message = { newestId: 51, height: 5_060 };
const picture = { height: 5_300 };
const smaller = { height: 4_800 };
const keyboard = { view: 250 };

it.each<[string, ScrollState, Partial<ListSample>, number | 'end']>([
  ['at the end, a message comes', atEnd, message, 'end'],
  ['further up, a message comes', above, message, 7],
  ['where the list opened, its messages are seen first', { ...nearEnd, seen: UNOPENED.seen }, {}, 7],
  ['where the list went, a picture comes', nearEnd, picture, 7],
  ['where the list went, a message comes', nearEnd, message, 'end'],
  ['where the list went, the phone is turned', nearEnd, keyboard, 7],
  ['where the list went, one answers', nearEnd, { ...keyboard, isWriting: true }, 'end'],
  ['under a pressed mouse, a message comes', pressing, message, 48],
  ['further up, under a pressed mouse, a picture comes', { ...pressing, anchor: above.anchor }, picture, 7],
  ['beside the buttons of a long press, a message comes', choosing, { ...message, hasButtons: true }, 48],
  ['a message comes, and the buttons have gone', choosing, message, 'end'],
  ['beside those buttons, the phone is turned', choosing, { ...keyboard, hasButtons: true }, 'end'],
])('%s: what stays is %4$s', (_, before, change, stays) => {
  const held = getAnchor(afterChange(before, { ...seen, ...change }));
  expect(held === 'end' ? held : held.id).toBe(stays);
});

it('leads to what has come during a press once that is over', () => {
  const now = { ...seen, ...message };
  const during = afterChange({ ...nearEnd, pressed: pressing.pressed }, now);
  expect(getAnchor(during)).toMatchObject({ id: 48 });
  expect(getAnchor(afterChange({ ...during, pressed: null }, now))).toBe('end');
});

it.each<[string, ScrollState, Partial<ListSample>, number, boolean, boolean]>([
  ['at the end, with nothing changed', atEnd, {}, -90, false, false],
  ['at the end, as pictures shrink', atEnd, smaller, -90, false, true],
  ['at the end, as the list shrinks', atEnd, keyboard, -90, false, true],
  ['at the end, as pictures shrink under a turning wheel', atEnd, smaller, -90, true, false],
  ['at the end, as a text is selected', pressing, message, -90, false, false],
  ['further up, as pictures shrink', above, smaller, -90, true, true],
  ['further up, not to the end', above, { ...smaller, toEnd: 40 }, -90, true, false],
  ['further up, down to the end', above, smaller, 90, true, false],
])('a scroll %s, is the browser’s: %5$s', (_, state, change, by, isTouched, pushed) => {
  expect(isBrowserScroll(state, { ...seen, ...change }, by, isTouched)).toBe(pushed);
});

it.each<[string, ScrollState, Partial<ListSample>, number | 'end']>([
  ['a little', atEnd, { toEnd: 79 }, 'end'],
  ['up', atEnd, { toEnd: 80 }, 30],
  ['a little, as a message comes', atEnd, { ...message, toEnd: 130 }, 'end'],
  ['a little during a press, after a message', pressing, { ...message, toEnd: 130 }, 48],
  ['down to the end', above, { toEnd: 0 }, 'end'],
  ['near the end, as a message comes', above, { ...message, toEnd: 130 }, 30],
])('whoever scrolls %s, stays at %3$s', (_, before, change, stays) => {
  const held = getAnchor(afterScroll(before, { ...seen, ...change }, { id: 30, top: -4 }));
  expect(held === 'end' ? held : held.id).toBe(stays);
});

it.each([
  ['far above', 90_000, 2_000, 3_600],
  ['far below', 0, 90_000, 88_400],
  ['near', 1_000, 2_000, 1_000],
])('a glide to a message %s', (_, from, target, start) => {
  expect(glideStart(from, target, 1_600)).toBe(start);
});
