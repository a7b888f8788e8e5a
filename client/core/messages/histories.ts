import { createLatestCheck, ignoreFailure } from '../async.ts';
import { type RetryOptions, retryUntilAnswered } from '../hub/retryUntilAnswered.ts';
import { Failure, isRefused } from '../requests/failure.ts';
import type { MessageChanges } from './messageChanges.ts';
import {
  addReplyCounts,
  appendMessage,
  changeMessage,
  type Histories,
  keepNewest,
  type MessageWithId,
  mergePage,
  type Page,
  trimInactiveLists,
} from './messageLists.ts';

/** Maximum number of messages in one response. */
const PAGE_SIZE = 50;

/** Where a store keeps its messages, and how it loads pages of them. */
type Source<Message extends MessageWithId> = {
  readonly read: () => Histories<Message>;
  readonly write: (histories: Histories<Message>) => void;
  /** Loads the page before the given message, or the newest page, with null for each invalid message. */
  readonly request: (chatId: string, before?: number) => Promise<readonly (Message | null)[]>;
  readonly onNewestLoaded: (chatId: string) => void;
  readonly changes: MessageChanges<Message>;
  /** True if messages include the number of their replies. */
  readonly hasThreads: boolean;
};

type PendingPage = {
  readonly chatId: string;
  /** True if messages may have been missed since the request. The page is then requested again. */
  isOutdated: boolean;
};

/**
 * Loads the messages of many chats (channels or direct conversations) page by page. A loaded list has no gaps, and live
 * events keep it up to date. When events may have been missed, the chat is outdated until all its loaded messages have been
 * loaded again: first the newest page, then the older ones.
 */
