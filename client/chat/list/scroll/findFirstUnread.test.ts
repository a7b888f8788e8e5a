/*
 * Checks which message counts as the first unread, counting back from the newest past the user's
 * own: 3 unread are 150, 148 and 147.
 */
import { expect, it } from 'vitest';
import { findFirstUnread } from './findFirstUnread.ts';

/** The second to last message is the user's own. */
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
])('with %i of 50 messages unread, the first unread one is %s', (unread, id) => {
  expect(findFirstUnread(messages, unread, ({ authorId }) => authorId !== 'sam')).toBe(id);
});
