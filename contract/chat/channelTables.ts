import { del, get, post, put } from '../endpoint.ts';
import { mapOf, NAMED, TEXTS } from '../model.ts';
import type { Opaque } from '../opaque.ts';
import { channelPath } from '../pathArgs.ts';
import { REACTIONS } from './messages.ts';

/** In the order of the column menu. */
export const TABLE_COLUMN_TYPES = ['text', 'select', 'checkbox', 'date', 'number', 'rating'] as const;

export type TableColumnType = (typeof TABLE_COLUMN_TYPES)[number];

export type TableColumn = {
  /** A UUID, created by the client that adds the column. */
  readonly id: string;
  readonly name: string;
  readonly type: TableColumnType;
  /** The options of a `select` column. Empty for all other types. */
  readonly options: readonly string[];
};

type TableReaction = { readonly emoji: string; readonly userIds: readonly string[] };

/** Column id → text, whatever the type of the column. Missing cells are empty. */
export type TableCells = Readonly<Record<string, string>>;

export type TableRow = {
  readonly id: string;
  readonly authorId: string;
  readonly createdAt: string;
  readonly revision: Opaque;
  readonly cells: TableCells;
  readonly reactions: readonly TableReaction[];
};

export type TableConfig = {
  /** If true, the channel opens as a table for everyone, otherwise as a chat. */
  readonly enabled: boolean;
  /** Revision of the columns. Missing, empty or 0 if the table was never set up. */
  readonly revision?: Opaque | null;
  readonly maxRows: number;
  readonly columns: readonly TableColumn[];
};

export type ChannelTable = TableConfig & {
  /** If missing, use the length of `rows`. */
  readonly rowCount?: number;
  /** Oldest first. */
  readonly rows: readonly TableRow[];
  readonly canAdd: boolean;
  /** True if the user can edit and delete other people's entries. */
  readonly canModerate: boolean;
  /** True if the user can change the channel's type and columns. */
  readonly canManage: boolean;
};

export const channelTableEndpoints = {
  /** 404 if the channel can't have a table, such as a voice channel. */
  channelTable: get('/api/channels/{channelId}/table/', channelPath).answers<ChannelTable>({
    columns: [{ ...NAMED, options: TEXTS }],
    rows: [{ id: 'text', createdAt: 'time', cells: mapOf('text'), reactions: REACTIONS }],
  }),
  configureChannelTable: put(
    '/api/channels/{channelId}/table/',
    (channelId: string, config: TableConfig) => ({ path: { channelId }, body: config }),
  ),
  /** Some servers send an empty response. */
  createTableRow: post(
    '/api/channels/{channelId}/table/rows',
    (channelId: string, schemaRevision: Opaque, cells: TableCells) => ({
      path: { channelId },
      body: { schemaRevision, cells },
    }),
  ).answers<TableRow | undefined>(),
  /**
   * `row` is the entry as the user last saw it. The server compares its revision, and rejects the update if someone else
   * has changed the entry since.
   */
  updateTableRow: put(
    '/api/channels/{channelId}/table/rows/{rowId}',
    (
      channelId: string,
      schemaRevision: Opaque,
      cells: TableCells,
      row: Pick<TableRow, 'id' | 'revision'>,
    ) => ({
      path: { channelId, rowId: row.id },
      body: { schemaRevision, revision: row.revision, cells },
    }),
  ).answers<TableRow>(),
  deleteTableRow: del(
    '/api/channels/{channelId}/table/rows/{rowId}',
    (channelId: string, row: Pick<TableRow, 'id' | 'revision'>) => ({
      path: { channelId, rowId: row.id },
      query: { revision: row.revision },
    }),
  ),
  /** Returns the entry's new reactions. Some servers send an empty response. */
  setTableRowReaction: put(
    '/api/channels/{channelId}/table/rows/{rowId}/reactions',
    (channelId: string, rowId: string, emoji: string, selected: boolean) => ({
      path: { channelId, rowId },
      body: { emoji, selected },
    }),
  ).answers<readonly TableReaction[] | undefined>(),
};

export type TableEntryNotice = {
  readonly serverId: string;
  readonly channelId: string;
  readonly channelName: string;
  readonly serverName: string | null;
  readonly authorName: string;
  readonly entryTitle: string | null;
};

export type ChannelTableHubEvents = {
  /** The table's columns, entries or reactions changed. Load it again if it is open. */
  ChannelTableChanged: [change: { readonly channelId: string }];
  ChannelTableEntryAdded: [notice: TableEntryNotice];
};
