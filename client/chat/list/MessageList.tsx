import {
  memo,
  type Ref,
  useDeferredValue,
  useImperativeHandle,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';
import { flushSync } from 'react-dom';
import { ignoreFailure } from '#core/async.ts';
import type { Message } from '#core/messages/conversation.ts';
import { countsAsUnread } from '#core/messages/unread/countsAsUnread.ts';
import { useToday } from '#core/time/useClock.ts';
import { useDelayedFlag } from '#core/time/useDelayedFlag.ts';
import { useConversation, useConversationAppearance } from '../conversationContext.ts';
import type { MessageHandlers } from '../message/MessageRow.tsx';
import type { People, Reader } from '../people.ts';
import { ReceiptTracker } from '../receipts/ListReceipts.tsx';
import { type DealFilter, DealTabs, dealCounts, isShown } from './DealTabs.tsx';
import { isPlayingIn, useFarBelow } from './history/useFarBelow.ts';
import { useHistory } from './history/useHistory.ts';
import { ListedMessage } from './ListedMessage.tsx';
import { ListHead } from './ListHead.tsx';
import styles from './list.module.css';
import { RowTools } from './RowTools.tsx';
import { findFirstUnread } from './scroll/findFirstUnread.ts';
import { jumpTo } from './scroll/jumpTo.ts';
import type { ScrollKeeper } from './scroll/keepScroll.ts';
import { useScroll } from './scroll/useScroll.ts';

export type MessageListHandle = {
  /** Scrolls to the newest message, and to those that arrive afterwards. */
  goToEnd(): void;
  /** Scrolls the list when the mouse wheel turns over something in front of it. */
  wheel(turn: Pick<WheelEvent, 'deltaY'>): void;
  /** Shows a message, however old. Returns an error message if it can't be shown. */
  jumpTo(messageId: number): Promise<string | null>;
  /** Shows a message that is about to be edited. Doesn't scroll if it is already in view. */
  reveal(messageId: number): Promise<void>;
};

/** Unread messages count as missed after this time. Before that, they may just have been read in another window. */
export const MISSED_AFTER_MS = 2_000;

type MessageListProps = {
  readonly ref: Ref<MessageListHandle>;
  readonly people: People;
  readonly reader: Reader;
  readonly editingId: number | null;
  readonly on: MessageHandlers;
  /** Called with true when the list has scrolled to its starting point: the first unread message, or the end. */
  onOpened(isOpened: boolean): void;
  /** Called with true while new messages scroll into view automatically. */
  onFollow(follows: boolean): void;
};

export const MessageList = memo(function MessageList(props: MessageListProps) {
  const { ref, reader, editingId, on, onOpened, onFollow } = props;
  const conversation = useConversation();
  const appearance = useConversationAppearance();
  const list = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const [filter, setFilter] = useState<DealFilter>('all');
  const keeper = useRef<ScrollKeeper>(null);
  const findFirstUnreadIn = (loaded: readonly Message[]) =>
    findFirstUnread(loaded, conversation.unread(), countsAsUnread);
  // Old rows are dropped while the user is at the end, but not while a message is being edited or something is playing.
  const history = useHistory(conversation, {
    isAtEnd: () =>
      editingId === null &&
      keeper.current?.isAtEnd() === true &&
      !(content.current && isPlayingIn(content.current)),
    findFirstUnread: findFirstUnreadIn,
  });
  const { messages, isOpened, isComplete } = history;
  const isUnread = useSyncExternalStore(conversation.subscribe, () => conversation.unread() > 0);
  const isMissed = useDelayedFlag(isUnread, MISSED_AFTER_MS);
  // A changed name can affect every row. Deferred, so that typing stays fast.
  const people = useDeferredValue(props.people);

  const today = useToday();

  const showOlder = () => {
    keeper.current?.hold();
    ignoreFailure(history.showOlder(), 'the line above the messages offers to try again');
  };
  const lineId = useScroll(
    {
      keeper,
      list,
      content,
      onOpened,
      onFollow,
      onNearTop: () => {
        if (history.state === 'ready' && !isComplete) showOlder();
      },
      onShort: history.fill,
    },
    {
      newestId: messages.at(-1)?.id ?? 0,
      connected: history.connected,
      isUnreadKnown: history.isUnreadKnown,
      isCaughtUp: history.isCaughtUp,
      isEditing: editingId !== null,
      isMissed,
      findFirstUnread: () => findFirstUnreadIn(conversation.state().messages),
    },
  );
  const loadMessage: typeof history.fetch = async (messageId, isWanted) => {
    await history.fetch(messageId, isWanted);
    const wanted = conversation.state().messages.find(({ id }) => id === messageId);
    // Turn off the filter for deals if it hides the message.
    if (wanted) {
      flushSync(() => {
        setFilter(chosen => (isShown(wanted, chosen) ? chosen : 'all'));
        restoreRows(messageId);
      });
    }
  };
  useImperativeHandle(ref, () => ({
    goToEnd: () => keeper.current?.goToEnd(),
    wheel: ({ deltaY }) => list.current?.scrollBy({ top: deltaY, behavior: 'instant' }),
    jumpTo: async messageId => (keeper.current ? jumpTo(messageId, keeper.current, loadMessage) : null),
    async reveal(messageId) {
      const row = keeper.current?.find(messageId);
      if (row) row.scrollIntoView({ block: 'nearest' });
      else if (keeper.current) await jumpTo(messageId, keeper.current, loadMessage);
    },
  }));

  const shown = filter === 'all' ? messages : messages.filter(message => isShown(message, filter));

  const { gap, restoreRows } = useFarBelow({ keeper, list, content, messages: shown });
  const rows = (from: number, to?: number) =>
    shown
      .slice(from, to)
      .map((message, at) => (
        <ListedMessage
          key={message.id}
          message={message}
          previous={shown[from + at - 1]}
          hasUnreadLine={message.id === lineId}
          editing={message.id === editingId}
          isNewestOwn={message === newestOwn}
          today={today}
          people={people}
          reader={reader}
          on={on}
        />
      ));

  const newestOwn = shown.findLast(({ authorId, systemType }) => authorId === reader.id && !systemType);

  return (
    <>
      <ReceiptTracker list={list} messages={shown} readerId={reader.id} isForced={appearance.isSideChat} />
      <DealTabs counts={dealCounts(conversation.state().messages)} value={filter} onChange={setFilter} />
      <RowTools
        ref={list}
        className={`messages scroll ${styles.list}`}
        aria-label={`Messages in ${appearance.name}`}
        tabIndex={0}
        firstId={isOpened ? (messages[0]?.id ?? 0) : null}
        people={people}
        readerId={reader.id}
        editingId={editingId}
        on={on}
      >
        <div ref={content} className={styles.content}>
          <ListHead isEmpty={messages.length === 0} history={history} onLoadOlder={showOlder} />
          {messages.length > 0 && shown.length === 0 && (
            <p className={styles.empty}>No deals in this category right now.</p>
          )}
          {gap
            ? [
                ...rows(0, gap.above),
                <div key="gap" ref={gap.place} style={{ height: gap.height }} />,
                ...rows(gap.below),
              ]
            : rows(0)}
        </div>
      </RowTools>
    </>
  );
});
