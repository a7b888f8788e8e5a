import type { TableColumn, TableRow } from '#contract/chat/channelTables.ts';
import { createId } from '#core/records/createId.ts';
import { createTextFilter } from '#rules/text/foldText.ts';
import { sortRows } from '#ui/rows/table/sortRows.ts';

export const createColumn = (
  name: string,
  type: TableColumn['type'] = 'text',
  options: readonly string[] = [],
): TableColumn => ({ id: createId(), name, type, options });

/** Default columns of a new table, for films to watch. */
export const watchlistColumns = (): readonly TableColumn[] => [
  createColumn('Title'),
  createColumn('Status', 'select', ['Planned', 'Watching', 'Finished', 'Dropped']),
  createColumn('Rating', 'rating'),
  createColumn('Notes'),
];

export type TableKind = 'Watchlist' | 'Custom';

export const tableKindOf = (columns: readonly Pick<TableColumn, 'name'>[]): TableKind =>
  columns.map(({ name }) => name).join('\n') === 'Title\nStatus\nRating\nNotes' ? 'Watchlist' : 'Custom';

type RowFilter = {
  readonly columns: readonly TableColumn[];
  readonly query: string;
  /** Id of the column to sort by. Empty for the server's order. */
  readonly sortBy: string;
  getAuthorName(row: TableRow): string;
};

/** Returns the entries to show. Columns sort in ascending order, with empty cells first. */
export function getVisibleRows(
  rows: readonly TableRow[],
  { columns, query, sortBy, getAuthorName }: RowFilter,
) {
  const finds = createTextFilter(query);
  const matching = rows.filter(row =>
    finds(getAuthorName(row), ...columns.map(({ id }) => row.cells[id] ?? '')),
  );
  return sortBy ? sortRows(matching, ({ cells }) => cells[sortBy] ?? '') : matching;
}

/** Returns the number of filled stars, from 0 to 5. */
export function countStars(cell: string): number {
  const stars = Math.round(Number(cell));
  return Number.isNaN(stars) ? 0 : Math.min(5, Math.max(0, stars));
}
