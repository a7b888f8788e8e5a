/*
 * Builds the table of films for one channel of The Back Porch and stores it under that channel's
 * id. Each film becomes a row whose cells are keyed by the random ids of the columns, so the
 * columns have to be made first. The server, its `film-shelf` channel and all people named in the
 * list must already exist.
 */
import { randomUUID } from 'node:crypto';
import type { TableColumn } from '#contract/chat/channelTables.ts';
import type { Database } from '../database.ts';
import { createRow, createTable } from '../messages/channelTables.ts';
import { getAccountByName } from '../people/directory.ts';
import { getServerByName } from './servers.ts';

const DAY_MS = 24 * 3_600_000;

/** Title, status, rating, notes, the person who added it, and reactions. Oldest first. */
const FILMS: readonly (readonly [
  string,
  string,
  string,
  string,
  string,
  Readonly<Record<string, string>>?,
])[] = [
  [
    'The Keeper’s Lamp',
    'Planned',
    '',
    'Foggy. Bring tissues, say it is the fog.',
    'theo',
    { '🧡': 'maya noor ines sam', '🔦': 'kofi jonas' },
  ],
  [
    'Small Hours',
    'Finished',
    '5',
    'The clock. The brother. Eleven hours of Theo’s life.',
    'ines',
    { '⏰': 'theo sam maya' },
  ],
  [
    'Moth Hotel: The Series',
    'Watching',
    '4',
    'Episode three. Keep the lights dim enough.',
    'ada',
    { '🦋': 'noor priya' },
  ],
  [
    'Nine Letters to a Ferry',
    'Planned',
    '',
    'Old and black-and-white, as promised.',
    'kofi',
    { '⛴️': 'theo' },
  ],
  [
    'The Second Anchor',
    'Finished',
    '4',
    'There is a second anchor.',
    'theo',
    { '⚓': 'theo sam maya kofi ines', '😂': 'jonas ada noor' },
  ],
  [
    'Bread, a Biography',
    'Watching',
    '3',
    'Gerald is not allowed to see the ending.',
    'jonas',
    { '🍞': 'kofi ines maya theo' },
  ],
  ['Winter Gardeners', 'Dropped', '2', '', 'priya'],
  ['All the Cartoons', 'Planned', '', 'All of them.', 'theo', { '🎉': 'ada' }],
  [
    'The Fox at Ten Past Two',
    'Finished',
    '5',
    'Forty minutes of nodding. Perfect.',
    'ada',
    { '🦊': 'sam maya theo noor ines kofi' },
  ],
];

/**
 * The id is new on every run, so cells can only be matched through the column objects made in that
 * run.
 */
const column = (name: string, type: TableColumn['type'], options: readonly string[] = []): TableColumn => ({
  id: randomUUID(),
  name,
  type,
  options,
});

/** Fills the channel where the household keeps a table of movies. */
export function fillShelf(database: Database) {
  const channels = getServerByName(database, 'The Back Porch').channels.values();
  const shelf = [...channels].find(({ name }) => name === 'film-shelf');
  if (!shelf) throw new Error('The household has no film-shelf.');
  // The first four values of each film are in this same order. The options have to include every
  // status that `FILMS` uses.
  const columns = [
    column('Title', 'text'),
    column('Status', 'select', ['Planned', 'Watching', 'Finished', 'Dropped']),
    column('Rating', 'rating'),
    column('Notes', 'text'),
  ];
  const table = createTable({ enabled: true, revision: 1, columns });
  for (const [index, [title, status, rating, notes, by, reactions = {}]] of FILMS.entries()) {
    // Pairs each text with the column at the same place: for Small Hours, place 2 joins the id of
    // Rating with `5`.
    const cells = [title, status, rating, notes].map((text, place) => [columns[place]?.id, text]);
    // Keeps the list's order in time, one day apart: with nine films, the first was added nine
    // days ago and the last one day ago.
    const addedAt = new Date(Date.now() - (FILMS.length - index) * DAY_MS);
    const row = createRow(getAccountByName(database, by).id, Object.fromEntries(cells), addedAt);
    for (const [emoji, names] of Object.entries(reactions)) {
      // The names are separated by single spaces, and each becomes an account id. Winter Gardeners
      // has no reactions, so the empty default skips this loop.
      row.reactions.set(emoji, new Set(names.split(' ').map(name => getAccountByName(database, name).id)));
    }
    table.rows.push(row);
  }
  // Replaces any table that the channel already had.
  database.tables.set(shelf.id, table);
}
