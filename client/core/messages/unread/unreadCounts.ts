import { oneAtATime } from '../../async.ts';
import { reuseIfEqual } from '../../records/equalRecords.ts';
import { isRefused } from '../../requests/failure.ts';

/** Number of unread messages in each chat (channel or direct conversation). */
export type UnreadByChat = Readonly<Record<string, number>>;

const withUnread = (unread: UnreadByChat, chatId: string, count: number): UnreadByChat =>
  (unread[chatId] ?? 0) === count ? unread : { ...unread, [chatId]: count };

/** Marks a chat as read up to a message, or as unread from that message on. */
export type ReadMark = { readonly messageId: number; readonly isUnread?: boolean };

/** Where a store keeps its counts, and how it notifies the server. */
type Source = {
  readonly get: () => UnreadByChat;
  readonly set: (unread: UnreadByChat) => void;
  readonly notifyServer: (chatId: string, mark: ReadMark) => Promise<void>;
  /** True if the newest messages of the chat are loaded and visible. */
  readonly isNewestVisible: (chatId: string) => boolean;
};

/**
 * Keeps a store's unread counts right while messages arrive and are read, and while the server sends its own counts. What
 * the user reads counts immediately, however long the server takes to confirm it.
 */
export function createUnreadCounts({ get, set, notifyServer, isNewestVisible }: Source) {
  /**
   * The last `ReadMark` of each chat, until the server has confirmed it. Before that, the server's counts
   * for these chats are wrong.
   */
  const pendingMarks = new Map<string, ReadMark>();
  /**
   * When each count was last set here. The server may have counted before or after that. Uses the page's own clock, because
   * changing the computer's time doesn't affect it.
   */
  const changedAt = new Map<string, number>();
  /** When a new message last raised each count. The server may also have counted older messages. */
  const addedAt = new Map<string, number>();
  /** The last message of each chat that this page has reported as read since the user opened the chat. */
  const sentUpTo = new Map<string, number>();
  /** Chats that the user has marked as unread, until they open something else. */
  const markedUnread = new Set<string>();

  function setCount(chatId: string, count: number): void {
    changedAt.set(chatId, performance.now());
    set(withUnread(get(), chatId, count));
  }

  // One request at a time: a visible chat is marked as read again with every message.
  const sendPendingMark = oneAtATime(async chatId => {
    const mark = pendingMarks.get(chatId);
    if (!mark) return;
    try {
      await notifyServer(chatId, mark);
    } catch (error) {
      // If the response was lost, the mark is sent again when the server's next counts arrive. A mark for everything isn't
      // sent again, because it would then include newer messages.
      if (!isRefused(error) && mark.messageId !== 0) return;
    }
    changedAt.set(chatId, performance.now());
    if (pendingMarks.get(chatId) === mark) pendingMarks.delete(chatId);
  });

  function sendMark(chatId: string, mark: ReadMark): Promise<void> {
    pendingMarks.set(chatId, mark);
    sentUpTo.set(chatId, mark.isUnread ? 0 : mark.messageId);
    return sendPendingMark(chatId);
  }

  function addUnread(chatId: string): void {
    addedAt.set(chatId, performance.now());
    set(withUnread(get(), chatId, (get()[chatId] ?? 0) + 1));
  }

  /** Marks the chat as read up to this message. 0 stands for everything. */
  async function markRead(chatId: string, messageId: number): Promise<void> {
    const isUnread = get()[chatId];
    markedUnread.delete(chatId);
    setCount(chatId, 0);
    // In an empty chat, the id is 0, which marks everything as read. It is only sent if something is unread, because a
    // delayed mark would include messages that have arrived since.
    if (messageId > (sentUpTo.get(chatId) ?? 0) || isUnread) await sendMark(chatId, { messageId });
  }

  return {
    addUnread,
    markRead,

    /**
     * Call this when the user opens the chat. The next mark is then sent in any case, because the chat may be unread only
     * on the server, for example if it is muted.
     */
    handleOpen: (chatId: string) => void sentUpTo.delete(chatId),

    /**
     * Call this when the user opens something else. From then on, returning to a chat marks it as read, even if the
     * user had marked it as unread.
     */
    releaseMarkedUnread: () => markedUnread.clear(),

    /** Marks the visible chat as read up to this message, unless the user has marked it as unread. */
    async markVisibleRead(chatId: string, messageId: number): Promise<void> {
      if (!markedUnread.has(chatId)) await markRead(chatId, messageId);
    },

    /**
     * Call this when a message or table entry arrives in the chat the user is looking at. It counts as unread if the user
     * has marked the chat as unread, or if the newest messages aren't visible.
     */
    async handleVisibleMessage(chatId: string, messageId: number): Promise<void> {
      if (markedUnread.has(chatId) || !isNewestVisible(chatId)) addUnread(chatId);
      else await sendMark(chatId, { messageId });
    },

    /** Counts `count` messages from this one on as unread again, until the user returns to the chat. */
    markUnread(chatId: string, messageId: number, count: number): Promise<void> {
      markedUnread.add(chatId);
      setCount(chatId, count);
      return sendMark(chatId, { messageId, isUnread: true });
    },

    /**
     * Applies the server's counts. `visible` is the chat the user is looking at, with its newest loaded message. Returns
     * false if some counts have changed here since the request. The server may or may not have included those changes, so
     * request the counts again.
     */
    applyServerCounts(
      counted: UnreadByChat,
      requestedAt: number,
      visible: { readonly id: string; readonly newest: number } | null,
    ): boolean {
      const current = get();
      const isSince = (times: ReadonlyMap<string, number>, id: string) => (times.get(id) ?? 0) >= requestedAt;
      const isChangedHere = (id: string) => pendingMarks.has(id) || isSince(changedAt, id);
      const uncertain = [...new Set([...pendingMarks.keys(), ...changedAt.keys(), ...addedAt.keys()])].filter(
        id => isChangedHere(id) || isSince(addedAt, id),
      );
      const merged = uncertain.map(id => [
        id,
        Math.max(current[id] ?? 0, isChangedHere(id) ? 0 : (counted[id] ?? 0)),
      ]);
      const counts: Record<string, number> = { ...counted, ...Object.fromEntries(merged) };
      // These chats were read on another device.
      for (const chatId of markedUnread) if (!counts[chatId]) markedUnread.delete(chatId);
      const isVisibleUnread = visible && counts[visible.id] && !markedUnread.has(visible.id);
      if (isVisibleUnread) counts[visible.id] = 0;
      set(reuseIfEqual(current, counts));
      // Only send a mark if the server may not know yet that this message was read. If it knows, the chat was marked as
      // unread on another device, or has new messages that haven't arrived here yet, and must stay unread.
      if (isVisibleUnread && visible.newest > (sentUpTo.get(visible.id) ?? 0))
        void sendMark(visible.id, { messageId: visible.newest });
      for (const chatId of pendingMarks.keys()) void sendPendingMark(chatId);
      return uncertain.length === 0;
    },
  };
}
