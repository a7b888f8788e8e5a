import { ignoreFailure, latestOnly } from '../../async.ts';
import {
  appendMessage,
  type Histories,
  mergeMessages,
  mergeNewestPage,
  PAGE_SIZE,
  trimInactiveLists,
} from './messageLists.ts';

type Numbered = { readonly id: number };

/** Where a store keeps its histories, and where their pages come from. */
type Source<Message> = {
  readonly read: () => Histories<Message>;
  readonly write: (histories: Histories<Message>) => void;
  /** A page before the given message, or the newest one. */
  readonly request: (placeId: string, before?: number) => Promise<readonly Message[]>;
};

export type MessageHistories<Message extends Numbered> = ReturnType<typeof messageHistories<Message>>;

/**
 * Loads the messages of many places (channels or direct conversations) page by page, and keeps them whole while live
 * messages arrive, pages overtake them and the connection comes and goes.
 */
export function messageHistories<Message extends Numbered>({ read, write, request }: Source<Message>) {
  /** The places whose newest page was asked for. */
  const requested = new Set<string>();
  /** The newest message each place had when the connection was lost, until its newest page has been loaded again. */
  const lastBeforeGap = new Map<string, number>();
  const beginRefresh = latestOnly();

  const listOf = (placeId: string) => read().lists[placeId] ?? [];

  function put(placeId: string, list: readonly Message[], isComplete: boolean): void {
    const { lists, complete } = read();
    write({
      lists: lists[placeId] === list ? lists : { ...lists, [placeId]: list },
      complete: complete[placeId] === isComplete ? complete : { ...complete, [placeId]: isComplete },
    });
  }

  async function loadNewestPage(placeId: string): Promise<void> {
    const page = await request(placeId);
    const { list, hasGap } = mergeNewestPage(listOf(placeId), page, lastBeforeGap.get(placeId));
    lastBeforeGap.delete(placeId);
    const wasComplete = read().complete[placeId] === true && !hasGap;
    put(placeId, list, wasComplete || page.length < PAGE_SIZE);
  }

  /** Changes one loaded message; a message that is not loaded is left alone. */
  function change(placeId: string, messageId: number, changes: Partial<Message>): void {
    const { lists, complete } = read();
    const list = lists[placeId];
    const index = list?.findIndex(({ id }) => id === messageId) ?? -1;
    const message = list?.[index];
    if (!list || !message) return;
    write({ lists: { ...lists, [placeId]: list.with(index, { ...message, ...changes }) }, complete });
  }

  return {
    change,

    wasRequested: (placeId: string) => requested.has(placeId),

    /** Loads the newest page once. Gives true when this call did it; a failed page is asked for again next time. */
    async loadNewest(placeId: string): Promise<boolean> {
      if (requested.has(placeId)) return false;
      requested.add(placeId);
      const isLoaded = await loadNewestPage(placeId).then(
        () => true,
        () => false,
      );
      if (!isLoaded) requested.delete(placeId);
      return isLoaded;
    },

    /** Loads the page before the oldest loaded message. Gives the number of messages added. */
    async loadOlder(placeId: string): Promise<number> {
      for (;;) {
        const oldest = listOf(placeId)[0];
        if (!oldest || read().complete[placeId]) return 0;
        const page = await request(placeId, oldest.id);
        const list = listOf(placeId);
        // The list may have been cut meanwhile; then this page no longer reaches it.
        if (list[0]?.id !== oldest.id) continue;
        const longer = mergeMessages(list, page);
        put(placeId, longer, page.length < PAGE_SIZE);
        return longer.length - list.length;
      }
    },

    /** Loads the newest page again. */
    refresh: loadNewestPage,

    /** Loads the newest page of every loaded place again, one after the other; a newer call takes over. */
    async refreshAll(firstId: string | null): Promise<void> {
      const isLatest = beginRefresh();
      const placeIds = Object.keys(read().lists).sort(
        (one, other) => Number(other === firstId) - Number(one === firstId),
      );
      for (const placeId of placeIds) {
        if (!isLatest()) return;
        await ignoreFailure(loadNewestPage(placeId), 'the next resync tries again');
      }
    },

    /** Live messages stop coming now. What is missed is found when the newest pages are loaded again. */
    connectionLost(): void {
      for (const [placeId, list] of Object.entries(read().lists)) {
        const newest = list.at(-1);
        if (newest && !lastBeforeGap.has(placeId)) lastBeforeGap.set(placeId, newest.id);
      }
    },

    /** Cuts every list but the one that comes on screen. */
    trimAllBut(placeId: string | null): void {
      const trimmed = trimInactiveLists(read(), placeId);
      if (trimmed) write(trimmed);
    },

    append(placeId: string, message: Message, isActive: boolean): void {
      const { list, wasCut } = appendMessage(listOf(placeId), message, isActive);
      put(placeId, list, !wasCut && read().complete[placeId] === true);
    },

    remove(placeId: string, messageId: number): void {
      const { lists, complete } = read();
      const list = lists[placeId];
      if (!list?.some(({ id }) => id === messageId)) return;
      write({ lists: { ...lists, [placeId]: list.filter(({ id }) => id !== messageId) }, complete });
    },
  };
}
