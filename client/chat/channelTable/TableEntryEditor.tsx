import { type ReactNode, useState } from 'react';
import type { ChannelTable, TableCells, TableColumn, TableRow } from '#contract/chat/channelTables.ts';
import { localToday } from '#core/format.ts';
import { api } from '#core/requests/api.ts';
import { makeOnce } from '#core/requests/makeOnce.ts';
import { useAuth } from '#core/session/auth.ts';
import { quoteOutdated } from '#parts/forms/quoteOutdated.tsx';
import { useEdit } from '#parts/forms/useEdit.ts';
import { CheckBox } from '#ui/controls/CheckBox.tsx';
import { DateField } from '#ui/controls/dates/DateField.tsx';
import { Field, TextArea } from '#ui/controls/Field.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { useFormIn } from '../drafts/useFormIn.ts';
import { TableForm } from './TableForm.tsx';
import styles from './table.module.css';

const LONGEST_TEXT = 1_000;

const holds = (row: TableRow, cells: TableCells) =>
  Object.entries(cells).every(([id, value]) => (row.cells[id] ?? '') === value);

/** Adds an entry. Another try after a lost answer adds no second one. */
const addRow = makeOnce((channelId: string, revision: ChannelTable['revision'], cells: TableCells) => ({
  list: async () => (await api.channelTable(channelId)).rows,
  isIt: row => row.authorId === useAuth.getState().user?.id && holds(row, cells),
  send: () => api.saveTableRow(channelId, revision ?? 0, cells),
}));

/** What is taken for a number. Not `1,234`: nobody knows what that means. */
const NUMBER = String.raw`\s*(?!-?[1-9]\d{0,2},\d{3}\s*$)-?\d*[.,]?\d+\s*`;

/** `12,5` is stored as `12.5`. */
const withPoint = (number: string) => number.trim().replace(',', '.');

const RATINGS = ['1', '2', '3', '4', '5'];

type TableEntryEditorProps = {
  readonly channelId: string;
  /** As it is by now. */
  readonly table: ChannelTable;
  /** As it was when the editor was opened. Absent for a new entry. */
  readonly row?: TableRow;
  onClose(): void;
  /** Loads the table again. */
  onSaved(): Promise<void>;
};

/** Where an entry is written. */
export function TableEntryEditor({ channelId, table, row, onClose, onSaved }: TableEntryEditorProps) {
  const [{ revision, columns }] = useState(table);
  const stored = Object.fromEntries(columns.map(({ id }) => [id, row?.cells[id] ?? '']));
  const texts = columns.filter(({ type }) => type === 'text').map(({ id }) => id);
  const key = `entry ${row?.id ?? 'to be'} of ${channelId}`;
  const { fields, outdated, discardOutdated, written, edit, reset, save } = useEdit<Record<string, string>>(
    key,
    stored,
    row ? texts : 'all',
  );
  useFormIn<Record<string, string>>({ kind: 'channel', id: channelId }, key, typed =>
    texts.map(id => typed[id]),
  );
  // A column may have gone since something was typed there.
  const cells = Object.fromEntries(
    columns.map(({ id, type }) => {
      const value = fields[id] ?? '';
      // What stood there before the column meant numbers stays as it is: only so does the server leave it there.
      return [id, type === 'number' && value !== stored[id] ? withPoint(value) : value];
    }),
  );
  const current = table.rows.find(({ id }) => id === row?.id);
  // Stored by an earlier press whose answer was lost, and not changed by somebody else.
  const isStored = current !== undefined && holds(current, cells);
  const isStale =
    !isStored && (table.revision !== revision || (row !== undefined && current?.revision !== row.revision));

  /** Done once the server holds it: else another try after a lost answer would be refused as somebody else's change. */
  const change = (before: TableRow) =>
    api.saveTableRow(channelId, revision ?? 0, cells, before).catch(async failure => {
      const now = await api.channelTable(channelId).catch(() => null);
      if (!now?.rows.some(one => one.id === before.id && holds(one, cells))) throw failure;
    });

  return (
    <TableForm
      title={row ? 'Edit entry' : 'Add entry'}
      deed={row ? 'Changing an entry' : 'Adding an entry'}
      submit="Save entry"
      staleText={
        isStale && 'This entry or its columns changed. Close and reopen the editor to use the latest version.'
      }
      save={() =>
        save(async () => {
          if (!row) await addRow(written, channelId, revision, cells);
          else if (!isStored) await change(row);
          await onSaved();
        })
      }
      forget={reset}
      reload={onSaved}
      onClose={onClose}
    >
      {isBusy => (
        <div className={styles.fields}>
          {columns.map((column, index) => (
            <CellField
              key={column.id}
              column={column}
              rows={index === 0 ? 1 : 3}
              hint={quoteOutdated(outdated[column.id], () => discardOutdated(column.id))}
              value={fields[column.id] ?? ''}
              isStored={fields[column.id] === stored[column.id]}
              disabled={isBusy}
              onChange={value => edit({ [column.id]: value })}
            />
          ))}
        </div>
      )}
    </TableForm>
  );
}

type CellFieldProps = {
  readonly column: TableColumn;
  /** How high a text is. */
  readonly rows: number;
  readonly hint: ReactNode;
  readonly value: string;
  /** It was there before, and may stay whatever its column means by now. */
  readonly isStored: boolean;
  readonly disabled: boolean;
  onChange(value: string): void;
};

function CellField({
  column: { name, type, options },
  rows,
  hint,
  value,
  isStored,
  disabled,
  onChange,
}: CellFieldProps) {
  switch (type) {
    case 'select':
    case 'rating': {
      const offered = type === 'rating' ? RATINGS : options.filter(option => option.trim());
      // What is no longer offered stays until something else is chosen.
      const choices = new Set([...offered, ...(value ? [value] : [])]);
      return (
        <Select
          label={name}
          value={value}
          disabled={disabled}
          onChange={onChange}
          choices={[
            { value: '', text: 'Not set' },
            ...[...choices].map(option => ({ value: option, text: option })),
          ]}
        />
      );
    }
    case 'checkbox':
      return (
        <CheckBox
          label={name}
          checked={value === 'true'}
          disabled={disabled}
          onChange={isTicked => onChange(`${isTicked}`)}
        />
      );
    case 'date':
      return (
        <DateField label={name} value={value} today={localToday()} readOnly={disabled} onChange={onChange} />
      );
    case 'number':
      return (
        // Not of the type `number`: many browsers leave a comma out, and `12,5` would become 125.
        <Field
          label={name}
          inputMode="decimal"
          pattern={isStored ? undefined : NUMBER}
          title="A number, such as 12.5"
          value={value}
          readOnly={disabled}
          onChange={({ currentTarget }) => onChange(currentTarget.value)}
        />
      );
    case 'text':
      return (
        <TextArea
          className={styles.wide}
          label={name}
          hint={hint}
          rows={rows}
          maxLength={LONGEST_TEXT}
          value={value}
          readOnly={disabled}
          enterKeyHint={rows > 1 ? undefined : 'done'}
          onChange={({ currentTarget }) => onChange(currentTarget.value)}
          onKeyDown={event => {
            // One line high, it looks like a field of one line: a line break would push out of sight what was written.
            if (rows > 1 || event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return;
            event.preventDefault();
            event.currentTarget.form?.requestSubmit();
          }}
        />
      );
  }
}
