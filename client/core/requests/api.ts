import type { TableCells, TableRow } from '#contract/chat/channelTables.ts';
import { endpoints } from '#contract/endpoints.ts';
import type { Opaque } from '#contract/opaque.ts';
import { makeApi } from './makeApi.ts';
import { sessionCalls } from './session/sessionCalls.ts';

const calls = makeApi(endpoints);

/**
 * Changes a row of a channel's table, or adds one if there is no `row`. The server checks the row's last known revision.
 */
const saveTableRow = (
  channelId: string,
  schemaRevision: Opaque,
  cells: TableCells,
  row?: Pick<TableRow, 'id' | 'revision'>,
): Promise<TableRow | undefined> =>
  row
    ? calls.updateTableRow(channelId, schemaRevision, cells, row)
    : calls.createTableRow(channelId, schemaRevision, cells);

/** The server's REST interface: one method for each endpoint, named after what it does. */
export const api = { ...calls, ...sessionCalls, saveTableRow };
