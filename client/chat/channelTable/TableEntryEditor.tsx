import { useState } from 'react';
import type { ChannelTable, TableColumn, TableRow } from '#contract/chat/channelTables.ts';
import { api } from '#core/requests/api.ts';
import { localToday } from '#core/text/format.ts';
import { useEdit } from '#parts/forms/useEdit.ts';
import { CheckBox } from '#ui/controls/CheckBox.tsx';
import { DateField } from '#ui/controls/dates/DateField.tsx';
import { Field, TextArea } from '#ui/controls/Field.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { TableForm } from './TableForm.tsx';
import styles from './table.module.css';

const MAX_TEXT_LENGTH = 1_000;

/** Numbers that can be saved. `1,234` is ambiguous, so it is rejected. */
const NUMBER = String.raw`\s*(?!-?[1-9]\d{0,2},\d{3}\s*$)-?\d*[.,]?\d+\s*`;

/** Turns `12,5` into `12.5`. */
const normalizeNumber = (number: string) => number.trim().replace(',', '.');

const RATINGS = ['1', '2', '3', '4', '5'];

type TableEntryEditorProps = {
  readonly channelId: string;
  /** The current table, even if it has changed since the editor opened. */
  readonly table: ChannelTable;
  /** The entry as it was when the editor opened. Absent for a new entry. */
  readonly row?: TableRow;
  onClose(): void;
  onSaved(): Promise<void>;
  onAdded?(rowId: string): void;
};

export function TableEntryEditor(props: TableEntryEditorProps) {
  const { channelId, table, row, onClose, onSaved, onAdded } = props;
  const [{ revision, columns }] = useState(table);
  const stored = Object.fromEntries(columns.map(({ id }) => [id, row?.cells[id] ?? '']));
  const { fields, edit } = useEdit<Record<string, string>>(stored);
  const cells = Object.fromEntries(
    columns.map(({ id, type }) => {
      const value = fields[id] ?? '';
      // Text from before the column became a number column must stay unchanged, or the server rejects it.
      return [id, type === 'number' && value !== stored[id] ? normalizeNumber(value) : value];
    }),
  );
  const current = table.rows.find(({ id }) => id === row?.id);
  const isStale = table.revision !== revision || current?.revision !== row?.revision;

  return (
    <TableForm
      title={row ? 'Edit entry' : 'Add entry'}
      submit="Save entry"
      staleText={
        isStale && 'This entry or its columns changed. Close and reopen the editor to use the latest version.'
      }
      save={async () => {
        const saved = await api.saveTableRow(channelId, revision ?? 0, cells, row);
        if (!row && saved) onAdded?.(saved.id);
        await onSaved();
      }}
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
  /** Height of a text field, in lines. */
  readonly rows: number;
  readonly value: string;
  /** True if the value is already saved. It then stays valid, even if the column's type has changed since. */
  readonly isStored: boolean;
  readonly disabled: boolean;
  onChange(value: string): void;
};

function CellField({
  column: { name, type, options },
  rows,
  value,
  isStored,
  disabled,
  onChange,
}: CellFieldProps) {
  switch (type) {
    case 'select':
    case 'rating': {
      const offered = type === 'rating' ? RATINGS : options.filter(option => option.trim());
      // An option that was removed from the column stays selected until the user chooses another one.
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
          onChange={isChecked => onChange(`${isChecked}`)}
        />
      );
    case 'date':
      return (
        <DateField label={name} value={value} today={localToday()} readOnly={disabled} onChange={onChange} />
      );
    case 'number':
      return (
        // Not `type="number"`: many browsers drop the comma, and `12,5` would become 125.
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
          rows={rows}
          maxLength={MAX_TEXT_LENGTH}
          value={value}
          readOnly={disabled}
          enterKeyHint={rows > 1 ? undefined : 'done'}
          onChange={({ currentTarget }) => onChange(currentTarget.value)}
          onKeyDown={event => {
            // A field with one row looks like a single-line input, so Enter submits. A line break would
            // scroll the text out of view.
            if (rows > 1 || event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return;
            event.preventDefault();
            event.currentTarget.form?.requestSubmit();
          }}
        />
      );
  }
}
