/*
 * Gives each text channel a table with configurable columns, to which people add entries and
 * reactions. Every handler starts with `getTableFor`, checks permissions and input, changes the
 * stored table in place, and tells the viewers to fetch it again. Two counters keep people from
 * overwriting each other: the table's `revision` covers its configuration, and each row has its
 * own for its cells. A request that names an outdated one gets a 409.
 */
import { randomUUID } from 'node:crypto';
import {
  type ChannelTable,
  type channelTableEndpoints,
  TABLE_COLUMN_TYPES,
  type TableCells,
  type TableColumn,
  type TableConfig,
  type TableRow,
} from '#contract/chat/channelTables.ts';
import type { Opaque } from '#contract/opaque.ts';
import { type Check, either, filled, flag, list, number, oneOf, record, text } from '#rules/checks.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import { getAccount } from '../people/directory.ts';
import {
  type ChannelAccess,
  getChannelFor,
  getViewers,
  isAllowed,
  requirePermission,
} from '../places/membership.ts';
import type { Handlers } from '../web/handlers.ts';
import { emojiCheck, reactionList, setReaction } from './reactions.ts';
import type { StoredTable, StoredTableRow } from './stored.ts';

const MAX_COLUMNS = 12;
const MAX_ROWS = 500;
const MAX_CELL_LENGTH = 1000;
const USUAL_ROWS = 200;

/**
 * Each call makes new arrays, so tables never share rows. The type keeps callers from passing
 * `rows`, so a new table starts empty.
 */
export const createTable = (config: Partial<Omit<StoredTable, 'rows'>> = {}): StoredTable => ({
  enabled: false,
  revision: 0,
  maxRows: USUAL_ROWS,
  columns: [],
  rows: [],
  ...config,
});

/** `revision` increases with every change of the cells, to distinguish the versions of an entry. */
export const createRow = (authorId: string, cells: TableCells, createdAt = new Date()): StoredTableRow => ({
  id: randomUUID(),
  authorId,
  createdAt: createdAt.toISOString(),
  revision: 1,
  cells,
  reactions: new Map(),
});

type TableAccess = ChannelAccess & { readonly table: StoredTable };

/** Returns the table of a text channel if the person can read messages there. */
function getTableFor(database: Database, user: Account, channelId: string): TableAccess {
  const place = getChannelFor(database, user, channelId, 'ReadMessageHistory');
  if (place.channel.type !== 'Text') throw new Refusal(404, 'This channel has no table.');
  // The first access creates the table, even if it only reads. It has to be stored right away,
  // because handlers change this very object and their changes would otherwise be lost.
  const table = database.tables.get(channelId) ?? createTable();
  database.tables.set(channelId, table);
  return { ...place, table };
}

function getRow({ rows }: StoredTable, rowId: string): StoredTableRow {
  const row = rows.find(({ id }) => id === rowId);
  if (!row) throw new Refusal(404, 'That entry was deleted.');
  return row;
}

/** Clients send revisions back unchanged, but as text if they are in the address. */
function checkRevision(current: Opaque, given: Opaque | undefined) {
  // Comparing as text lets 4 from a body and "4" from an address match. A missing revision becomes
  // "undefined", so it doesn't match a number and gets a 409.
  if (`${given}` !== `${current}`)
    throw new Refusal(409, 'This has changed since you opened it. Close it and open it again.');
}

/**
 * Sends only the channel's id, so clients have to fetch the table to see the change. Returns the
 * readers so that `createTableRow` can reuse the list.
 */
function sendTableChanged({ hub }: Database, { server, channel }: ChannelAccess) {
  const readers = getViewers(server);
  hub.sendToPeople(readers, 'ChannelTableChanged', { channelId: channel.id });
  return readers;
}

const revisionCheck: Check<Opaque> = either(number, text());

const configCheck = record<TableConfig>({
  enabled: flag,
  revision: revisionCheck,
  maxRows: number,
  columns: list(
    record<TableColumn>({
      id: text(64),
      name: filled(40, 'Give every column a name.'),
      type: oneOf(...TABLE_COLUMN_TYPES),
      options: list(text(100), 100),
    }),
    MAX_COLUMNS,
  ),
});

