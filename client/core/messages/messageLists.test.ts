import { expect, test } from 'vitest';
import {
  appendMessage,
  changeMessage,
  mergeMessages,
  mergeNewestPage,
  type Numbered,
  trimInactiveLists,
} from './messageLists.ts';

type Message = { readonly id: number; readonly text?: string };

const range = (from: number, to: number): readonly Message[] =>
  Array.from({ length: to - from + 1 }, (_, index) => ({ id: from + index }));
const ids = (list: readonly Message[]) => list.map(({ id }) => id);

test.each([
  ['an older page goes before', [5, 6], [3, 4], [3, 4, 5, 6]],
  ['live messages after the page survive', [7, 9], [5, 6, 7], [5, 6, 7, 9]],
  ['what was deleted inside the page is gone', [1, 4, 5, 6, 9], [4, 6], [1, 4, 6, 9]],
  ['an empty page changes nothing', [1, 2], [], [1, 2]],
  ['the first page', [], [1, 2], [1, 2]],
])('merging: %s', (_case, list, page, merged) => {
  const messages = (numbers: readonly number[]) => numbers.map(id => ({ id }));
  expect(ids(mergeMessages(messages(list), messages(page)))).toEqual(merged);
});

test('merging takes changed messages from the page and keeps the others as they are', () => {
  const list: readonly Message[] = [{ id: 1 }, { id: 2, text: 'typo' }, { id: 3 }];
  expect(mergeMessages(list, [{ id: 1 }, { id: 2, text: 'typo' }])).toBe(list);
  const merged = mergeMessages(list, [{ id: 1 }, { id: 2, text: 'right' }]);
  expect(merged).toEqual([{ id: 1 }, { id: 2, text: 'right' }, { id: 3 }]);
  expect([merged[0], merged[2]]).toEqual([list[0], list[2]]);
  expect(merged[0]).toBe(list[0]);
});

test.each([
  ['50 missed messages leave no gap', range(1, 60), range(60, 109), undefined, [1, 109], false],
  ['more than 50 replace the list', range(1, 60), range(62, 111), undefined, [62, 111], true],
  [
    'a live message after the gap does not hide it',
    [...range(1, 60), { id: 112 }],
    range(63, 112),
    60,
    [63, 112],
    true,
  ],
  ['a short page is the whole history', range(1, 3), range(5, 6), undefined, [5, 6], false],
  ['what was newest has been deleted', range(1, 60), range(9, 58), undefined, [1, 58], false],
  ['everything has been deleted', range(1, 3), [], undefined, [undefined, undefined], false],
  ['an empty list may have missed more than a page', [], range(51, 100), undefined, [51, 100], true],
] as const)('the newest page: %s', (_case, list, messages, lastBeforeGap, [first, last], hasGap) => {
  const page = { messages, reachesStart: messages.length < 50 };
  const merged = mergeNewestPage<Message>(list, page, list.at(-1)?.id ?? 0, lastBeforeGap);
  expect([merged.list[0]?.id, merged.list.at(-1)?.id, merged.hasGap]).toEqual([first, last, hasGap]);
});

test('a live message goes to the end, and into its place when a page was faster', () => {
  const list: readonly Message[] = [{ id: 1 }, { id: 2 }, { id: 4 }];
  const append = (message: Message) => appendMessage(list, message, true).list;
  expect(append({ id: 5 })).toEqual([...list, { id: 5 }]);
  expect(append({ id: 3 })).toEqual([{ id: 1 }, { id: 2 }, { id: 3 }, { id: 4 }]);
  expect(append({ id: 2, text: 'live' })).toEqual([{ id: 1 }, { id: 2, text: 'live' }, { id: 4 }]);
  expect(append({ id: 2 })).toBe(list);
});

test('only a list that nobody looks at is cut, at its 201st message', () => {
  const append = (length: number, isActive: boolean) => {
    const { list, wasCut } = appendMessage(range(1, length), { id: length + 1 }, isActive);
    return [list[0]?.id, list.length, wasCut];
  };
  expect(append(199, false)).toEqual([1, 200, false]);
  expect(append(200, false)).toEqual([52, 150, true]);
  expect(append(900, true)).toEqual([1, 901, false]);
});

test('a change of the active list cuts the others to 50 and marks them incomplete', () => {
  const long = range(1, 180);
  const histories = {
    lists: { one: long, two: long, short: range(1, 50) },
    complete: { one: true, two: true, short: true },
  };
  const trimmed = trimInactiveLists(histories, 'two');
  expect(trimmed?.lists).toEqual({ one: range(131, 180), two: long, short: range(1, 50) });
  expect(trimmed?.complete).toEqual({ one: false, two: true, short: true });
  expect(trimInactiveLists({ lists: { two: long }, complete: {} }, 'two')).toBeNull();
});

test('an answer quotes the message as it is now', () => {
  const answer: Numbered = { id: 9, replyToId: 4, replyToAuthor: 'Sam', replyToContent: 'Tee?' };
  // The message itself may be too old to be loaded.
  const corrected = changeMessage([answer], { id: 4, values: { content: 'Tea?' } });
  expect(corrected).toEqual([{ ...answer, replyToContent: 'Tea?' }]);
  const deleted = changeMessage([{ id: 4 }, answer], { id: 4, values: null });
  expect(deleted).toEqual([{ ...answer, replyToAuthor: null, replyToContent: null }]);
});
