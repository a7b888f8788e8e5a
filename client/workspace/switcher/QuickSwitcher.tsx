/*
 * Shows a dialog with a search field above a list of conversations and text channels, and goes to
 * the one the user picks. The items are built from the stores, held in a steady order, filtered by
 * the query and drawn as rows. The field keeps the focus all the time: arrow keys and the pointer
 * move the same selected index, and Enter and a click both end in `open`. That index points into
 * the filtered list, not into all items, so it goes back to 0 when the query changes.
 */
import { Search } from 'lucide-react';
import { type KeyboardEvent, useEffect, useId, useMemo, useRef, useState } from 'react';
import { useChat } from '#core/messages/chat.ts';
import { useConversations } from '#core/messages/conversations.ts';
import { useSocial } from '#core/messages/social.ts';
import { navigateTo } from '#core/navigation/goTo.ts';
import { loadList, useServerLists } from '#core/servers/serverLists.ts';
import { useServers } from '#core/servers/servers.ts';
import { Field } from '#ui/controls/Field.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { useStableOrder } from '#ui/rows/useStableOrder.ts';
import { useScrollIntoView } from '#ui/useScrollIntoView.ts';
import { closeOverlays } from '../closeOverlays.ts';
import styles from './switcher.module.css';
import { findItems, getSwitcherItems, type SwitcherItem } from './switcherItems.ts';

/**
 * Unread counts of channels and conversations live in two stores. They are merged into one record
 * by id; if an id were in both, the count from `useSocial` would win.
 */
const getUnreadCounts = () => ({ ...useChat.getState().unread, ...useSocial.getState().unread });

/**
 * Returns every conversation and text channel. The order doesn't change while the switcher is open, even if
 * messages arrive or are read.
 */
function useSwitcherItems(): readonly SwitcherItem[] {
  // React calls the function for the first render only, so the counts stay as they were on
  // opening. With live counts, `findItems` would sort the rows anew whenever a message arrives or
  // is read.
  const [unread] = useState(getUnreadCounts);
  const conversations = useConversations();
  const servers = useServers(state => state.servers);
  const lists = useServerLists(state => state.byServer);
  // Load the channel lists that failed to load earlier.
  useEffect(() => {
    // Not awaited: the items are built from the lists that the store holds by now, and built again
    // when `byServer` changes.
    for (const { id } of servers) void loadList(id, 'channels');
  }, [servers]);
  const latest = useMemo(
    () => getSwitcherItems({ conversations, servers, lists, unread }),
    [conversations, servers, lists, unread],
  );
  // Frozen counts aren't enough, because the conversations themselves can change places when a
  // message arrives.
  return useStableOrder(latest);
}

/** Opens a conversation or channel by a few letters of its name. */
export function QuickSwitcher({ onClose }: { onClose(): void }) {
  const places = useSwitcherItems();
  const [query, setQuery] = useState('');
  const [selected, setSelected] = useState(0);
  const listId = useId();
  const found = useMemo(() => findItems(places, query), [places, query]);
  // The focus never moves to a row, so the field names the highlighted one by this id in
  // `aria-activedescendant`.
  const getRowId = (index: number) => `${listId}-${index}`;

  // Closes the switcher and then the overlays before it navigates, so that nothing covers the
  // place the user goes to.
  const open = ({ target }: SwitcherItem) => {
    onClose();
    closeOverlays();
    navigateTo(target);
  };
  // While an input method is composing, Enter confirms the composed text and must not open a row.
  // Keys that aren't handled return early, so typing works as usual.
  const onKeyDown = (event: KeyboardEvent) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    // Stops at both ends instead of wrapping around. With 3 rows, ArrowDown at index 2 gives
    // min(2, 3) = 2. Without rows the upper limit is -1, and the outer `max` lifts it to 0.
    if (step) setSelected(Math.max(0, Math.min(found.length - 1, selected + step)));
    else if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
    else if (found[selected]) open(found[selected]);
    // Also reached by Enter if nothing matches. For the arrows, it keeps the caret from jumping
    // within the text.
    event.preventDefault();
  };
  return (
    <Dialog title="Quick switcher" className={styles.switcher} onClose={onClose}>
      <Field
        autoFocus
        role="combobox"
        aria-label="Where would you like to go?"
        aria-expanded={found.length > 0}
        aria-controls={listId}
        aria-activedescendant={found.length > 0 ? getRowId(selected) : undefined}
        placeholder="Where would you like to go?"
        autoComplete="off"
        spellCheck={false}
        enterKeyHint="go"
        icon={<Search className="icon-small" />}
        value={query}
        onChange={event => {
          setQuery(event.target.value);
          setSelected(0);
        }}
        onKeyDown={onKeyDown}
      />
      <div
        id={listId}
        role="listbox"
        aria-label="Channels and direct messages"
        className={`scroll ${styles.list}`}
      >
        {found.map((item, index) => (
          <Row
            key={item.key}
            id={getRowId(index)}
            item={item}
            isSelected={index === selected}
            onPoint={() => setSelected(index)}
            onOpen={() => open(item)}
          />
        ))}
        {found.length === 0 && <p className={styles.nothing}>Nothing matches “{query}”.</p>}
      </div>
      <p className={styles.keys}>
        <kbd>↑</kbd> <kbd>↓</kbd> to move · <kbd>Enter</kbd> to open · <kbd>Esc</kbd> to close
      </p>
    </Dialog>
  );
}

type RowProps = {
  id: string;
  item: SwitcherItem;
  isSelected: boolean;
  /**
   * Called when the pointer moves over a row that isn't selected yet.
   */
  onPoint(): void;
  onOpen(): void;
};

/**
 * Scrolls into view when it becomes selected, so the highlight stays visible while the arrow keys
 * move through a long list. Cancelling the mouse press keeps the focus in the field; without that,
 * the keys would stop working after a press on a row. Counts above 99 are shown as 99+, but the
 * label for screen readers has the exact number.
 */
function Row({ id, item: { kind, label, detail, unread }, isSelected, onPoint, onOpen }: RowProps) {
  const row = useRef<HTMLDivElement>(null);
  useScrollIntoView(row, isSelected);
  return (
    // The text field keeps the focus and handles the keys.
    // biome-ignore lint/a11y/useKeyWithClickEvents: see above
    <div
      ref={row}
      id={id}
      role="option"
      tabIndex={-1}
      aria-selected={isSelected}
      className={styles.row}
      onPointerMove={isSelected ? undefined : onPoint}
      onMouseDown={event => event.preventDefault()}
      onClick={onOpen}
    >
      <i aria-hidden="true">{kind === 'dm' ? '@' : '#'}</i>
      <b className="truncate">{label}</b>
      <small className="grow truncate">{detail}</small>
      {unread > 0 && (
        <span className="count" role="img" aria-label={`${unread} unread`}>
          {unread > 99 ? '99+' : unread}
        </span>
      )}
    </div>
  );
}