function checkConfig({ columns, maxRows }: TableConfig, { columns: before, rows }: StoredTable) {
  const ids = new Set(columns.map(({ id }) => id));
  // The set is smaller than the list if two columns have the same id. Cells are stored by column
  // id, so such columns would share one value.
  if (columns.length === 0 || ids.size < columns.length) throw new Refusal(400, 'Add at least one column.');
  if (columns.some(({ type, options }) => type === 'select' && !options.some(option => option.trim()))) {
    throw new Refusal(400, 'Add at least one option to every dropdown.');
  }
  // With 7 entries, a limit of 6 is refused and 7 is accepted. An empty table still needs a limit
  // of at least 1.
  if (!Number.isInteger(maxRows) || maxRows < Math.max(1, rows.length) || maxRows > MAX_ROWS) {
    throw new Refusal(400, `The limit must be between ${Math.max(1, rows.length)} and ${MAX_ROWS}.`);
  }
  // Compares ids only, so columns can be renamed, reordered or given a new type while there are
  // entries. Removing one would leave cells that no column shows.
  if (rows.length > 0 && before.some(({ id }) => !ids.has(id))) {
    throw new Refusal(400, 'Columns with saved entries cannot be removed.');
  }
}

/**
 * The form that a filled cell must have. Types that aren't listed accept any text, except
 * `select`, which `checkCells` compares with its options. For numbers, "-3", ".5" and "1e6" fit,
 * but "5." doesn't.
 */
const FORMS: Partial<Record<TableColumn['type'], RegExp>> = {
  checkbox: /^(true|false)$/,
  date: /^\d{4}-\d\d-\d\d$/,
  number: /^-?\d*\.?\d+(e[+-]?\d+)?$/i,
  rating: /^[1-5]$/,
};

/**
 * Checks the cells against the table's columns, and returns them. An unchanged value can stay, even if it no longer fits
 * because its column was changed.
 */
function checkCells({ columns }: StoredTable, given: unknown, before: TableCells = {}): TableCells {
  // Anything that isn't an object counts as having no cells, and is then refused below for being
  // empty.
  const fields = typeof given === 'object' && given !== null ? given : {};
  // In a map, a column id such as "constructor" finds only what was sent, and not a property that
  // every object inherits.
  const cells = new Map<string, unknown>(Object.entries(fields));
  // Goes through the columns and not through what was sent. Unknown ids are dropped, and a column
  // without a cell gets an empty text.
  const valid = columns.map(({ id, name, type, options }) => {
    const value = text(MAX_CELL_LENGTH)(cells.get(id) ?? '', name);
    // Without a pattern, `?.` gives undefined, which counts as fitting because only `false` is
    // refused.
    const fits = type === 'select' ? options.includes(value) : FORMS[type]?.test(value) !== false;
    // Empty cells are fine in every column. `before` is empty for a new entry, so the exception
    // for unchanged values only helps when editing.
    if (value && !fits && before[id] !== value) {
      throw new Refusal(400, `“${value}” isn't a valid value for ${name}.`);
    }
    return [id, value] as const;
  });
  if (valid.every(([, value]) => !value.trim())) throw new Refusal(400, 'Fill in at least one field.');
  return Object.fromEntries(valid);
}

/**
 * Accepts everything for now, because the cells can't be checked without the table's columns.
 * `checkCells` does that later, so the result must not be stored before.
 */
const anyCells = (value: unknown): TableCells => value as TableCells;

/**
 * Reactions are stored in a map, which would become an empty object in JSON.
 */
const toRow = (row: StoredTableRow): TableRow => ({ ...row, reactions: reactionList(row.reactions) });

/** People can change their own entries. Moderators can change everyone's. */
function checkAuthor({ server }: ChannelAccess, user: Account, { authorId }: StoredTableRow) {
  if (authorId !== user.id) requirePermission(server, user, 'ManageMessages');
}

