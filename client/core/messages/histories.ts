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
  readonly request: (chatId: string, before?: number) => Promise<readonly (Message | null)[]>;
  /** The newest page has brought messages that did not come live. */
  readonly onNews: (chatId: string) => void;
};

export type MessageHistories<Message extends Numbered> = ReturnType<typeof messageHistories<Message>>;

/**
 * Loads the messages of many chats (channels or direct conversations) page by page, and keeps them whole while live
 * messages arrive, pages overtake them and the connection comes and goes.
 */
export function messageHistories<Message extends Numbered>(source: Source<Message>) {
  const { read, write, request, onNews } = source;
  /** The first loading of each chat's newest page, unless it failed. */
  const opened = new Map<string, Promise<void>>();
  /** The newest message each chat had when the connection came back, until its newest page has been loaded again. */
  const lastBeforeGap = new Map<string, number>();
  /** For each page on its way, what became of messages since it was asked for: it may show them as they were before. */
  const changesMeanwhile = new Set<Change<Message>[]>();
  const beginRefresh = latestOnly();
  let connections = 0;

  const listOf = (chatId: string) => read().lists[chatId] ?? [];
  const newestIn = (chatId: string) => listOf(chatId).at(-1)?.id ?? 0;

  function put(chatId: string, list: readonly Message[], isComplete: boolean): void {
    const { lists, complete } = read();
    write({
      lists: lists[chatId] === list ? lists : { ...lists, [chatId]: list },
      complete: complete[chatId] === isComplete ? complete : { ...complete, [chatId]: isComplete },
    });
  }

  async function requestPage(chatId: string, before?: number): Promise<Page<Message>> {
    const changes: Change<Message>[] = [];
    changesMeanwhile.add(changes);
    try {
      const answer = await request(chatId, before);
      const messages: readonly Message[] = answer.filter(message => message !== null);
      return { messages: changes.reduce(changeMessage, messages), reachesStart: answer.length < PAGE_SIZE };
    } finally {
      changesMeanwhile.delete(changes);
    }
  }

  async function loadNewestPage(chatId: string): Promise<void> {
    const newestWhenAsked = newestIn(chatId);
    const gap = lastBeforeGap.get(chatId);
    const page = await requestPage(chatId);
    const newestNow = newestIn(chatId);
    const { list, hasGap } = mergeNewestPage(listOf(chatId), page, newestWhenAsked, gap);
    // A gap that opened meanwhile is not closed by this page.
    if (lastBeforeGap.get(chatId) === gap) lastBeforeGap.delete(chatId);
    put(chatId, list, page.reachesStart || (read().complete[chatId] === true && !hasGap));
    if (newestIn(chatId) > newestNow) onNews(chatId);
  }

  function change(chatId: string, messageId: number, values: Partial<Message> | null): void {
    const what = { id: messageId, values };
    for (const changes of changesMeanwhile) changes.push(what);
    const { lists, complete } = read();
    const list = lists[chatId];
    const changed = list && changeMessage(list, what);
    if (changed && changed !== list) write({ lists: { ...lists, [chatId]: changed }, complete });
  }

  function open(chatId: string): Promise<void> {
    const known = opened.get(chatId);
    if (known) return known;
    const connection = connections;
    const loading = loadNewestPage(chatId).catch(() => {
      opened.delete(chatId);
      // It was asked for before the connection came back, and may have been lost with the old one.
      return connection === connections ? undefined : open(chatId);
    });
    opened.set(chatId, loading);
    return loading;
  }

  return {
    /** Loads the newest page, once. Never fails: a page that did is asked for again next time. */
    open,

    /** Loads the page before the oldest loaded message. Gives the number of messages added. */
    async loadOlder(chatId: string): Promise<number> {
      for (;;) {
        const oldest = listOf(chatId)[0];
        if (!oldest || read().complete[chatId]) return 0;
        const page = await requestPage(chatId, oldest.id);
        const list = listOf(chatId);
        // The list may have been cut meanwhile; then this page no longer reaches it.
        if (list[0]?.id !== oldest.id) continue;
        const longer = mergeMessages(list, page.messages);
        put(chatId, longer, page.reachesStart);
        return longer.length - list.length;
      }
    },

    /** Loads the newest page of an opened chat again. */
    async refresh(chatId: string): Promise<void> {
      if (opened.has(chatId)) await loadNewestPage(chatId);
    },

    /** Ends when the newest messages of a chat are there, with those of a cut. Gives whether they could be loaded. */
    async catchUp(chatId: string): Promise<boolean> {
      await open(chatId);
      if (lastBeforeGap.has(chatId)) {
        await ignoreFailure(loadNewestPage(chatId), 'the resync after every reconnect tries as well');
      }
      return opened.has(chatId) && !lastBeforeGap.has(chatId);
    },

    /** Loads the newest page of every loaded chat again, one after the other; a newer call takes over. */
    async refreshAll(firstId: string | null): Promise<void> {
      const isLatest = beginRefresh();
      const chatIds = Object.keys(read().lists).sort(
        (one, other) => Number(other === firstId) - Number(one === firstId),
      );
      for (const chatId of chatIds) {
        if (!isLatest()) return;
        await ignoreFailure(loadNewestPage(chatId), 'the next resync tries again');
      }
    },

    /** Live messages come again from now on. What was missed is found when the newest pages are loaded again. */
    connectionIsBack(): void {
      connections += 1;
      for (const chatId of Object.keys(read().lists)) {
        if (!lastBeforeGap.has(chatId)) lastBeforeGap.set(chatId, newestIn(chatId));
      }
    },

    /** Cuts every list but the one that comes on screen. */
    trimAllBut(chatId: string | null): void {
      const trimmed = trimInactiveLists(read(), chatId);
      if (trimmed) write(trimmed);
    },

    append(chatId: string, message: Message, isActive: boolean): void {
      const { list, wasCut } = appendMessage(listOf(chatId), message, isActive);
      put(chatId, list, !wasCut && read().complete[chatId] === true);
    },

    /** Changes one loaded message; a message that is not loaded is left alone. */
    change: (chatId: string, messageId: number, values: Partial<Message>) =>
      change(chatId, messageId, values),
    remove: (chatId: string, messageId: number) => change(chatId, messageId, null),
  };
}
