import { ignoreFailure } from '../../async.ts';
import { oneAtATime } from './oneAtATime.ts';

/** Unread messages by channel or conversation. */
export type UnreadByPlace = Readonly<Record<string, number>>;

export const withUnread = (unread: UnreadByPlace, placeId: string, count: number): UnreadByPlace =>
  (unread[placeId] ?? 0) === count ? unread : { ...unread, [placeId]: count };

/** Where a store keeps its counts, and how the server learns that a place was read. */
type Source = {
  readonly get: () => UnreadByPlace;
  readonly set: (unread: UnreadByPlace) => void;
  readonly tellServer: (placeId: string) => Promise<void>;
};

/** Keeps a store's unread counts right while messages arrive, are read, and the server counts as well. */
export function unreadCounts({ get, set, tellServer }: Source) {
  /** When each place was last read here, and when something last arrived: the server may have counted before that. */
  const readAt = new Map<string, number>();
  const arrivedAt = new Map<string, number>();
  // A place that is on screen is read again with every message.
  const report = oneAtATime(placeId => ignoreFailure(tellServer(placeId), 'the next mark tells the server'));

  function markRead(placeId: string): Promise<void> {
    readAt.set(placeId, Date.now());
    return report(placeId);
  }

  return {
    /** Tells the server; the count stays. */
    markRead,

    clear(placeId: string): void {
      set(withUnread(get(), placeId, 0));
    },

    raise(placeId: string): void {
      arrivedAt.set(placeId, Date.now());
      set(withUnread(get(), placeId, (get()[placeId] ?? 0) + 1));
    },

    /** For messages that were read and shall count again. */
    markUnread(placeId: string, count: number): void {
      readAt.delete(placeId);
      set(withUnread(get(), placeId, count));
    },

    /** Takes over the server's counts. `seenId` is the place before the user's eyes: nothing there is unread. */
    takeOver(counted: UnreadByPlace, askedAt: number, seenId: string | null): void {
      const isSince = ([, time]: [string, number]) => time >= askedAt;
      const counts = { ...counted };
      for (const [placeId] of [...readAt].filter(isSince)) delete counts[placeId];
      for (const [placeId] of [...arrivedAt].filter(isSince)) {
        counts[placeId] = Math.max(counts[placeId] ?? 0, get()[placeId] ?? 0);
      }
      if (seenId !== null && counts[seenId]) {
        counts[seenId] = 0;
        void markRead(seenId);
      }
      set(counts);
    },
  };
}
