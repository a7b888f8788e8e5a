/*
 * Edits a draft of a channel's table configuration and saves it as a whole. The draft starts from
 * the table as it was on opening and keeps that revision, so a newer table makes the form stale
 * instead of being overwritten. The column rows keep no state of their own: they pass a changed
 * column up, and the editor puts it into the draft's list. The surrounding form runs the save,
 * shows errors and closes after a success.
 */
import { Plus, Trash2 } from 'lucide-react';
import { useState } from 'react';
import {
  type ChannelTable,
  TABLE_COLUMN_TYPES,
  type TableColumn,
  type TableColumnType,
  type TableConfig,
} from '#contract/chat/channelTables.ts';
import { api } from '#core/requests/api.ts';
import { useEdit } from '#parts/forms/useEdit.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field, TextArea } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { NumberField } from '#ui/controls/NumberField.tsx';
import { TableForm } from '../TableForm.tsx';
import { createColumn, type TableKind, tableKindOf, watchlistColumns } from '../tableRules.ts';
import styles from './type.module.css';

const MAX_COLUMNS = 12;
/**
 * Upper end of the entry limit. The lower end is the number of saved entries, but at least 1: with
 * 120 entries, the limit can be 120 to 500.
 */
const MAX_ROWS = 500;
/**
 * Also serves as a marker: a column row with exactly this name takes the focus and selects its
 * text. Renaming the column ends that.
 */
const NEW_COLUMN_NAME = 'New column';

/**
 * `text` becomes `Text`. Only `select` has a label that differs from its type.
 */
const TYPES = TABLE_COLUMN_TYPES.map(type => ({
  value: type,
  text: type === 'select' ? 'Dropdown' : type.charAt(0).toUpperCase() + type.slice(1),
}));

/**
 * Holds functions instead of lists, so that each choice of a template creates columns with new
 * ids.
 */
const TEMPLATES: Readonly<Record<TableKind, () => readonly TableColumn[]>> = {
  Watchlist: watchlistColumns,
  Custom: () => [createColumn('Name')],
};

type ChannelTypeEditorProps = {
  readonly channelId: string;
  /** The current table, even if it has changed since the editor opened. */
  readonly table: ChannelTable;
  onClose(): void;
  onSaved(): Promise<void>;
};

/** Switches a channel between chat and table, and edits the table's columns. */
export function ChannelTypeEditor({ channelId, table, onClose, onSaved }: ChannelTypeEditorProps) {
  // Set once, so a table that is reloaded while the editor is open doesn't replace the user's
  // input. A table without columns starts with the watchlist. Those columns get random ids, which
  // serve as keys of the rows, so creating them on each render would remount the fields.
  const [stored] = useState<TableConfig>(() => ({
    enabled: table.enabled,
    revision: table.revision,
    maxRows: table.maxRows,
    columns: table.columns.length > 0 ? table.columns : watchlistColumns(),
  }));
  const { fields: config, edit } = useEdit(stored);
  const { enabled, revision, maxRows, columns } = config;
  // Only the starting columns decide this. Renaming a column later doesn't change the selected
  // template.
  const [template, setTemplate] = useState(() => tableKindOf(columns));
  // Counts in the current table, not in the draft, so entries added in the meantime still raise
  // the lowest limit and lock the columns. The loaded rows are counted only if the table has no
  // `rowCount`.
  const savedRows = table.rowCount ?? table.rows.length;

  const setColumns = (changed: readonly TableColumn[]) => edit({ columns: changed });
  return (
    <TableForm
      title="Channel type"
      wide
      submit="Save changes"
      staleText={
        table.revision !== revision && 'Settings changed. Close and reopen this dialog before saving.'
      }
      save={async () => {
        // Sends the columns and the limit even if the type is now chat, so they are not lost by
        // switching. The revision in the draft is the one from opening. If this call rejects, the
        // reload below is skipped and the form stays open with the error.
        await api.configureChannelTable(channelId, config);
        await onSaved();
      }}
      reload={onSaved}
      onClose={onClose}
    >
      {isBusy => (
        <>
          <div className={styles.pair}>
            <Select
              label="Channel type"
              value={enabled ? 'table' : 'chat'}
              disabled={isBusy}
              onChange={type => edit({ enabled: type === 'table' })}
              choices={[
                { value: 'chat', text: 'Chat' },
                { value: 'table', text: 'Table' },
              ]}
            />
            {enabled && (
              <NumberField
                label="Entry limit"
                value={maxRows}
                min={Math.max(1, savedRows)}
                max={MAX_ROWS}
                readOnly={isBusy}
                onChange={limit => edit({ maxRows: limit })}
              />
            )}
          </div>
          <p className="hint">
            Everyone opens this channel in the selected mode. Changing the type keeps existing messages and
            table entries.
          </p>
          {enabled && (
            <>
              {!revision && (
                <Select
                  label="Table template"
                  value={template}
                  disabled={isBusy}
                  onChange={chosen => {
                    setTemplate(chosen);
                    // Replaces the whole list, including columns the user has already edited. The
                    // choice is offered only while the draft has no revision.
                    setColumns(TEMPLATES[chosen]());
                  }}
                  choices={[
                    { value: 'Watchlist', text: 'Watchlist' },
                    { value: 'Custom', text: 'Custom' },
                  ]}
                />
              )}
              <section>
                <h3 className="heading">
                  Columns ({columns.length} / {MAX_COLUMNS})
                </h3>
                <ol className={styles.columns}>
                  {columns.map((column, index) => (
                    <ColumnRow
                      key={column.id}
                      column={column}
                      place={index + 1}
                      isInUse={savedRows > 0}
                      isOnly={columns.length === 1}
                      disabled={isBusy}
                      onChange={changed => setColumns(columns.map(one => (one === column ? changed : one)))}
                      onRemove={() => setColumns(columns.filter(one => one !== column))}
                    />
                  ))}
                </ol>
                <Button
                  size="small"
                  disabled={isBusy || columns.length >= MAX_COLUMNS}
                  onClick={() => setColumns([...columns, createColumn(NEW_COLUMN_NAME)])}
                >
                  <Plus className="icon-small" /> Add column
                </Button>
              </section>
            </>
          )}
        </>
      )}
    </TableForm>
  );
}

