/*
 * Checks which ids have rows as a conversation opens, receives messages and is scrolled back.
 * Ranges are values: the tests pass the range from one call into the next, as a caller has to.
 */
import { expect, it } from 'vitest';
import { addNewer, addOlder, getNewestRange, getRendered, type RenderedRange } from './renderedRange.ts';

const ids = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => ({ id: from + index }));
const ends = (loaded: readonly { readonly id: number }[], part: RenderedRange | null) => {
  const shown = part ? getRendered(loaded, part) : [];
  return [shown[0]?.id, shown.at(-1)?.id];
};

// The smaller start index wins: with 25 unread, 24 - 10 = 14 beats 50 - 20 = 30, so id 15 comes
// first. A negative index gives `first` 0, which covers the list from its start.
it.each([
  ['everything is read', null, 31],
  ['the first unread message is near', 45, 31],
  ['the first unread message is further back', 25, 15],
  ['the first unread message is the second', 2, 1],
])('opens with the newest messages when %s', (_, firstUnreadId, first) => {
  const page = ids(1, 50);
  expect(ends(page, getNewestRange(page, firstUnreadId))).toEqual([first, 50]);
});

it('shows a short history in full, and many new messages a few at a time', () => {
  const page = ids(1, 15);
  const opened = getNewestRange(page);
  // `toBe` is deliberate: a full range must give the same array, not an equal copy.
  expect(getRendered(page, opened)).toBe(page);

  const flooded = ids(1, 40);
  let part = addNewer(flooded, opened, false);
  expect(ends(flooded, part)).toEqual([1, 25]);
  part = addNewer(flooded, addNewer(flooded, part, false), false);
  expect(getRendered(flooded, part)).toBe(flooded);
});

it('shows older pages as soon as they are loaded, if everything else is shown', () => {
  const page = ids(51, 100);
  const part = addOlder(page, getNewestRange(page));
  expect(part && ends(ids(1, 100), addNewer(ids(1, 100), part, false))).toEqual([1, 100]);
});

// Five new rows make 205, more than 200, so 150 stay and id 56 comes first. Going back from 55
// adds 50 rows, down to id 6.
it('drops old rows only while the user is at the end, and restores them later', () => {
  const loaded = ids(1, 205);
  const part = { first: 0, last: 200 };
  expect(ends(loaded, addNewer(loaded, part, false))).toEqual([1, 205]);

  const shortened = addNewer(loaded, part, true);
  expect(ends(loaded, shortened)).toEqual([56, 205]);
  expect(ends(loaded, addOlder(loaded, shortened))).toEqual([6, 205]);
  expect(ends(loaded, addOlder(loaded, shortened, 30))).toEqual([1, 205]);
  expect(addOlder(loaded, shortened, 180)).toBeNull();
  expect(addOlder(loaded, part)).toBeNull();
});
