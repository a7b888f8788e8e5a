// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { click, fill, findField, openPageForEach, render, waitForText } from '#core/testing/screen.ts';
import { createColumn } from './tableRules.ts';

openPageForEach('maya');

test('Enter in a text field saves the entry, and its fields are read-only while saving', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { TableEntryEditor } = await import('./TableEntryEditor.tsx');
  // These are types whose fields become read-only during a save. Dropdowns and checkboxes are
  // disabled instead, so adding one here would break the count at the end.
  const columns = (['text', 'number', 'date'] as const).map(type => createColumn(type, type));
  const rights = { canAdd: true, canModerate: true, canManage: true };
  const table = { enabled: true, revision: 2, maxRows: 9, columns, rows: [], ...rights };
  const nothing = async () => undefined;
  // This promise never settles, which keeps the form in its saving state while the fields are
  // checked.
  vi.spyOn(api, 'saveTableRow').mockReturnValue(new Promise(() => undefined));
  render(() => <TableEntryEditor channelId="books" table={table} onSaved={nothing} onClose={nothing} />);
  await fill('text', 'Soup');
  const text = await findField('text');
  // The text column comes first, so its field has one row and Enter submits. The event must bubble
  // to reach React's listener at the root, and must be cancelable for `preventDefault` to have an
  // effect.
  text.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }));
  await waitForText('Saving...');
  expect(document.querySelectorAll('[readonly]:not(:disabled)')).toHaveLength(columns.length);
});

test('closes after adding an entry, even if the response of the server is empty', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { TableEntryEditor } = await import('./TableEntryEditor.tsx');
  const rights = { canAdd: true, canModerate: true, canManage: true };
  const table = {
    enabled: true,
    revision: 2,
    maxRows: 9,
    columns: [createColumn('Title')],
    rows: [],
    ...rights,
  };
  // Without a saved entry there is no id to report as added, but the save still counts as a
  // success and the form closes.
  vi.spyOn(api, 'saveTableRow').mockResolvedValue(undefined);
  const onClose = vi.fn();
  render(() => (
    <TableEntryEditor channelId="books" table={table} onSaved={async () => undefined} onClose={onClose} />
  ));
  await fill('Title', 'Soup');
  await click('Save entry');
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
});

test.each([
  ['12,5', '12.5'],
  ['0,125', '0.125'],
  // Only numbers are accepted, because other people may calculate with the values.
  ['12 apples', null],
  ['1,234', null],
])('entering %s in a number column saves %s (null: rejected)', async (typed, saved) => {
  const { api } = await import('#core/requests/api.ts');
  const { TableEntryEditor } = await import('./TableEntryEditor.tsx');
  // The second column stands for one that used to hold text. Its cell `Fog` with a line break is
  // no number, yet it must neither block the form nor change on the way to the server, because the
  // user hasn't touched it.
  const [price, former] = [createColumn('Price', 'number'), createColumn('Once a text', 'number')];
  const cells = { [price.id]: '', [former.id]: 'Fog\n' };
  const row = { id: 'soup', revision: 1, cells, authorId: '', createdAt: '', reactions: [] };
  const rights = { canAdd: true, canModerate: true, canManage: true };
  const table = { enabled: true, revision: 2, maxRows: 9, columns: [price, former], rows: [row], ...rights };
  const nothing = async () => undefined;
  const save = vi.spyOn(api, 'saveTableRow').mockResolvedValue(row);
  render(() => (
    <TableEntryEditor channelId="books" table={table} row={row} onSaved={nothing} onClose={nothing} />
  ));
  await fill('Price', typed);
  await click('Save entry');
  // The field's pattern should have stopped the first attempt, so a valid 7 is entered and saved
  // instead. If the rejected text had been sent after all, it would be in the first recorded call,
  // and the comparison below would fail.
  if (saved === null) await fill('Price', '7');
  if (saved === null) await click('Save entry');
  await vi.waitFor(() => expect(save).toHaveBeenCalled());
  // The third argument holds the cells. Comparing all of them also checks the untouched one.
  expect(save.mock.calls[0]?.[2]).toEqual({ ...cells, [price.id]: saved ?? '7' });
});
