import { ignoreFailure, latestOnly } from '../async.ts';
import {
  appendMessage,
  type Change,
  changeMessage,
  type Histories,
  mergeMessages,
  mergeNewestPage,
  type Numbered,
  type Page,
  trimInactiveLists,
} from './messageLists.ts';

/** The server answers at most this many messages at once. */
const PAGE_SIZE = 50;

/** Where a store keeps its histories, and where their pages come from. */
type Source<Message> = {
  readonly read: () => Histories<Message>;
  readonly write: (histories: Histories<Message>) => void;
  /** A page before the given message, or the newest one. Null stands for what makes no sense. */
  readonly request: (placeId: string, before?: number) => Promise<readonly (Message | null)[]>;
  /** The newest page has brought messages that did not come live. */
  readonly onNews: (placeId: string) => void;
};

export type MessageHistories<Message extends Numbered> = ReturnType<typeof messageHistories<Message>>;

/**
 * Loads the messages of many places (channels or direct conversations) page by page, and keeps them whole while live
 * messages arrive, pages overtake them and the connection comes and goes.
 */
export function messageHistories<Message extends Numbered>(source: Source<Message>) {
  const { read, write, request, onNews } = source;
  /** The first loading of each place's newest page, unless it failed. */
  const opened = new Map<string, Promise<void>>();
  /** The newest message each place had when the connection came back, until its newest page has been loaded again. */
  const lastBeforeGap = new Map<string, number>();
  /** For each page on its way, what became of messages since it was asked for: it may show them as they were before. */
  const changesMeanwhile = new Set<Change<Message>[]>();
  const beginRefresh = latestOnly();
  let connections = 0;

  const listOf = (placeId: string) => read().lists[placeId] ?? [];
  const newestIn = (placeId: string) => listOf(placeId).at(-1)?.id ?? 0;

  function put(placeId: string, list: readonly Message[], isComplete: boolean): void {
    const { lists, complete } = read();
    write({
      lists: lists[placeId] === list ? lists : { ...lists, [placeId]: list },
      complete: complete[placeId] === isComplete ? complete : { ...complete, [placeId]: isComplete },
    });
  }

  async function requestPage(placeId: string, before?: number): Promise<Page<Message>> {
    const changes: Change<Message>[] = [];
    changesMeanwhile.add(changes);
    try {
      const answer = await request(placeId, before);
      const messages: readonly Message[] = answer.filter(message => message !== null);
      return { messages: changes.reduce(changeMessage, messages), reachesStart: answer.length < PAGE_SIZE };
    } finally {
      changesMeanwhile.delete(changes);
    }
  }

  async function loadNewestPage(placeId: string): Promise<void> {
    const newestWhenAsked = newestIn(placeId);
    const gap = lastBeforeGap.get(placeId);
    const page = await requestPage(placeId);
    const newestNow = newestIn(placeId);
    const { list, hasGap } = mergeNewestPage(listOf(placeId), page, newestWhenAsked, gap);
    // A gap that opened meanwhile is not closed by this page.
    if (lastBeforeGap.get(placeId) === gap) lastBeforeGap.delete(placeId);
    put(placeId, list, page.reachesStart || (read().complete[placeId] === true && !hasGap));
    if (newestIn(placeId) > newestNow) onNews(placeId);
  }

  function change(placeId: string, messageId: number, values: Partial<Message> | null): void {
    const what = { id: messageId, values };
    for (const changes of changesMeanwhile) changes.push(what);
    const { lists, complete } = read();
    const list = lists[placeId];
    const changed = list && changeMessage(list, what);
    if (changed && changed !== list) write({ lists: { ...lists, [placeId]: changed }, complete });
  }

  function open(placeId: string): Promise<void> {
    const known = opened.get(placeId);
    if (known) return known;
    const connection = connections;
    const loading = loadNewestPage(placeId).catch(() => {
      opened.delete(placeId);
      // It was asked for before the connection came back, and may have been lost with the old one.
      return connection === connections ? undefined : open(placeId);
    });
    opened.set(placeId, loading);
    return loading;
  }

  return {
    /** Loads the newest page, once. Never fails: a page that did is asked for again next time. */
    open,

    /** Loads the page before the oldest loaded message. Gives the number of messages added. */
    async loadOlder(placeId: string): Promise<number> {
      for (;;) {
        const oldest = listOf(placeId)[0];
        if (!oldest || read().complete[placeId]) return 0;
        const page = await requestPage(placeId, oldest.id);
        const list = listOf(placeId);
        // The list may have been cut meanwhile; then this page no longer reaches it.
        if (list[0]?.id !== oldest.id) continue;
        const longer = mergeMessages(list, page.messages);
        put(placeId, longer, page.reachesStart);
        return longer.length - list.length;
      }
    },

    /** Loads the newest page of an opened place again. */
    async refresh(placeId: string): Promise<void> {
      if (opened.has(placeId)) await loadNewestPage(placeId);
    },

    /**
     * Ends when what was said in a place while the connection was away is there. When it cannot be loaded, it ends too.
     */
    async catchUp(placeId: string): Promise<void> {
      if (!lastBeforeGap.has(placeId)) return;
      await ignoreFailure(loadNewestPage(placeId), 'the resync after every reconnect tries as well');
    },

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

    /** Live messages come again from now on. What was missed is found when the newest pages are loaded again. */
    connectionIsBack(): void {
      connections += 1;
      for (const placeId of Object.keys(read().lists)) {
        if (!lastBeforeGap.has(placeId)) lastBeforeGap.set(placeId, newestIn(placeId));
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

    /** Changes one loaded message; a message that is not loaded is left alone. */
    change: (placeId: string, messageId: number, values: Partial<Message>) =>
      change(placeId, messageId, values),
    remove: (placeId: string, messageId: number) => change(placeId, messageId, null),
  };
}
