/*
 * Checks which ids have rows while messages arrive at either end of the loaded list. A part is
 * compared by the first and last id it shows, and the part from one call goes into the next.
 */
import { expect, it } from 'vitest';
import { type Part, shownOf, whole, withNewer, withOlder } from './shownPart.ts';

const ids = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => ({ id: from + index }));
const ends = (loaded: readonly { readonly id: number }[], part: Part | null) => {
  const shown = part ? shownOf(loaded, part) : [];
  return [shown[0]?.id, shown.at(-1)?.id];
};

it('shows a whole page at once, and a flood in portions', () => {
  const page = ids(1, 50);
  const opened = withNewer(page, whole([]), true);
  expect(ends(page, opened)).toEqual([1, 50]);

  const flooded = ids(1, 75);
  // Ten messages get rows per call, so the last id goes from 50 to 60, then 70, and the third call
  // stops at 75.
  let part = withNewer(flooded, opened, false);
  expect(ends(flooded, part)).toEqual([1, 60]);
  part = withNewer(flooded, withNewer(flooded, part, false), false);
  expect(shownOf(flooded, part)).toBe(flooded);
});

it('shows older pages as soon as they are loaded', () => {
  const part = whole(ids(51, 100));
  expect(ends(ids(1, 100), withNewer(ids(1, 100), part, false))).toEqual([1, 100]);
});

it('starts over when the list was replaced', () => {
  const replaced = ids(500, 549);
  expect(shownOf(replaced, withNewer(replaced, whole(ids(1, 50)), true))).toBe(replaced);
});

it('drops old rows only while the end is read, and brings them back', () => {
  const loaded = ids(1, 205);
  const part = whole(ids(1, 200));
  expect(ends(loaded, withNewer(loaded, part, false))).toEqual([1, 205]);

  // The 205 rows exceed the limit of 200, so the newest 150 stay, from id 56. Asking for message
  // 180 gives null because the 50 rows ending there are already shown.
  const cut = withNewer(loaded, part, true);
  expect(ends(loaded, cut)).toEqual([56, 205]);
  expect(ends(loaded, withOlder(loaded, cut))).toEqual([6, 205]);
  expect(ends(loaded, withOlder(loaded, cut, 30))).toEqual([1, 205]);
  expect(withOlder(loaded, cut, 180)).toBeNull();
  expect(withOlder(loaded, part)).toBeNull();
});
