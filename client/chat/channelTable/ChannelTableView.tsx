/*
 * Shows a channel as a table of entries instead of messages, with search, sorting, and dialogs to
 * add, edit and delete. The rows come from `table`; nothing is changed locally. After a change
 * `refresh` is called, and the new rows arrive through the props. `getVisibleRows` then picks and
 * orders what is shown. The view also publishes the table's kind and size for the channel's header
 * and marks the channel as read.
 */
import { Pencil, Plus, Trash2 } from 'lucide-react';
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { ChannelTable, TableRow } from '#contract/chat/channelTables.ts';
import { useAction } from '#core/actions/useAction.ts';
import { useChat } from '#core/messages/chat.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { api } from '#core/requests/api.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { ConfirmDialog } from '#ui/layers/ConfirmDialog.tsx';
import { useFocusHandover } from '#ui/layers/focus/focusNear.ts';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import { initials } from '#ui/people/initials.ts';
import { type Column, Table } from '#ui/rows/table/Table.tsx';
import type { ChannelChatProps } from '../ChannelChat.tsx';
import { TableCell } from './TableCell.tsx';
import { TableEntryEditor } from './TableEntryEditor.tsx';
import { TableRowReactions } from './TableRowReactions.tsx';
import styles from './table.module.css';
import { useTableMeta } from './tableMeta.ts';
import { getVisibleRows, tableKindOf } from './tableRules.ts';

/**
 * Made once, since creating a formatter is costly compared with using it; `undefined` selects the
 * reader's own locale.
 */
const addedAt = new Intl.DateTimeFormat(undefined, { dateStyle: 'medium', timeStyle: 'short' });

type ChannelTableViewProps = ChannelChatProps & {
  readonly table: ChannelTable;
  refresh(): Promise<void>;
};

/**
 * One value for all three dialogs, so no two can be open together. Editing and deleting can't be
 * opened without a row, and adding has none.
 */
type Open = { readonly dialog: 'edit' | 'delete'; readonly row: TableRow } | { readonly dialog: 'add' };

export default function ChannelTableView(props: ChannelTableViewProps) {
  const { table, channel, currentUser, usersById, refresh } = props;
  // `canAdd` governs editing as well as adding. A row's buttons also require its author or a
  // moderator, so somebody who may no longer add can still delete their own entries. A full table
  // only disables the add button.
  const { columns, rows, maxRows, canAdd, canModerate } = table;
  const [query, setQuery] = useState('');
  const [chosenSorting, setChosenSorting] = useState('');
  const [open, setOpen] = useState<Open | null>(null);
  const close = () => setOpen(null);
  /** The id of a new entry that hasn't been scrolled to yet. */
  const [newId, setNewId] = useState<string>();
  // Used as a ref on the new row's buttons, so it runs once that row is really on the page,
  // however long the refresh takes. React also calls it with null when the element goes. Clearing
  // the id keeps later renders from scrolling there again.
  const scrollToNew = (part: Element | null) => {
    if (!part) return;
    part.scrollIntoView({ block: 'center' });
    setNewId(undefined);
  };
  // Clear the sorting if its column has been deleted.
  const sortBy = columns.some(({ id }) => id === chosenSorting) ? chosenSorting : '';

  // Takes the focus from the message field, which was shown until the channel's type was known.
  const view = useRef<HTMLElement>(null);
  useFocusHandover(view, true);

  const kind = tableKindOf(columns);
  // Counts all entries and not the ones found by a search, because it is compared with `maxRows`
  // and shown in the header.
  const count = rows.length;
  // Updates the channel's header in the same frame as the table.
  useLayoutEffect(() => {
    useTableMeta.setState({ [channel.id]: { kind, count } });
    // Runs when the view closes and also before each update, so an old channel's entry doesn't
    // stay behind after a switch to another one.
    return () => useTableMeta.setState({ [channel.id]: undefined });
  }, [channel.id, kind, count]);

  // Seeing the table counts as reading the channel, because no messages are shown here.
  useEffect(() => useChat.getState().markEndVisible(channel.id), [channel.id]);

  const shown = useMemo(() => {
    // Binds the people, so the rules can ask for an author's name by row. That is why a changed
    // name or user has to recompute the rows.
    const getAuthor = ({ authorId }: TableRow) => getAuthorName(authorId, { currentUser, usersById });
    return getVisibleRows(rows, { columns, query, sortBy, getAuthorName: getAuthor });
  }, [rows, columns, query, sortBy, currentUser, usersById]);

  // The table's own columns come first, followed by two fixed ones. Only the former are offered
  // for sorting.
  const shownColumns: readonly Column<TableRow>[] = [
    ...columns.map(column => ({
      id: column.id,
      title: column.name,
      // Cells are stored by column id, and a row may have none for a column, for example one added
      // later; it then shows as empty.
      cell: ({ cells }: TableRow) => <TableCell column={column} value={cells[column.id] ?? ''} />,
    })),
    {
      id: 'reactions',
      title: 'Reactions',
      cell: row => (
        <TableRowReactions
          channelId={channel.id}
          row={row}
          currentUserId={currentUser.id}
          usersById={usersById}
        />
      ),
    },
    {
      id: 'author',
      title: 'Added by',
      cell: row => <AddedBy row={row} currentUser={currentUser} usersById={usersById} />,
    },
  ];
  // Split so that the type checker can see there is at least one column. The two fixed columns
  // make sure of that even when the table has none of its own.
  const [first, ...others] = shownColumns;
  return (
    <section ref={view} className={styles.view} aria-label={`Table of #${channel.name}`}>
      <div className={styles.tools}>
        <span className={styles.count}>
          {count} / {maxRows} entries
        </span>
        <SearchField label="Search entries" value={query} onChange={setQuery} className={styles.search} />
        <Select
          size="small"
          className={styles.sort}
          aria-label="Sort entries"
          value={sortBy}
          onChange={setChosenSorting}
          choices={[
            { value: '', text: 'Oldest first' },
            ...columns.map(({ id, name }) => ({ value: id, text: `${name}: ascending` })),
          ]}
        />
        {canAdd && (
          <Button
            kind="primary"
            className={styles.new}
            disabled={count >= maxRows}
            onClick={() => setOpen({ dialog: 'add' })}
          >
            <Plus /> Add entry
          </Button>
        )}
      </div>
      <div className={`scroll ${styles.table}`}>
        {first && (
          <Table
            label={`Entries of #${channel.name}`}
            columns={[first, ...others]}
            rows={shown}
            getId={({ id }) => id}
            empty={<EmptyHint emoji="🗂️" text={query.trim() ? 'No matching entries.' : 'No entries yet.'} />}
            actions={row =>
              (row.authorId === currentUser.id || canModerate) && (
                <span className={styles.actions} ref={row.id === newId ? scrollToNew : undefined}>
                  {canAdd && (
                    <IconButton label="Edit entry" onClick={() => setOpen({ dialog: 'edit', row })}>
                      <Pencil className="icon-small" />
                    </IconButton>
                  )}
                  <IconButton label="Delete entry" onClick={() => setOpen({ dialog: 'delete', row })}>
                    <Trash2 className="icon-small" />
                  </IconButton>
                </span>
              )
            }
          />
        )}
      </div>
      {open && open.dialog !== 'delete' && (
        <TableEntryEditor
          channelId={channel.id}
          table={table}
          row={open.dialog === 'edit' ? open.row : undefined}
          onClose={close}
          onSaved={refresh}
          onAdded={setNewId}
        />
      )}
      {open?.dialog === 'delete' && (
        <DeleteEntry channelId={channel.id} row={open.row} onDeleted={refresh} onClose={close} />
      )}
    </section>
  );
}

