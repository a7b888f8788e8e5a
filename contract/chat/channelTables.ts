import { del, get, post, put } from '../endpoint.ts';
import { mapOf, NAMED, TEXTS } from '../model.ts';
import { ofChannel } from '../ofOne.ts';
import type { Opaque } from '../opaque.ts';
import { REACTIONS } from './messages.ts';

/** In the order in which the column menu offers them. */
export const TABLE_COLUMN_TYPES = ['text', 'select', 'checkbox', 'date', 'number', 'rating'] as const;

export type TableColumnType = (typeof TABLE_COLUMN_TYPES)[number];

export type TableColumn = {
  /** A UUID made by the client that adds the column. */
  readonly id: string;
  readonly name: string;
  readonly type: TableColumnType;
  /** The choices of a `select` column; empty for every other type. */
  readonly options: readonly string[];
};

type TableReaction = { readonly emoji: string; readonly userIds: readonly string[] };

/** Column id → text, whatever the column's type. A missing cell is empty. */
export type TableCells = Readonly<Record<string, string>>;

export type TableRow = {
  readonly id: string;
  readonly authorId: string;
  readonly createdAt: string;
  readonly revision: Opaque;
  readonly cells: TableCells;
  readonly reactions: readonly TableReaction[];
};

/** What a manager decides about a channel's table. */
export type TableConfig = {
  /** The channel opens as a table for everyone; false means chat. */
  readonly enabled: boolean;
  /** Of the columns. Absent, empty or 0 while the table was never configured. */
  readonly revision?: Opaque | null;
  readonly maxRows: number;
  readonly columns: readonly TableColumn[];
};

export type ChannelTable = TableConfig & {
  /** The length of `rows` stands for it when it is absent. */
  readonly rowCount?: number;
  /** Oldest first. */
  readonly rows: readonly TableRow[];
  readonly canAdd: boolean;
  /** May edit and delete other people's entries. */
  readonly canModerate: boolean;
  /** May change the channel's type and columns. */
  readonly canManage: boolean;
};

export const channelTableEndpoints = {
  /** 404 where the channel can only be a chat. */
  channelTable: get('/api/channels/{channelId}/table/', ofChannel).answers<ChannelTable>({
    columns: [{ ...NAMED, options: TEXTS }],
    rows: [{ id: 'text', createdAt: 'time', cells: mapOf('text'), reactions: REACTIONS }],
  }),
  configureChannelTable: put(
    '/api/channels/{channelId}/table/',
    (channelId: string, config: TableConfig) => ({ path: { channelId }, body: config }),
  ),
  createTableRow: post(
    '/api/channels/{channelId}/table/rows',
    (channelId: string, schemaRevision: Opaque, cells: TableCells) => ({
      path: { channelId },
      body: { schemaRevision, cells },
    }),
  ).answers<TableRow>(),
  /** `row` is the entry as it was last seen: its revision tells the server whether someone else was faster. */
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
  setTableRowReaction: put(
    '/api/channels/{channelId}/table/rows/{rowId}/reactions',
    (channelId: string, rowId: string, emoji: string, selected: boolean) => ({
      path: { channelId, rowId },
      body: { emoji, selected },
    }),
  ).answers<readonly TableReaction[]>(),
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
  /** The table's columns, entries or reactions changed: load it again where it is shown. */
  ChannelTableChanged: [change: { readonly channelId: string }];
  ChannelTableEntryAdded: [notice: TableEntryNotice];
};
