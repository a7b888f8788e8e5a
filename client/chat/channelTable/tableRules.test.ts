/*
 * Checks the table rules as plain functions, without rendering a page. The columns and the three
 * entries are shared by the tests and are never changed.
 */
import { expect, test } from 'vitest';
import type { TableRow } from '#contract/chat/channelTables.ts';
import { countStars, createColumn, getVisibleRows, tableKindOf, watchlistColumns } from './tableRules.ts';

const columns = [createColumn('Title'), createColumn('Pages', 'number')] as const;
const [title, pages] = columns;

const row = (id: string, authorId: string, cells: TableRow['cells']) => ({ id, authorId, cells }) as TableRow;
/**
 * The page counts tell numeric order from text order: as text, `10` would come before `9`. The
 * last entry has no page count, which counts as empty and sorts first.
 */
const rows = [
  row('long', 'Maya', { [title.id]: 'A long book', [pages.id]: '10' }),
  row('short', 'Sam', { [title.id]: 'Short', [pages.id]: '9' }),
  row('new', 'Sam', { [title.id]: 'New' }),
];

// ` LONG ` must match despite its spaces and capitals. `sam` occurs in no cell, only as an author.
test.each([
  ['', '', 'long short new'],
  ['', pages.id, 'new short long'],
  [' LONG ', '', 'long'],
  ['sam', title.id, 'new short'],
])('filters and sorts the entries for the search “%s”', (query, sortBy, ids) => {
  const shown = getVisibleRows(rows, { columns, query, sortBy, getAuthorName: ({ authorId }) => authorId });
  expect(shown.map(({ id }) => id).join(' ')).toBe(ids);
});

test('recognises a watchlist by its column names, creates columns with a UUID, and turns a rating into stars', () => {
  expect(tableKindOf(watchlistColumns())).toBe('Watchlist');
  expect(tableKindOf(columns)).toBe('Custom');
  expect(title.id).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/);
  // 4.6 rounds to 5, 9 is lowered to 5 and -1 is raised to 0. Empty text converts to 0, and `abc`
  // is not a number, which also gives 0.
  expect(['4.6', '9', '-1', '', 'abc'].map(countStars)).toEqual([5, 5, 0, 0, 0]);
});