type PeopleProps = Pick<ChannelChatProps, 'currentUser' | 'usersById'>;

function getAuthorName(authorId: string, { currentUser, usersById }: PeopleProps): string {
  // The reader's own name comes from the session and doesn't depend on the map. Anybody missing
  // from the map is shown as a former member.
  const author = authorId === currentUser.id ? currentUser : usersById.get(authorId);
  return author?.displayName ?? 'Former member';
}

type AddedByProps = PeopleProps & {
  readonly row: TableRow;
};

function AddedBy({ row: { authorId, createdAt }, ...persons }: AddedByProps) {
  // May be undefined for somebody who has left; the avatar then has only initials, without a
  // picture or colour.
  const author = persons.usersById.get(authorId);
  const name = getAuthorName(authorId, persons);
  return (
    <span className={styles.author} data-tip={addedAt.format(new Date(createdAt))}>
      <Avatar
        name={initials(name, 1) || '?'}
        src={author?.avatarUrl && getMediaUrl(author.avatarUrl)}
        color={author?.accentColor}
        size={24}
      />
      {name}
    </span>
  );
}

type DeleteEntryProps = {
  readonly channelId: string;
  readonly row: TableRow;
  onDeleted(): Promise<void>;
  onClose(): void;
};

function DeleteEntry({ channelId, row, onDeleted, onClose }: DeleteEntryProps) {
  // `busy` and `error` both go to the dialog, so a failure is shown where the button was pressed.
  const { busy, error, run } = useAction();
  const remove = async () => {
    // Deleting and refreshing are one action, so the dialog stays busy until the rows have been
    // fetched again and the deleted entry doesn't show behind a closed dialog. An error in either
    // step counts as a failure.
    const isRemoved = await run({ errorText: 'Something went wrong.' }, async () => {
      await api.deleteTableRow(channelId, row);
      await onDeleted();
    });
    // After a failure the dialog stays open with the error, ready for another try.
    if (isRemoved) onClose();
  };
  return (
    <ConfirmDialog
      title="Delete entry?"
      confirm="Delete entry"
      danger
      busy={busy && 'Delete entry'}
      error={error}
      onConfirm={remove}
      onClose={onClose}
    >
      This entry will be permanently deleted.
    </ConfirmDialog>
  );
}
