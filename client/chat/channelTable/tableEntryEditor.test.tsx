// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { intercept } from '#core/testing/page.ts';
import { eachOnPageOf, fieldOf, fill, onScreen, press, see, show } from '#core/testing/screen.ts';
import { newColumn } from './tableRules.ts';

eachOnPageOf('maya');

test('an entry whose answer was lost does not count as changed by someone else', async () => {
  const { api } = await import('#core/requests/api.ts');
  const porch = await api.createServer('Porch', '#3f8f6a');
  const { id: channelId } = await api.createChannel(porch.id, 'books', 'Text');
  const columns = [newColumn('Pages', 'number')];
  await api.configureChannelTable(channelId, { enabled: true, revision: 0, maxRows: 9, columns });
  const { revision } = await api.channelTable(channelId);
  const row = await api.saveTableRow(channelId, revision ?? 0, { [columns[0]?.id ?? '']: '10' });

  const { TableEntryEditor } = await import('./TableEntryEditor.tsx');
  const { useChannelTable } = await import('./useChannelTable.ts');
  const onClose = vi.fn();
  show(() => {
    const { table, reload } = useChannelTable(channelId);
    return table && <TableEntryEditor {...{ channelId, table, row, onClose }} onSaved={reload} />;
  });
  await fill('Pages', '12');
  const loseAnswer = async (send: () => Promise<Response>): Promise<Response> => {
    await send();
    throw new TypeError('Failed to fetch');
  };
  const table = `/api/channels/${channelId}/table/`;
  const lines = [table, `${table}rows/${row.id}`].map(path => intercept(path, loseAnswer));
  await press('Save entry');
  await see('Cannot reach');
  expect(onScreen()).not.toContain('changed');
  for (const line of lines) line.mockImplementation(send => send());
  // The table has not been reloaded yet.
  await press('Save entry');
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled(), 10_000);
});

test('Enter saves from the first text field, and the fields keep the focus while saving', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { TableEntryEditor } = await import('./TableEntryEditor.tsx');
  const columns = (['text', 'number', 'date'] as const).map(type => newColumn(type, type));
  const rights = { canAdd: true, canModerate: true, canManage: true };
  const table = { enabled: true, revision: 2, maxRows: 9, columns, rows: [], ...rights };
  const nothing = async () => undefined;
  vi.spyOn(api, 'saveTableRow').mockReturnValue(new Promise(() => undefined));
  show(() => <TableEntryEditor channelId="books" table={table} onSaved={nothing} onClose={nothing} />);
  await fill('text', 'Soup');
  const text = await fieldOf('text');
  text.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }));
  await see('Saving...');
  expect(document.querySelectorAll('[readonly]:not(:disabled)')).toHaveLength(columns.length);
});

test.each([
  ['12,5', '12.5'],
  ['0,125', '0.125'],
  // Rejected, because other people may calculate with the values.
  ['12 apples', null],
  ['1,234', null],
])('the number %s is saved as %s', async (typed, saved) => {
  const { api } = await import('#core/requests/api.ts');
  const { TableEntryEditor } = await import('./TableEntryEditor.tsx');
  const [price, former] = [newColumn('Price', 'number'), newColumn('Once a text', 'number')];
  const cells = { [price.id]: '', [former.id]: 'Fog\n' };
  const row = { id: 'soup', revision: 1, cells, authorId: '', createdAt: '', reactions: [] };
  const rights = { canAdd: true, canModerate: true, canManage: true };
  const table = { enabled: true, revision: 2, maxRows: 9, columns: [price, former], rows: [row], ...rights };
  const nothing = async () => undefined;
  const save = vi.spyOn(api, 'saveTableRow').mockResolvedValue(row);
  show(() => (
    <TableEntryEditor channelId="books" table={table} row={row} onSaved={nothing} onClose={nothing} />
  ));
  await fill('Price', typed);
  await press('Save entry');
  if (saved === null) await fill('Price', '7');
  if (saved === null) await press('Save entry');
  await vi.waitFor(() => expect(save).toHaveBeenCalled());
  expect(save.mock.calls[0]?.[2]).toEqual({ ...cells, [price.id]: saved ?? '7' });
});
