import { ignoreFailure, oneAtATime } from '../async.ts';
import { keepEqual } from '../sameRecords.ts';

/** Unread messages by channel or conversation. */
export type UnreadByChat = Readonly<Record<string, number>>;

export const withUnread = (unread: UnreadByChat, chatId: string, count: number): UnreadByChat =>
  (unread[chatId] ?? 0) === count ? unread : { ...unread, [chatId]: count };

/** Where a store keeps its counts, and how the server learns that a chat was read. */
type Source = {
  readonly get: () => UnreadByChat;
  readonly set: (unread: UnreadByChat) => void;
  readonly tellServer: (chatId: string) => Promise<void>;
};

/** Keeps a store's unread counts right while messages arrive, are read, and the server counts as well. */
export function unreadCounts({ get, set, tellServer }: Source) {
  // Times of the page's own clock: only their order counts, and nobody puts that clock back.
  /** When the server learned what was read in each chat; infinite until it has. Its counts from before are wrong. */
  const toldAt = new Map<string, number>();
  /** When something last arrived in each chat: the server may have counted before that. */
  const arrivedAt = new Map<string, number>();
  // A chat that is on screen is read again with every message.
  const report = oneAtATime(chatId => ignoreFailure(tellServer(chatId), 'the next mark tells the server'));

  const show = (chatId: string, count: number) => set(withUnread(get(), chatId, count));

  async function whileTelling(chatId: string, telling: Promise<void>): Promise<void> {
    toldAt.set(chatId, Number.POSITIVE_INFINITY);
    await telling;
    toldAt.set(chatId, performance.now());
  }
  const markRead = (chatId: string) => whileTelling(chatId, report(chatId));

  return {
    /** Tells the server; the count stays. */
    markRead,

    clear: (chatId: string) => show(chatId, 0),

    markSeen(chatId: string): Promise<void> {
      show(chatId, 0);
      return markRead(chatId);
    },

    /** For messages that were read and shall count again. `telling` is the request that says so to the server. */
    markUnread(chatId: string, count: number, telling: Promise<void>): Promise<void> {
      show(chatId, count);
      return whileTelling(chatId, ignoreFailure(telling, 'the count here stays for now'));
    },

    raise(chatId: string): void {
      arrivedAt.set(chatId, performance.now());
      show(chatId, (get()[chatId] ?? 0) + 1);
    },

    /**
     * Takes over the server's counts. `seenId` is the chat before the user's eyes: nothing there is unread. Gives false
     * when something has arrived since the server was asked: it may have counted that or not, so it must be asked again.
     */
    takeOver(counted: UnreadByChat, askedAt: number, seenId: string | null): boolean {
      const here = get();
      const since = (times: ReadonlyMap<string, number>) =>
        [...times.keys()].filter(chatId => (times.get(chatId) ?? 0) >= askedAt);
      const counts = { ...counted };
      for (const chatId of since(toldAt)) counts[chatId] = here[chatId] ?? 0;
      const arrived = since(arrivedAt);
      for (const chatId of arrived) {
        counts[chatId] = Math.max(counts[chatId] ?? 0, here[chatId] ?? 0);
      }
      if (seenId !== null && counts[seenId]) {
        counts[seenId] = 0;
        void markRead(seenId);
      }
      set(keepEqual(here, counts));
      return arrived.length === 0;
    },
  };
}
