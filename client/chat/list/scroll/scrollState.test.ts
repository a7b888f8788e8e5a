import { expect, it } from 'vitest';
import {
  AT_END,
  glideStart,
  type ScrollState,
  scrolledTo,
  unreadMark,
  wentTo,
  withNewMessage,
} from './scrollState.ts';

const row = { id: 7, top: -20 };

it.each<[string, ScrollState, ScrollState]>([
  ['the user reads the end', scrolledTo(79, row), AT_END],
  ['the user has scrolled up', scrolledTo(80, row), { follows: false, row }],
  ['the browser has scrolled while another one came', scrolledTo(150, row, 147), AT_END],
  ['a message far from the end was gone to', wentTo(row, 500), { follows: false, row }],
  ['a message was gone to, with the end in view', wentTo(row, 0), AT_END],
])('a new message, when %s', (_, before, after) => {
  expect(withNewMessage(before)).toEqual(after);
});

/** The reader's own is the last but one. */
const messages = Array.from({ length: 50 }, (_, index) => ({
  id: 101 + index,
  authorId: index === 48 ? 'sam' : 'maya',
}));

it.each([
  [0, null],
  [1, 150],
  [3, 147],
  [48, 102],
  [49, null],
  [70, null],
])('with %i unread of 50, the first one is %s', (unread, id) => {
  expect(unreadMark(messages, unread, ({ authorId }) => authorId !== 'sam')).toBe(id);
});

it.each([
  ['far above', 90_000, 2_000, 3_600],
  ['far below', 0, 90_000, 88_400],
  ['near', 1_000, 2_000, 1_000],
])('a glide to a message %s', (_, from, target, start) => {
  expect(glideStart(from, target, 1_600)).toBe(start);
});
