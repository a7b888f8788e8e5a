/*
 * Tests a channel's table over HTTP: who may change what, how outdated revisions are refused, and
 * what happens to cells when their column changes. All tests use the same `film-shelf` table on
 * one server and leave their changes behind. Each therefore reads the table again at its start,
 * because an earlier configuration has raised its revision. Maya acts as the manager, and Sam as a
 * member who can add entries but not configure the table.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { ChannelTable } from '#contract/chat/channelTables.ts';
import type { Channel, Server } from '#contract/places/servers.ts';
import { type LocalServer, startLocalServer } from '../server.ts';
import { type Person, signIn } from '../testPerson.ts';

let server: LocalServer;
let maya: Person;
let sam: Person;
let channels: readonly Channel[];

/**
 * Ends in a slash so that tests can append `rows`. It needs `channels`, so it only works after the
 * setup has run.
 */
const pathOf = (name: string) => `/api/channels/${channels.find(one => one.name === name)?.id}/table/`;
const tableOf = async (name: string): Promise<ChannelTable> => (await maya.request('GET', pathOf(name))).body;

beforeAll(async () => {
  server = await startLocalServer({ demo: true });
  [maya, sam] = await Promise.all([signIn(server, 'maya'), signIn(server, 'sam')]);
  const servers: readonly Server[] = (await maya.request('GET', '/api/servers')).body;
  const porch = servers.find(({ name }) => name === 'The Back Porch');
  channels = (await maya.request('GET', `/api/servers/${porch?.id}/channels`)).body;
});
afterAll(() => server.close());

test('rejects the slower of two changes to one entry, and does not count reactions as changes', async () => {
  const path = pathOf('film-shelf');
  // The table and its entries have separate revisions. `schemaRevision` is the table's, and
  // `row.revision` below belongs to one entry.
  const { revision: schemaRevision, columns, rows } = await tableOf('film-shelf');
  const cells = { [columns[0]?.id ?? '']: 'Soup, the movie' };
  const received = maya.next('ChannelTableEntryAdded');
  const { body: row } = await sam.request('POST', `${path}rows`, { schemaRevision, cells });
  expect(await received).toMatchObject({ authorName: 'Sam', entryTitle: 'Soup, the movie' });

  const reaction = { emoji: '🍲', selected: true };
  expect((await sam.request('PUT', `${path}rows/${row.id}/reactions`, reaction)).body).toHaveLength(1);
  // Uses the revision from before the reaction. Maya's change succeeds with it, which shows that
  // the reaction didn't count.
  const change = { schemaRevision, revision: row.revision, cells };
  expect((await maya.request('PUT', `${path}rows/${row.id}`, change)).status).toBe(200);
  // The entry started at revision 1 and Maya's change made it 2. Sam's change and his first
  // deletion still name 1 and get a 409; the second deletion names 2 and succeeds.
  expect((await sam.request('PUT', `${path}rows/${row.id}`, change)).status).toBe(409);
  expect((await sam.request('DELETE', `${path}rows/${row.id}?revision=${row.revision}`)).status).toBe(409);
  expect((await sam.request('DELETE', `${path}rows/${row.id}?revision=${row.revision + 1}`)).status).toBe(
    204,
  );

  // An entry from the demo data that isn't Sam's. Its revision is current, so the 403 comes from
  // the authorship alone.
  const [theirs] = rows;
  const change2 = { schemaRevision, revision: theirs?.revision, cells };
  expect((await sam.request('PUT', `${path}rows/${theirs?.id}`, change2)).status).toBe(403);
});

test('only managers can change the columns, and no column can be removed while there are entries', async () => {
  const { enabled, revision, maxRows, columns, canManage } = await tableOf('film-shelf');
  expect(canManage).toBe(true);
  // Always sends the revision that was read at the start. Refused changes don't raise it, so the
  // first accepted one still fits.
  const configure = async (person: Person, change: object) => {
    const config = { enabled, revision, maxRows, columns, ...change };
    return (await person.request('PUT', pathOf('film-shelf'), config)).status;
  };
  expect(await configure(sam, {})).toBe(403);
  expect(await configure(maya, { columns: columns.slice(1) })).toBe(400);
  // The table holds more than three entries, and the limit can't go below the number of entries.
  expect(await configure(maya, { maxRows: 3 })).toBe(400);
  expect(await configure(maya, { enabled: false })).toBe(204);
  // Disabling the table raised its revision, so the same number is now outdated.
  expect(await configure(maya, { enabled: true })).toBe(409);
  expect((await maya.request('GET', pathOf('Fireplace'))).status).toBe(404);
});

test('an entry can still be changed after a column got a new type', async () => {
  const path = pathOf('film-shelf');
  const { columns, rows, ...table } = await tableOf('film-shelf');
  // Turns the fourth column into a number column, although its cells hold text.
  const changed = columns.map((column, index) => (index === 3 ? { ...column, type: 'number' } : column));
  await maya.request('PUT', path, { ...table, columns: changed });
  const { revision: schemaRevision } = await tableOf('film-shelf');
  // Keeps using the entry's first revision. Neither configuring the table nor a refused change
  // raises it, so the second call is still accepted.
  const change = async (cells: object) =>
    (
      await maya.request('PUT', `${path}rows/${rows[0]?.id}`, {
        schemaRevision,
        revision: rows[0]?.revision,
        cells,
      })
    ).status;
  const [title = '', notes = ''] = [columns[0]?.id, columns[3]?.id];
  // New text doesn't fit a number column. The next line sends the old text unchanged, which is
  // allowed, and changes only the title.
  expect(await change({ ...rows[0]?.cells, [notes]: 'Another fog' })).toBe(400);
  expect(await change({ ...rows[0]?.cells, [title]: 'Lamp' })).toBe(200);
});