export const channelTableHandlers = {
  channelTable({ database, user, path }): ChannelTable {
    const { server, table } = getTableFor(database, user, path.channelId);
    // The spread also copies the stored rows, so `rows` has to follow it to replace them with the
    // version for clients.
    return {
      ...table,
      rowCount: table.rows.length,
      rows: table.rows.map(toRow),
      canAdd: isAllowed(server, user.id, 'SendMessages'),
      canModerate: isAllowed(server, user.id, 'ManageMessages'),
      canManage: isAllowed(server, user.id, 'ManageChannels'),
    };
  },

  configureChannelTable({ database, user, path, body }) {
    const place = getTableFor(database, user, path.channelId);
    requirePermission(place.server, user, 'ManageChannels');
    const { enabled, revision, maxRows, columns } = body(configCheck);
    // A missing revision counts as 0, which is what a table has before it is first configured.
    checkRevision(place.table.revision, revision ?? 0);
    checkConfig({ enabled, maxRows, columns }, place.table);
    // Runs only after all checks, so a refused configuration changes nothing. The rows aren't
    // touched and keep their own revisions.
    Object.assign(place.table, { enabled, maxRows, columns, revision: place.table.revision + 1 });
    sendTableChanged(database, place);
  },

  createTableRow({ database, user, path, body }) {
    const place = getTableFor(database, user, path.channelId);
    const { server, channel, table } = place;
    requirePermission(server, user, 'SendMessages');
    const given = body(record({ schemaRevision: revisionCheck, cells: anyCells }));
    // Cells are matched to columns by id, so they are only accepted from someone who has seen the
    // current columns.
    checkRevision(table.revision, given.schemaRevision);
    // With the usual limit of 200, the entry that would be the 201st is refused.
    if (table.rows.length >= table.maxRows) throw new Refusal(400, 'The table is full.');
    const row = createRow(user.id, checkCells(table, given.cells));
    table.rows.push(row);
    const readers = sendTableChanged(database, place);
    // Everyone who can view the server has already been told to fetch the table. This second
    // message announces the new entry, and leaves out its author and people who blocked the
    // author. Its title is the cell in the first column, or null if that is empty.
    database.hub.sendToPeople(
      readers.filter(id => id !== user.id && !getAccount(database, id).blocked.has(user.id)),
      'ChannelTableEntryAdded',
      {
        serverId: server.info.id,
        serverName: server.info.name,
        channelId: channel.id,
        channelName: channel.name,
        authorName: user.profile.displayName,
        entryTitle: row.cells[table.columns[0]?.id ?? ''] || null,
      },
    );
    return toRow(row);
  },

  updateTableRow({ database, user, path, body }) {
    const place = getTableFor(database, user, path.channelId);
    const { server, table } = place;
    const row = getRow(table, path.rowId);
    // Needed even for one's own entry, so people who may no longer post can't edit. Deleting one's
    // own entry doesn't require it.
    requirePermission(server, user, 'SendMessages');
    checkAuthor(place, user, row);
    const given = body(record({ schemaRevision: revisionCheck, revision: revisionCheck, cells: anyCells }));
    checkRevision(table.revision, given.schemaRevision);
    checkRevision(row.revision, given.revision);
    // The old cells are passed along so that unchanged values are accepted. If the check throws,
    // the entry keeps both its cells and its revision.
    row.cells = checkCells(table, given.cells, row.cells);
    row.revision += 1;
    sendTableChanged(database, place);
    return toRow(row);
  },

  deleteTableRow({ database, user, path, query }) {
    const place = getTableFor(database, user, path.channelId);
    const row = getRow(place.table, path.rowId);
    checkAuthor(place, user, row);
    checkRevision(row.revision, query.revision);
    // `row` was found in this same array and nothing is awaited in between, so `indexOf` can't
    // return -1, which would make `splice` remove the last entry.
    place.table.rows.splice(place.table.rows.indexOf(row), 1);
    sendTableChanged(database, place);
  },

  /** Doesn't change the revision, so that someone who is editing the entry can still save it. */
  setTableRowReaction({ database, user, path, body }) {
    const place = getTableFor(database, user, path.channelId);
    const row = getRow(place.table, path.rowId);
    const { emoji, selected } = body(record({ emoji: emojiCheck, selected: flag }));
    // Only adding a reaction needs the permission. People can take back their own as long as they
    // can read the channel.
    if (selected) requirePermission(place.server, user, 'AddReactions');
    // If the reaction was already as requested, viewers aren't told to fetch the table, and the
    // current list is returned all the same.
    if (setReaction(row.reactions, user.id, emoji, selected)) sendTableChanged(database, place);
    return reactionList(row.reactions);
  },
} satisfies Handlers<typeof channelTableEndpoints>;