export function createHistories<Message extends MessageWithId>(source: Source<Message>) {
  const { read, write, request, onNewestLoaded, changes, hasThreads } = source;
  /** Chats whose newest page is loaded or loading. */
  const opened = new Set<string>();
  const opening = new Map<string, Promise<number | null>>();
  /** Chats whose history the user isn't allowed to read. Only messages that arrive live are shown there. */
  const forbidden = new Set<string>();
  /**
   * Chats in which events may have been missed. `newest` is the id of the newest message loaded before that. `hasNewest` is
   * true once the newest page has been loaded again. If more events are missed, a new object replaces the old one, so that
   * a running refresh notices.
   */
  const outdatedChats = new Map<string, { readonly newest: number; hasNewest: boolean }>();
  /** Chats that must keep all their loaded messages. */
  const keptLoaded = new Set<string>();
  const pendingPages = new Set<PendingPage>();
  const startRefresh = createLatestCheck();

  const getList = (chatId: string) => read().lists[chatId] ?? [];
  const getNewestId = (chatId: string) => getList(chatId).at(-1)?.id ?? 0;

  function saveList(chatId: string, messages: readonly Message[], isComplete: boolean): void {
    const { lists, complete } = read();
    // Replies may be missing in an outdated chat, so they can't be counted.
    const list = hasThreads && !outdatedChats.has(chatId) ? addReplyCounts(messages) : messages;
    if (lists[chatId] === list && complete[chatId] === isComplete) return;
    write({
      lists: lists[chatId] === list ? lists : { ...lists, [chatId]: list },
      complete: complete[chatId] === isComplete ? complete : { ...complete, [chatId]: isComplete },
    });
  }

  function markOutdated(chatId: string): void {
    outdatedChats.set(chatId, {
      newest: outdatedChats.get(chatId)?.newest ?? getNewestId(chatId),
      hasNewest: false,
    });
    for (const page of pendingPages) page.isOutdated ||= page.chatId === chatId;
  }

  async function requestPage(
    chatId: string,
    before?: number,
  ): Promise<Page<Message> & { readonly newestOnRequest: number; readonly isOutdated: boolean }> {
    const newestOnRequest = getNewestId(chatId);
    const pendingPage: PendingPage = { chatId, isOutdated: false };
    pendingPages.add(pendingPage);
    try {
      let from = 0;
      let to = before === undefined ? newestOnRequest : before - 1;
      const messages = await changes.load(async () => {
        const answer = await request(chatId, before);
        const sent = answer.filter(message => message !== null);
        if (answer.length === PAGE_SIZE) from = sent[0]?.id ?? 0;
        to = Math.max(to, sent.at(-1)?.id ?? 0);
        return sent;
      });
      // The first page is shown even if it may be outdated. The chat stays marked as outdated, and is loaded again.
      const { isOutdated } = pendingPage;
      if (!isOutdated || !opened.has(chatId)) return { messages, from, to, newestOnRequest, isOutdated };
    } catch (error) {
      if (!pendingPage.isOutdated) throw error;
    } finally {
      pendingPages.delete(pendingPage);
    }
    return requestPage(chatId, before);
  }

  /**
   * Adds the page before a message, or the newest page. Returns the id from which on the list is up to date. Returns null
   * if the list was shortened while loading, so that the page no longer connects to it.
   */
  async function addPage(chatId: string, before?: number): Promise<number | null> {
    const page = await requestPage(chatId, before);
    const list = getList(chatId);
    if (before !== undefined && (list[0]?.id ?? Number.POSITIVE_INFINITY) > before) return null;
    const lastBeforeGap = outdatedChats.get(chatId)?.newest ?? page.newestOnRequest;
    const hasGap = page.from > lastBeforeGap;
    // Messages before a gap are dropped. If the chat must keep them, the gap is filled instead.
    const isCut = hasGap && !keptLoaded.has(chatId);
    if (hasGap && !isCut && !outdatedChats.has(chatId))
      outdatedChats.set(chatId, { newest: lastBeforeGap, hasNewest: false });
    const remaining = isCut ? list.filter(({ id }) => id >= page.from) : list;
    saveList(
      chatId,
      mergePage(remaining, page),
      page.from === 0 || (!isCut && read().complete[chatId] === true),
    );
    if (before === undefined) {
      opened.add(chatId);
      forbidden.delete(chatId);
      // Events were missed while this page was loading. It will be loaded again.
      if (page.isOutdated) return page.from;
      const outdated = outdatedChats.get(chatId);
      if (outdated) {
        outdated.hasNewest = true;
        write(read());
      }
      onNewestLoaded(chatId);
    }
    return page.from;
  }

  /** Calls made while the page is loading share the request. */
  function loadNewest(chatId: string): Promise<number | null> {
    const loading = opening.get(chatId) ?? addPage(chatId).finally(() => opening.delete(chatId));
    opening.set(chatId, loading);
    return loading;
  }

  /**
   * Loads the newest page again. If the chat is outdated, all its loaded messages are loaded again. Before that, a long list
   * is cut to its newest messages, unless the chat must keep all of them.
   */
  async function refresh(chatId: string, options?: RetryOptions): Promise<void> {
    if (outdatedChats.has(chatId) && !keptLoaded.has(chatId)) {
      const { lists, complete } = read();
      const list = keepNewest(lists[chatId] ?? []);
      saveList(chatId, list, complete[chatId] === true && list === lists[chatId]);
    }
    let from = await retryUntilAnswered(() => loadNewest(chatId), options);
    // The newest page may have been requested before events were missed. If so, load it again.
    while (outdatedChats.get(chatId)?.hasNewest === false)
      from = await retryUntilAnswered(() => loadNewest(chatId), options);
    const current = outdatedChats.get(chatId);
    if (!current) return;
    while (from !== null && from > (getList(chatId)[0]?.id ?? 0)) {
      const before = from;
      from = await retryUntilAnswered(() => addPage(chatId, before), options);
      // If more events were missed in the meantime, another refresh loads everything again.
      if (outdatedChats.get(chatId) !== current) return;
    }
    outdatedChats.delete(chatId);
    saveList(chatId, getList(chatId), read().complete[chatId] === true);
    // Write even if no message has changed: views are waiting for the chat to be up to date.
    write(read());
  }

  function change(chatId: string, messageId: number, values: Partial<Message> | null): void {
    const what = { id: messageId, values };
    changes.notify(what);
    const { lists, complete } = read();
    const list = lists[chatId];
    if (list) saveList(chatId, changeMessage(list, what), complete[chatId] === true);
  }

  const isCurrent = (chatId: string) => opened.has(chatId) && !outdatedChats.has(chatId);
  const isNewestLoaded = (chatId: string) =>
    opened.has(chatId) && outdatedChats.get(chatId)?.hasNewest !== false;

  return {
    /** Returns the id of the newest loaded message, or 0. */
    getNewestId,

    /** True if the newest messages are loaded, and no change to any loaded message may have been missed. */
    isCurrent,

    /**
     * True if the newest messages are loaded, or the user isn't allowed to load them. Older
     * messages may still be reloading.
     */
    hasNewest: (chatId: string) => isNewestLoaded(chatId) || forbidden.has(chatId),

    /**
     * Loads the newest messages, unless they are loaded. Returns false on failure (the next call tries again), and
     * null if the server refuses.
     */
    async open(chatId: string): Promise<boolean | null> {
      try {
        if (!isNewestLoaded(chatId)) await loadNewest(chatId);
        return true;
      } catch (failure) {
        if (failure instanceof Failure && failure.status === 403) forbidden.add(chatId);
        return isRefused(failure) ? null : false;
      }
    },

    /** Loads the page before the oldest loaded message. Returns the number of added messages. */
    async loadOlder(chatId: string): Promise<number> {
      for (;;) {
        const oldest = getList(chatId)[0];
        if (!oldest || read().complete[chatId]) return 0;
        if ((await addPage(chatId, oldest.id)) === null) continue;
        return Math.max(
          0,
          getList(chatId).findIndex(({ id }) => id >= oldest.id),
        );
      }
    },

    /**
     * Returns all messages after the given one. The newest page is added to the list. Older pages are only searched,
     * however many there are. Rejects on failure.
     */
    async since(chatId: string, messageId: number): Promise<readonly Message[]> {
      let from = (await addPage(chatId)) ?? 0;
      let found = getList(chatId).filter(({ id }) => id >= from);
      while (from > messageId) {
        const page = await requestPage(chatId, from);
        from = page.from;
        found = [...page.messages, ...found];
      }
      return found.filter(({ id }) => id > messageId);
    },

    /** Call this when the chat's events start to arrive live: messages that were loaded before may have changed. */
    async handleJoined(chatId: string): Promise<void> {
      if (!opened.has(chatId) && !opening.has(chatId)) return;
      markOutdated(chatId);
      await refresh(chatId);
    },

    /** Brings all loaded chats up to date, one after the other. A newer call replaces this one. */
    async refreshAll(firstId: string | null): Promise<void> {
      const isLatest = startRefresh();
      const chatIds = [...new Set([...Object.keys(read().lists), ...outdatedChats.keys()])].sort(
        (one, other) => Number(other === firstId) - Number(one === firstId),
      );
      for (const chatId of chatIds) {
        if (!isLatest()) return;
        await ignoreFailure(
          refresh(chatId, { isWanted: isLatest }),
          'the chat was deleted, or is loaded again on reconnect',
        );
      }
    },

    /** Call this on reconnect: events were missed while offline. */
    handleReconnect(): void {
      const pendingIds = [...pendingPages].map(({ chatId }) => chatId);
      for (const chatId of new Set([...Object.keys(read().lists), ...pendingIds])) markOutdated(chatId);
      changes.notifyMissed();
    },

    /**
     * Call this after a sleep, because events may have been missed. Returns a function to call if the connection turns out
     * to be alive, because then no events were missed.
     */
    handleWake(): () => void {
      const upToDate = Object.keys(read().lists).filter(chatId => !outdatedChats.has(chatId));
      for (const chatId of upToDate) markOutdated(chatId);
      const marked = upToDate.map(chatId => [chatId, outdatedChats.get(chatId)] as const);
      return () => {
        // If a refresh has already reloaded a chat's newest page, the chat stays outdated until the refresh has
        // also reloaded the older ones.
        for (const [chatId, one] of marked)
          if (!one?.hasNewest && outdatedChats.get(chatId) === one) outdatedChats.delete(chatId);
        write(read());
      };
    },

    /** Call this with true to keep all loaded messages of the chat. */
    keepLoaded(chatId: string, isKept: boolean): void {
      if (isKept) keptLoaded.add(chatId);
      else keptLoaded.delete(chatId);
    },

    /** Shortens all lists except the one that is being opened. */
    trimAllBut(chatId: string | null): void {
      const trimmed = trimInactiveLists(read(), chatId);
      if (trimmed) write(trimmed);
    },

    append(chatId: string, message: Message, isActive: boolean): void {
      const { list, wasCut } = appendMessage(getList(chatId), message, isActive);
      saveList(chatId, list, !wasCut && read().complete[chatId] === true);
    },

    /** Changes a message if it is loaded. */
    change: (chatId: string, messageId: number, values: Partial<Message>) =>
      change(chatId, messageId, values),
    remove: (chatId: string, messageId: number) => change(chatId, messageId, null),
  };
}
