import { oneAtATime } from '../../async.ts';
import { notifyOtherWindows, subscribeOtherWindows } from '../../platform/otherWindows.ts';
import { reuseIfEqual } from '../../records/equalRecords.ts';
import { isRefused } from '../../requests/failure.ts';

/** Unread messages by channel or conversation. */
export type UnreadByChat = Readonly<Record<string, number>>;

export const withUnread = (unread: UnreadByChat, chatId: string, count: number): UnreadByChat =>
  (unread[chatId] ?? 0) === count ? unread : { ...unread, [chatId]: count };

/** A chat was read up to this message, or shall count as unread from it on. */
export type ReadMark = { readonly messageId: number; readonly isUnread?: boolean };

/** What a user's windows tell each other of one store's chats. */
export type ReadEventName = 'channelRead' | 'directRead';

/** Where a store keeps its counts, and how the server learns that a chat was read. */
type Source = {
  readonly news: ReadEventName;
  readonly get: () => UnreadByChat;
  readonly set: (unread: UnreadByChat) => void;
  readonly notifyServer: (chatId: string, mark: ReadMark) => Promise<void>;
  /** The newest messages of the chat are loaded and in view, so that nothing new is missing on screen. */
  readonly showsNewest: (chatId: string) => boolean;
};

/**
 * Keeps a store's unread counts right while messages arrive, are read, and the server counts as well. What was read is
 * noted at that moment, however long it takes until the server hears of it.
 */
export function createUnreadCounts({ news, get, set, notifyServer, showsNewest }: Source) {
  /** What the server has not confirmed yet. Until then its counts are wrong. */
  const marks = new Map<string, ReadMark>();
  /**
   * When each count last changed here: the server may have counted before that, or not. Times of the page's own clock,
   * since nobody puts that back.
   */
  const changedAt = new Map<string, number>();
  /** The same for a message that came: of what came before it, the server may know more. */
  const raisedAt = new Map<string, number>();
  /** Up to where the server has been told that a chat is read, since the user came to it. */
  const told = new Map<string, number>();
  /** Chats that were marked unread, until the user has left them. */
  const keptUnread = new Set<string>();

  function show(chatId: string, count: number): void {
    changedAt.set(chatId, performance.now());
    set(withUnread(get(), chatId, count));
  }

  // A chat that is on screen is read again with every message.
  const report = oneAtATime(async chatId => {
    const mark = marks.get(chatId);
    if (!mark) return;
    try {
      await notifyServer(chatId, mark);
    } catch (error) {
      // A mark whose answer was lost is sent again with the next count. Not "everything": that would include newer messages
      // by then.
      if (!isRefused(error) && mark.messageId !== 0) return;
    }
    changedAt.set(chatId, performance.now());
    if (marks.get(chatId) === mark) marks.delete(chatId);
  });

  function tell(chatId: string, mark: ReadMark): Promise<void> {
    marks.set(chatId, mark);
    told.set(chatId, mark.isUnread ? 0 : mark.messageId);
    notifyOtherWindows(news, { chatId, count: get()[chatId] ?? 0, isUnread: mark.isUnread === true });
    return report(chatId);
  }

  function raise(chatId: string): void {
    raisedAt.set(chatId, performance.now());
    set(withUnread(get(), chatId, (get()[chatId] ?? 0) + 1));
  }

  /** The user has seen the end of the chat. It is read up to this message; 0 stands for everything. */
  async function markSeen(chatId: string, messageId: number): Promise<void> {
    const isUnread = get()[chatId];
    keptUnread.delete(chatId);
    show(chatId, 0);
    // In an empty chat, a late "everything" would include messages that come meanwhile.
    if (messageId > (told.get(chatId) ?? 0) || isUnread) await tell(chatId, { messageId });
  }

  return {
    raise,
    markSeen,

    /** The user comes to the chat. It may be unread on the server only, as when it is muted: that is told anew. */
    comeTo: (chatId: string) => void told.delete(chatId),

    /** The user has opened something else: what they have marked unread is read when they come back to it. */
    leaveMarked: () => keptUnread.clear(),

    /** What another window of this browser has read is read here, and the server knows. Gives the function that ends it. */
    followWindows: () =>
      subscribeOtherWindows(news, ({ chatId, count, isUnread }) => {
        marks.delete(chatId);
        if (isUnread) keptUnread.add(chatId);
        else keptUnread.delete(chatId);
        show(chatId, count);
      }),

    /** The chat is on screen up to this message. What was marked unread there stays so. */
    async readOn(chatId: string, messageId: number): Promise<void> {
      if (!keptUnread.has(chatId)) await markSeen(chatId, messageId);
    },

    /** A message has arrived in the chat before the user's eyes. While others before it are missing, none is read. */
    async readAlong(chatId: string, messageId: number): Promise<void> {
      if (keptUnread.has(chatId) || !showsNewest(chatId)) raise(chatId);
      else await tell(chatId, { messageId });
    },

    /** From this message on, `count` messages that were read count again, until the user comes back to the chat. */
    markUnread(chatId: string, messageId: number, count: number): Promise<void> {
      keptUnread.add(chatId);
      show(chatId, count);
      return tell(chatId, { messageId, isUnread: true });
    },

    /**
     * Takes over the server's counts. `seen` is the chat before the user's eyes, and its newest loaded message. Gives
     * false when some of them have changed since the server was asked: it may have counted that or not, so it must be
     * asked again.
     */
    takeOver(
      counted: UnreadByChat,
      askedAt: number,
      seen: { readonly id: string; readonly newest: number } | null,
    ): boolean {
      const here = get();
      const isSince = (times: ReadonlyMap<string, number>, id: string) => (times.get(id) ?? 0) >= askedAt;
      const isOwn = (id: string) => marks.has(id) || isSince(changedAt, id);
      const unsure = [...new Set([...marks.keys(), ...changedAt.keys(), ...raisedAt.keys()])].filter(
        id => isOwn(id) || isSince(raisedAt, id),
      );
      const known = unsure.map(id => [id, Math.max(here[id] ?? 0, isOwn(id) ? 0 : (counted[id] ?? 0))]);
      const counts: Record<string, number> = { ...counted, ...Object.fromEntries(known) };
      // Read on another device.
      for (const chatId of keptUnread) if (!counts[chatId]) keptUnread.delete(chatId);
      const isUnseen = seen && counts[seen.id] && !keptUnread.has(seen.id);
      if (isUnseen) counts[seen.id] = 0;
      set(reuseIfEqual(here, counts));
      // What the server has been told already was marked unread on another device, or its messages are not here yet.
      if (isUnseen && seen.newest > (told.get(seen.id) ?? 0)) void tell(seen.id, { messageId: seen.newest });
      for (const chatId of marks.keys()) void report(chatId);
      return unsure.length === 0;
    },
  };
}
