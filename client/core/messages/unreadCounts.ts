import { ignoreFailure, oneAtATime } from '../async.ts';
import { keepEqual } from '../sameRecords.ts';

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
  // Times of the page's own clock: only their order counts, and nobody puts that clock back.
  /** When the server learned what was read in each place; infinite until it has. Its counts from before are wrong. */
  const toldAt = new Map<string, number>();
  /** When something last arrived in each place: the server may have counted before that. */
  const arrivedAt = new Map<string, number>();
  // A place that is on screen is read again with every message.
  const report = oneAtATime(placeId => ignoreFailure(tellServer(placeId), 'the next mark tells the server'));

  const show = (placeId: string, count: number) => set(withUnread(get(), placeId, count));

  async function whileTelling(placeId: string, telling: Promise<void>): Promise<void> {
    toldAt.set(placeId, Number.POSITIVE_INFINITY);
    await telling;
    toldAt.set(placeId, performance.now());
  }
  const markRead = (placeId: string) => whileTelling(placeId, report(placeId));

  return {
    /** Tells the server; the count stays. */
    markRead,

    clear: (placeId: string) => show(placeId, 0),

    markSeen(placeId: string): Promise<void> {
      show(placeId, 0);
      return markRead(placeId);
    },

    /** For messages that were read and shall count again. `telling` is the request that says so to the server. */
    markUnread(placeId: string, count: number, telling: Promise<void>): Promise<void> {
      show(placeId, count);
      return whileTelling(placeId, ignoreFailure(telling, 'the count here stays for now'));
    },

    raise(placeId: string): void {
      arrivedAt.set(placeId, performance.now());
      show(placeId, (get()[placeId] ?? 0) + 1);
    },

    /**
     * Takes over the server's counts. `seenId` is the place before the user's eyes: nothing there is unread. Gives false
     * when something has arrived since the server was asked: it may have counted that or not, so it must be asked again.
     */
    takeOver(counted: UnreadByPlace, askedAt: number, seenId: string | null): boolean {
      const here = get();
      const since = (times: ReadonlyMap<string, number>) =>
        [...times.keys()].filter(placeId => (times.get(placeId) ?? 0) >= askedAt);
      const counts = { ...counted };
      for (const placeId of since(toldAt)) counts[placeId] = here[placeId] ?? 0;
      const arrived = since(arrivedAt);
      for (const placeId of arrived) {
        counts[placeId] = Math.max(counts[placeId] ?? 0, here[placeId] ?? 0);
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
