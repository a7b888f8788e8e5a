/*
 * Collects direct conversations and text channels as destinations, lets the user select several,
 * and sends to them one after another in the order of selection. `useDestinations` supplies the
 * full list, the search narrows only what is shown, and `DestinationList` reports which row was
 * toggled. The selection is a list of keys, which `send` looks up in the full list. Each success
 * removes its key from the selection, so a failure leaves the failed destination and those after
 * it selected for a retry. The dialog closes itself once a run gets through the whole selection.
 */
import { Check, File, Hash, Image, X } from 'lucide-react';
import { type KeyboardEvent, useMemo, useRef, useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { openDm, useConversations } from '#core/messages/conversations.ts';
import { getDirectConversation } from '#core/messages/directConversation.ts';
import type { ScreenProps } from '#core/navigation/screens.ts';
import { useFriends } from '#core/people/friends.ts';
import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { api } from '#core/requests/api.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { loadList, useServerLists } from '#core/servers/serverLists.ts';
import { useServers } from '#core/servers/servers.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { getItemForKey } from '#ui/layers/focus/menuKeys.ts';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import { getWordInitials } from '#ui/people/initials.ts';
import { useStableOrder } from '#ui/rows/useStableOrder.ts';
import { type ForwardDestination, filterDestinations, getForwardDestinations } from './destinations.ts';
import styles from './forward.module.css';
import { getPreviewText } from './forwardSource.ts';

type ForwardDialogProps = ScreenProps['forward'];

/**
 * Shared by all renders, so that its identity doesn't change. A new `[]` on each render would make
 * the memo in `useDestinations` rebuild the list every time.
 */
const NOBODY: readonly never[] = [];
const CHOOSE_ANOTHER = "This channel is a table and doesn't show messages. Choose another destination.";
const NOT_SENT = 'Could not send. Please try again.';

/** All possible destinations, kept up to date while the dialog is open. */
function useDestinations(isShare: boolean) {
  const conversations = useConversations();
  const allFriends = useFriends();
  // Only sharing offers friends without a conversation. When a message is forwarded, people come
  // from the existing conversations alone.
  const friends = isShare ? allFriends : NOBODY;
  const servers = useServers(state => state.servers);
  const byServer = useServerLists(state => state.byServer);
  // The joined ids serve as the key, so it changes as soon as a server is added or removed.
  const { error } = useLoaded(servers.map(({ id }) => id).join(), {
    async load() {
      await Promise.all(servers.map(({ id }) => loadList(id, 'channels')));
      // Reads the store again, because `byServer` from the render is older than the lists that
      // were just loaded.
      const lists = useServerLists.getState().byServer;
      // Checks the store instead of relying on `loadList` to throw. An empty list of channels
      // counts as loaded, and so does having no servers at all.
      if (!servers.every(({ id }) => lists[id]?.channels)) throw new Error('Could not load server channels.');
      return true;
    },
  });
  const latest = useMemo(
    () =>
      getForwardDestinations({
        conversations,
        friends,
        servers,
        // Undefined until the list of that server is loaded. The server then adds no rows, and its
        // channels appear when `byServer` changes.
        getChannels: serverId => byServer[serverId]?.channels,
      }),
    [conversations, friends, servers, byServer],
  );
  // Conversations change their order when messages arrive. Rows that are already shown keep their
  // place, so that the user doesn't click the wrong one, and new rows go to the end.
  return { all: useStableOrder(latest), error };
}

/** Forwards a message to any number of destinations. With `onShare`, it shares something else, such as a title in Watch. */
export default function ForwardDialog({ source, onShare, onClose }: ForwardDialogProps) {
  const { all, error: loadError } = useDestinations(onShare !== undefined);
  const [typed, setTyped] = useState('');
  /** Keys of the selected destinations, in the order of selection. */
  const [chosen, setChosen] = useState<readonly string[]>([]);
  const [comment, setComment] = useState('');
  /**
   * Comments that were posted although the message itself was refused, as in slowmode, by destination. A retry doesn't
   * post them again.
   */
  const [postedComments] = useState(() => new Map<string, string>());
  const { busy, error, run } = useAction();

  // Must filter the latest state, not `chosen`, because `send` calls this several times from the
  // same render. With a and b selected, filtering `chosen` would leave b after the first call, but
  // bring a back after the second.
  const deselect = (key: string) => setChosen(others => others.filter(other => other !== key));

  const sendTo = async (destination: ForwardDestination) => {
    // Comes first, so that a table gets neither a comment nor a message.
    if (await isTable(destination)) throw new Error(CHOOSE_ANOTHER);
    const { key, kind } = destination;
    const id = await getConversationId(destination);
    const text = comment.trim();
    // The callback receives the comment too and takes over from here. `postedComments` is only
    // used for forwarded messages.
    if (onShare) return onShare(kind, id, text);
    const conversation = getConversation(destination, id);
    // If the forward to a channel was refused after the comment "Hi", the map holds "Hi" for its
    // key and a retry skips this block. If the user changes the comment before the retry, the
    // texts differ and the new one is posted.
    if (text && postedComments.get(key) !== text) {
      await conversation.send(text);
      // Set only after `send` has succeeded, so a comment that failed is tried again.
      postedComments.set(key, text);
    }
    await conversation.forward(source.content, source.attachment, source.authorName);
    // The message has arrived, so the comment is forgotten. Otherwise the same comment would be
    // left out if the user selected this destination again while the dialog is open.
    postedComments.delete(key);
  };
  const send = async () => {
    if (chosen.length === 0) return;
    // Anything thrown in the callback ends the loop, so later destinations are not tried and stay
    // selected.
    const isSent = await run({ errorText: NOT_SENT }, async () => {
      // Goes through the selection as it was when sending started. Calling `deselect` in the loop
      // therefore doesn't skip any entries.
      for (const key of chosen) {
        // Searches `all`, not the filtered rows, so a selected destination is also reached while
        // the search hides it.
        const destination = all.find(one => one.key === key);
        if (!destination) {
          // Without this, the missing destination would stay selected with no row to deselect it,
          // and each retry would fail here again.
          deselect(key);
          throw new Error('A selected destination is no longer available. Choose another destination.');
        }
        // With several destinations, the text has to say which one failed, as in "garden: Slowmode
        // is on." With a single one, the original failure is passed on unchanged.
        await sendTo(destination).catch(failure => {
          throw chosen.length > 1
            ? new Error(`${destination.name}: ${getFailureText(failure, NOT_SENT)}`)
            : failure;
        });
        // Deselect the destination, so that a retry only sends to the others.
        deselect(key);
      }
    });
    if (isSent) onClose();
  };

  const count = chosen.length;
  const Glyph = source.isImage ? Image : File;
  // An error from sending takes precedence over one from loading the channels, which is only shown
  // when sharing.
  const problem = error || (onShare && loadError);
  return (
    <Dialog
      title={onShare ? 'Share Watch' : 'Forward To'}
      label={onShare ? 'Share Watch' : 'Forward message'}
      end={
        <IconButton label="Close" disabled={busy} onClick={onClose}>
          <X />
        </IconButton>
      }
      busy={busy}
      // Don't focus the search field on phones, because the keyboard would cover most of the list.
      startsAtTop={!hasOwnKeyboard()}
      onClose={onClose}
      onSubmit={send}
      actions={
        <div className={styles.foot}>
          <div className={styles.what}>
            <Glyph />
            <span>
              <small>{onShare ? 'Sharing Watch' : 'Forwarding message'}</small>
              <b className="truncate">{getPreviewText(source)}</b>
            </span>
          </div>
          {problem && <OutcomeLine isError text={problem} />}
          <div className={styles.send}>
            <Field
              enterKeyHint="send"
              aria-label="Add an optional message"
              placeholder="Add an optional message…"
              maxLength={2_000}
              autoComplete="off"
              value={comment}
              readOnly={busy}
              onChange={({ currentTarget }) => setComment(currentTarget.value)}
            />
            <Button type="submit" kind="primary" disabled={count === 0} busy={busy && 'Sending…'}>
              Send{count > 0 && ` (${count})`}
            </Button>
          </div>
        </div>
      }
    >
      <p className={styles.lead}>Select where you want to share this message.</p>
      <SearchField
        label="Search"
        value={typed}
        onChange={setTyped}
        // Enter must not send while the user is searching.
        onKeyDown={event => event.key === 'Enter' && event.preventDefault()}
      />
      <DestinationList
        shown={filterDestinations(all, typed)}
        chosen={chosen}
        onToggle={({ key }) => {
          // `send` works with the selection from its start, so changes made in the meantime would
          // not be respected.
          if (busy) return;
          if (chosen.includes(key)) deselect(key);
          else setChosen([...chosen, key]);
        }}
      />
    </Dialog>
  );
}

/** Returns the id of the channel or conversation. Starts a conversation with a friend if there is none yet. */
const getConversationId = async (destination: ForwardDestination): Promise<string> =>
  destination.kind === 'channel' ? destination.id : (destination.id ?? openDm(destination.person.id));

/**
 * True if the destination is a table. The lists of channels don't show that, so this asks the server. If the request fails,
 * the channel counts as a chat.
 */
const isTable = async ({ kind, id }: ForwardDestination): Promise<boolean> =>
  kind === 'channel' &&
  api.channelTable(id).then(
    ({ enabled }) => enabled,
    () => false,
  );

/**
 * Takes the id separately, because `destination.id` is still null for a friend whose conversation
 * was only just opened.
 */
const getConversation = (destination: ForwardDestination, id: string): Conversation =>
  destination.kind === 'channel' ? getChannelConversation(id) : getDirectConversation(id);

type DestinationListProps = {
  readonly shown: readonly ForwardDestination[];
  readonly chosen: readonly string[];
  onToggle(destination: ForwardDestination): void;
};

/** A list with one tab stop. The arrow keys move through it. */
function DestinationList({ shown, chosen, onToggle }: DestinationListProps) {
  const list = useRef<HTMLDivElement>(null);
  // Key of the row that had the focus last. A key still fits when rows are filtered or added,
  // unlike an index.
  const [current, setCurrent] = useState('');
  // Falls back to the first row if the current one is filtered out or nothing had the focus yet.
  // Otherwise no row would have `tabIndex` 0 and the Tab key would skip all of them.
  const tabStop = shown.some(({ key }) => key === current) ? current : shown[0]?.key;
  const moveFocus = (event: KeyboardEvent) => {
    const index = shown.findIndex(({ key }) => key === tabStop);
    const next = getItemForKey(
      event.key,
      shown.map(({ name }) => name),
      index,
    );
    // The key doesn't move the focus, so it keeps its normal effect, such as Enter toggling the
    // row.
    if (next === undefined) return;
    event.preventDefault();
    // Relies on the rows being the only buttons in the list, in the same order as `shown`.
    // Focusing a row triggers its `onFocus`, which also makes it the tab stop.
    list.current?.querySelectorAll('button')[next]?.focus();
  };
  // Has to stay below the hooks, because React needs the same hooks to run on each render.
  if (shown.length === 0) return <p className={`dim ${styles.none}`}>No destinations found.</p>;
  return (
    <div
      ref={list}
      className={`scroll ${styles.list}`}
      role="listbox"
      aria-multiselectable="true"
      aria-label="Destinations"
      tabIndex={-1}
      onKeyDown={moveFocus}
    >
      {shown.map(destination => {
        const { key, name, sub } = destination;
        const isChosen = chosen.includes(key);
        return (
          <button
            key={key}
            type="button"
            role="option"
            aria-selected={isChosen}
            tabIndex={key === tabStop ? 0 : -1}
            className={styles.destination}
            onFocus={() => setCurrent(key)}
            onClick={() => onToggle(destination)}
          >
            {destination.kind === 'dm' ? (
              <Avatar {...getAvatarProps(destination.person)} name={getWordInitials(name)} size={36} />
            ) : (
              <span className={styles.hash}>
                <Hash />
              </span>
            )}
            <span className="grow">
              <b className="truncate">{name}</b>
              <small className="truncate">{sub}</small>
            </span>
            {isChosen && <Check />}
          </button>
        );
      })}
    </div>
  );
}