type ColumnRowProps = {
  readonly column: TableColumn;
  /** Position in the list, starting at 1. */
  readonly place: number;
  /** True if the table has entries. Its columns can't be removed then. */
  readonly isInUse: boolean;
  /**
   * True if no other column is left. It can't be removed then, so the list never becomes empty
   * here.
   */
  readonly isOnly: boolean;
  readonly disabled: boolean;
  /**
   * Receives the complete column with its change. The id must stay the same, because it is the key
   * of this row and the cells of the entries are stored under it.
   */
  onChange(column: TableColumn): void;
  onRemove(): void;
};

/**
 * Edits one column without keeping a copy: each input builds a new column from the current one and
 * passes it up. The options appear only for a dropdown and are edited as text with one option per
 * line, so empty lines stay in the list while the user types.
 */
function ColumnRow({ column, place, isInUse, isOnly, disabled, onChange, onRemove }: ColumnRowProps) {
  const { name, type, options } = column;
  const setType = (chosen: TableColumnType) => {
    // Choosing the same type again keeps the options.
    if (chosen === type) return;
    // Only dropdowns have options. Changing a dropdown to text drops its list, and changing it
    // back starts again with these two, not with the earlier ones.
    onChange({ ...column, type: chosen, options: chosen === 'select' ? ['Planned', 'Finished'] : [] });
  };
  return (
    <li>
      <span className={styles.place}>{place}</span>
      <Field
        aria-label={`Column ${place} name`}
        autoFocus={name === NEW_COLUMN_NAME}
        onFocus={({ target }) => target.value === NEW_COLUMN_NAME && target.select()}
        required
        maxLength={40}
        readOnly={disabled}
        value={name}
        onChange={({ currentTarget }) => onChange({ ...column, name: currentTarget.value })}
      />
      <Select
        aria-label={`Column ${place} type`}
        value={type}
        disabled={disabled}
        onChange={setType}
        choices={TYPES}
      />
      <span data-tip={isInUse ? 'Columns with saved entries cannot be removed' : 'Remove column'}>
        <IconButton
          label={`Remove column ${place}`}
          data-tip={undefined}
          disabled={disabled || isOnly || isInUse}
          onClick={onRemove}
        >
          <Trash2 />
        </IconButton>
      </span>
      {type === 'select' && (
        <TextArea
          className={styles.options}
          label="Options (one per line)"
          rows={Math.min(Math.max(options.length, 3), 8)}
          required
          readOnly={disabled}
          value={options.join('\n')}
          onChange={({ currentTarget }) => onChange({ ...column, options: currentTarget.value.split('\n') })}
        />
      )}
    </li>
  );
}
