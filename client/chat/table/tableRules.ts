import type { TableColumn, TableRow } from '#contract/talk/channelTables.ts';
import { finder } from '#rules/foldText.ts';
import { sortRows } from '#ui/rows/table/sortRows.ts';

/** A random UUID. The browser's own maker of them is missing where the page came without https. */
function newId(): string {
  const bytes = [...crypto.getRandomValues(new Uint8Array(16))];
  const hex = bytes
    .map((byte, index) => (index === 6 ? (byte & 0x0f) | 0x40 : index === 8 ? (byte & 0x3f) | 0x80 : byte))
    .map(byte => byte.toString(16).padStart(2, '0'))
    .join('');
  return hex.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}

export const newColumn = (
  name: string,
  type: TableColumn['type'] = 'text',
  options: readonly string[] = [],
): TableColumn => ({ id: newId(), name, type, options });

/** What most tables begin with. */
export const watchlistColumns = (): readonly TableColumn[] => [
  newColumn('Title'),
  newColumn('Status', 'select', ['Planned', 'Watching', 'Finished', 'Dropped']),
  newColumn('Rating', 'rating'),
  newColumn('Notes'),
];

export type TableKind = 'Watchlist' | 'Custom';

export const tableKindOf = (columns: readonly Pick<TableColumn, 'name'>[]): TableKind =>
  columns.map(({ name }) => name).join('\n') === 'Title\nStatus\nRating\nNotes' ? 'Watchlist' : 'Custom';

type Wanted = {
  readonly columns: readonly TableColumn[];
  /** What was typed into the search. */
  readonly query: string;
  /** The id of the column that they are sorted by. Empty for the server's order. */
  readonly sortBy: string;
  authorOf(row: TableRow): string;
};

/** The entries to show. A column sorts upwards, with empty cells first. */
export function shownRows(rows: readonly TableRow[], { columns, query, sortBy, authorOf }: Wanted) {
  const finds = finder(query);
  const matching = rows.filter(row => finds(authorOf(row), ...columns.map(({ id }) => row.cells[id] ?? '')));
  return sortBy ? sortRows(matching, ({ cells }) => cells[sortBy] ?? '') : matching;
}

/** Lit stars, of five. */
export function starsOf(cell: string): number {
  const stars = Math.round(Number(cell));
  return Number.isNaN(stars) ? 0 : Math.min(5, Math.max(0, stars));
}
