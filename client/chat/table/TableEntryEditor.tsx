/*
 * Shows a dialog with a field for each column, to add or edit one table entry. The columns and the
 * table's revision are fixed when it opens, and the cells stay in local state as text until they
 * are saved. The `table` prop may change meanwhile, and comparing it with the fixed values decides
 * whether saving is still possible. A successful save loads the table again and then closes the
 * dialog, while a failure keeps it open with what was entered.
 */
import { X } from 'lucide-react';
import { useState } from 'react';
import type { ChannelTable, TableColumn, TableRow } from '#contract/talk/channelTables.ts';
import { errorText } from '#core/errorText.ts';
import { api } from '#core/requests/api.ts';
import { Button } from '#ui/controls/Button.tsx';
import { CheckBox } from '#ui/controls/CheckBox.tsx';
import { DateField } from '#ui/controls/dates/DateField.tsx';
import { Field, TextArea } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import styles from './table.module.css';

/**
 * In characters. Applies to columns of type `text` only.
 */
const LONGEST_TEXT = 1_000;
const RATINGS = ['1', '2', '3', '4', '5'];

interface TableEntryEditorProps {
  readonly channelId: string;
  /** As it is by now. */
  readonly table: ChannelTable;
  /** As it was when the editor was opened. Absent for a new entry. */
  readonly row?: TableRow;
  onClose(): void;
  /** Loads the table again. */
  onSaved(): Promise<void>;
}

/** Where an entry is written. */
export function TableEntryEditor({ channelId, table, row, onClose, onSaved }: TableEntryEditorProps) {
  // State without a setter keeps the first value, so the fields and the revision sent still belong
  // together after the table is loaded again.
  const [{ revision, columns }] = useState(table);
  // Each column gets a string, empty if the row has no value for it or the entry is new.
  const [cells, setCells] = useState(() =>
    Object.fromEntries(columns.map(({ id }) => [id, row?.cells[id] ?? ''])),
  );
  const [isBusy, setBusy] = useState(false);
  const [error, setError] = useState('');
  const current = table.rows.find(({ id }) => id === row?.id);
  // An entry deleted meanwhile is stale too, because `current` is then undefined. A new entry has
  // no row, so only the table's revision counts.
  const isStale = table.revision !== revision || (row !== undefined && current?.revision !== row.revision);

  const save = async () => {
    // Without a revision there is nothing to save against, so nothing is sent.
    if (!revision || isStale) return;
    setBusy(true);
    setError('');
    try {
      await api.saveTableRow(channelId, revision, cells, row);
      // The reloaded row can differ from the opened one and so make the editor stale. It stays
      // busy until it closes, which keeps the warning hidden.
      await onSaved();
      onClose();
    } catch (failure) {
      setError(errorText(failure));
      setBusy(false);
      // It may tell that somebody else was faster.
      void onSaved();
    }
  };
  return (
    <Dialog
      title={row ? 'Edit entry' : 'Add entry'}
      busy={isBusy}
      end={
        <IconButton label="Close" disabled={isBusy} onClick={onClose}>
          <X />
        </IconButton>
      }
      actions={
        <>
          <Button kind="quiet" disabled={isBusy} onClick={onClose}>
            Cancel
          </Button>
          <Button type="submit" kind="primary" disabled={isStale && !isBusy} busy={isBusy && 'Saving...'}>
            Save entry
          </Button>
        </>
      }
      onSubmit={save}
      onClose={onClose}
    >
      <div className={styles.fields}>
        {columns.map((column, index) => (
          <CellField
            key={column.id}
            column={column}
            rows={index === 0 ? 1 : 3}
            value={cells[column.id] ?? ''}
            disabled={isBusy}
            onChange={value => setCells({ ...cells, [column.id]: value })}
          />
        ))}
      </div>
      {isStale && !isBusy && (
        <p className="hint err" role="alert">
          This entry or its columns changed. Close and reopen the editor to use the latest version.
        </p>
      )}
      {error && (
        <p className="hint err" role="alert">
          {error}
        </p>
      )}
    </Dialog>
  );
}

interface CellFieldProps {
  readonly column: TableColumn;
  /** How high a text is. */
  readonly rows: number;
  readonly value: string;
  readonly disabled: boolean;
  onChange(value: string): void;
}

/**
 * Values go in and out as strings for every column type, so the editor can keep all cells in one
 * record.
 */
function CellField({ column: { name, type, options }, rows, value, disabled, onChange }: CellFieldProps) {
  switch (type) {
    case 'select':
    case 'rating': {
      // Blank options are dropped, because the empty value already means "Not set". With options
      // A, blank and B and the value C, the choices are A, B and C.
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
    // Anything but 'true' is shown unticked, including the empty value of a new entry. Unticking
    // stores 'false', not an empty string.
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
      return <DateField label={name} value={value} disabled={disabled} onChange={onChange} />;
    // The number stays text, and `step="any"` lets the browser accept decimals.
    case 'number':
      return (
        <Field
          label={name}
          type="number"
          step="any"
          value={value}
          disabled={disabled}
          onChange={({ currentTarget }) => onChange(currentTarget.value)}
        />
      );
    case 'text':
      return (
        <TextArea
          className={styles.wide}
          label={name}
          rows={rows}
          maxLength={LONGEST_TEXT}
          value={value}
          disabled={disabled}
          onChange={({ currentTarget }) => onChange(currentTarget.value)}
        />
      );
  }
}
