/*
 * Checks the pure list functions behind the chat histories: merging pages, adding live messages,
 * counting replies, cutting long lists and updating quotes. Many expectations use toBe instead of
 * toEqual, because the functions must return the same object when nothing has changed.
 */
import { expect, test } from 'vitest';
import {
  addReplyCounts,
  appendMessage,
  changeMessage,
  type MessageWithId,
  mergePage,
  trimInactiveLists,
} from './messageLists.ts';

type Message = { readonly id: number; readonly text?: string };

/**
 * Both ends are included, so range(131, 180) has 50 messages.
 */
const range = (from: number, to: number): readonly Message[] =>
  Array.from({ length: to - from + 1 }, (_, index) => ({ id: from + index }));
const ids = (list: readonly Message[]) => list.map(({ id }) => id);

// The columns are the loaded ids, the ids in the page, the range that the page covers, and the
// result. In the third case the page covers 4 to 6 without containing 5, so 5 is dropped, while 1
// and 9 lie outside the range and stay.
test.each([
  ['adds an older page before the list', [5, 6], [3, 4], [3, 4], [3, 4, 5, 6]],
  ['keeps live messages that are newer than the page', [7, 9], [5, 6, 7], [5, 7], [5, 6, 7, 9]],
  ['removes messages that are missing in the page', [1, 4, 5, 6, 9], [4, 6], [4, 6], [1, 4, 6, 9]],
  ['removes messages that are missing at the ends of the page', [1, 3, 4, 6, 7], [4, 6], [3, 7], [1, 4, 6]],
  ['empties the list if all messages were deleted', [1, 2], [], [0, 2], []],
  ['adds the first page to an empty list', [], [1, 2], [0, 2], [1, 2]],
] as const)('merging a page: %s', (_case, list, page, [from, to], merged) => {
  const messages = (numbers: readonly number[]) => numbers.map(id => ({ id }));
  expect(ids(mergePage(messages(list), { messages: messages(page), from, to }))).toEqual(merged);
});

test('replaces changed messages with those of a page, and reuses the others', () => {
  const list: readonly Message[] = [{ id: 1 }, { id: 2, text: 'typo' }, { id: 3 }];
  const merge = (text: string) =>
    mergePage<Message>(list, { messages: [{ id: 1 }, { id: 2, text }], from: 0, to: 2 });
  // An equal page must return the very same list, not a copy.
  expect(merge('typo')).toBe(list);
  const merged = merge('right');
  expect(merged).toEqual([{ id: 1 }, { id: 2, text: 'right' }, { id: 3 }]);
  expect(merged[0]).toBe(list[0]);
});

// Message 1 has two loaded replies, so its count is right and its object is reused. Message 2
// claims 4 but has none, so it becomes 0. Message 3 has no count, which is taken as 0 and left
// undefined.
test('counts the replies to each message', () => {
  const list: readonly MessageWithId[] = [
    { id: 1, replyCount: 2 },
    { id: 2, replyToId: 1, replyCount: 4 },
    { id: 3, replyToId: 1 },
  ];
  const counted = addReplyCounts(list);
  expect(counted.map(({ replyCount }) => replyCount)).toEqual([2, 0, undefined]);
  expect(counted[0]).toBe(list[0]);
  expect(addReplyCounts(counted)).toBe(counted);
});

test('adds a live message in order, or replaces the copy that a page already contained', () => {
  const list: readonly Message[] = [{ id: 1 }, { id: 2 }, { id: 4 }];
  const append = (message: Message) => appendMessage(list, message, true).list;
  expect(append({ id: 5 })).toEqual([...list, { id: 5 }]);
  expect(append({ id: 3 })).toEqual([{ id: 1 }, { id: 2 }, { id: 3 }, { id: 4 }]);
  expect(append({ id: 2, text: 'live' })).toEqual([{ id: 1 }, { id: 2, text: 'live' }, { id: 4 }]);
  // The copy is equal to the loaded message, so the list itself comes back.
  expect(append({ id: 2 })).toBe(list);
});

test('cuts only a list that is not on screen, at its 201st message', () => {
  const append = (length: number, isActive: boolean) => {
    const { list, wasCut } = appendMessage(range(1, length), { id: length + 1 }, isActive);
    return [list[0]?.id, list.length, wasCut];
  };
  expect(append(199, false)).toEqual([1, 200, false]);
  // The new message makes 201, one over the limit of 200. The newest 150 remain, which are the ids
  // 52 to 201.
  expect(append(200, false)).toEqual([52, 150, true]);
  expect(append(900, true)).toEqual([1, 901, false]);
});

// A list of exactly 50 isn't too long, so it stays complete. A cut list no longer contains its
// oldest message and must lose that mark.
test('cuts the other lists to 50 messages when a list is opened, and marks them as incomplete', () => {
  const long = range(1, 180);
  const histories = {
    lists: { one: long, two: long, short: range(1, 50) },
    complete: { one: true, two: true, short: true },
  };
  const trimmed = trimInactiveLists(histories, 'two');
  expect(trimmed?.lists).toEqual({ one: range(131, 180), two: long, short: range(1, 50) });
  expect(trimmed?.complete).toEqual({ one: false, two: true, short: true });
  // The active list is exempt however long it is, so there is nothing to cut and the result is
  // null.
  expect(trimInactiveLists({ lists: { two: long }, complete: {} }, 'two')).toBeNull();
});

// An edit changes only the quoted text and keeps the author. A deletion removes the original from
// the list and sets both quote fields to null, but the reply remains.
test('updates the quotes in replies when the original message is edited or deleted', () => {
  const answer: MessageWithId = { id: 9, replyToId: 4, replyToAuthor: 'Sam', replyToContent: 'Tee?' };
  // The original message may be too old to be loaded.
  const corrected = changeMessage([answer], { id: 4, values: { content: 'Tea?' } });
  expect(corrected).toEqual([{ ...answer, replyToContent: 'Tea?' }]);
  const deleted = changeMessage([{ id: 4 }, answer], { id: 4, values: null });
  expect(deleted).toEqual([{ ...answer, replyToAuthor: null, replyToContent: null }]);
});
