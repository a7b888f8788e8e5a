import { createLatestCheck, ignoreFailure } from '../async.ts';
import type { RetryOptions } from '../hub/retryUntilAnswered.ts';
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

/** The server answers at most this many messages at once. */
const PAGE_SIZE = 50;

/** Where a store keeps its histories, and where their pages come from. */
type Source<Message extends MessageWithId> = {
  readonly read: () => Histories<Message>;
  readonly write: (histories: Histories<Message>) => void;
  /** A page before the given message, or the newest one. Null stands for an invalid message. */
  readonly request: (chatId: string, before?: number) => Promise<readonly (Message | null)[]>;
  /** Makes a request again until there is an answer, as long as that makes sense. */
  readonly retryUntilAnswered: <Answer>(
    request: () => Promise<Answer>,
    tries?: RetryOptions,
  ) => Promise<Answer>;
  /** The newest page is there. */
  readonly onNewest: (chatId: string) => void;
  readonly changes: MessageChanges<Message>;
  /** Messages tell how often they were answered. */
  readonly hasThreads: boolean;
};

type PageUnderWay = {
  readonly chatId: string;
  /** Messages may have been missed since, so it will be loaded again. */
  isOutdated: boolean;
};

/**
 * Loads the messages of many chats (channels or direct conversations) page by page. What is loaded is what the server
 * holds, from the first loaded message to the last: live events keep it so, and where some may have been missed, the
 * chat is in doubt until all of it has been loaded again.
 */
export function createHistories<Message extends MessageWithId>(source: Source<Message>) {
  const { read, write, request, retryUntilAnswered, onNewest, changes, hasThreads } = source;
  /** Chats whose newest page has been loaded, and those where it is on its way. */
  const opened = new Set<string>();
  const opening = new Map<string, Promise<number | null>>();
  /** Chats whose history the user may not read: what comes live there is all that they can see. */
  const barred = new Set<string>();
  /**
   * Where something may have been missed, the newest message that came before, and whether the newest page has been loaded
   * since. Every further doubt is a new object.
   */
  const doubts = new Map<string, { readonly newest: number; hasNewest: boolean }>();
  /** Chats in which the user reads older messages. */
  const held = new Set<string>();
  const pagesUnderWay = new Set<PageUnderWay>();
  const beginRefresh = createLatestCheck();

  const listOf = (chatId: string) => read().lists[chatId] ?? [];
  const newestIn = (chatId: string) => listOf(chatId).at(-1)?.id ?? 0;

  function put(chatId: string, messages: readonly Message[], isComplete: boolean): void {
    const { lists, complete } = read();
    // Answers may be missing in a chat that is in doubt.
    const list = hasThreads && !doubts.has(chatId) ? addReplyCounts(messages) : messages;
    if (lists[chatId] === list && complete[chatId] === isComplete) return;
    write({
      lists: lists[chatId] === list ? lists : { ...lists, [chatId]: list },
      complete: complete[chatId] === isComplete ? complete : { ...complete, [chatId]: isComplete },
    });
  }

  function doubt(chatId: string): void {
    doubts.set(chatId, { newest: doubts.get(chatId)?.newest ?? newestIn(chatId), hasNewest: false });
    for (const page of pagesUnderWay) page.isOutdated ||= page.chatId === chatId;
  }

  async function requestPage(
    chatId: string,
    before?: number,
  ): Promise<Page<Message> & { readonly newestWhenAsked: number; readonly isOutdated: boolean }> {
    const newestWhenAsked = newestIn(chatId);
    const underWay: PageUnderWay = { chatId, isOutdated: false };
    pagesUnderWay.add(underWay);
    try {
      let from = 0;
      let to = before === undefined ? newestWhenAsked : before - 1;
      const messages = await changes.load(async () => {
        const answer = await request(chatId, before);
        const said = answer.filter(message => message !== null);
        if (answer.length === PAGE_SIZE) from = said[0]?.id ?? 0;
        to = Math.max(to, said.at(-1)?.id ?? 0);
        return said;
      });
      // The first page is shown even if it may be out of date: the chat stays in doubt, and is loaded again.
      const { isOutdated } = underWay;
      if (!isOutdated || !opened.has(chatId)) return { messages, from, to, newestWhenAsked, isOutdated };
    } catch (error) {
      if (!underWay.isOutdated) throw error;
    } finally {
      pagesUnderWay.delete(underWay);
    }
    return requestPage(chatId, before);
  }

  /**
   * Takes in the page before a message, or the newest one. Gives the id from which on all is as the server has it; null
   * when the list has been cut meanwhile, and the page no longer reaches it.
   */
  async function addPage(chatId: string, before?: number): Promise<number | null> {
    const page = await requestPage(chatId, before);
    const list = listOf(chatId);
    if (before !== undefined && (list[0]?.id ?? Number.POSITIVE_INFINITY) > before) return null;
    const lastBeforeGap = doubts.get(chatId)?.newest ?? page.newestWhenAsked;
    const hasGap = page.from > lastBeforeGap;
    // The gap is filled only while the user reads older messages there.
    const isCut = hasGap && !held.has(chatId);
    if (hasGap && !isCut && !doubts.has(chatId))
      doubts.set(chatId, { newest: lastBeforeGap, hasNewest: false });
    const kept = isCut ? list.filter(({ id }) => id >= page.from) : list;
    put(chatId, mergePage(kept, page), page.from === 0 || (!isCut && read().complete[chatId] === true));
    if (before === undefined) {
      opened.add(chatId);
      barred.delete(chatId);
      // Something has been missed meanwhile, and is about to be loaded.
      if (page.isOutdated) return page.from;
      const doubted = doubts.get(chatId);
      if (doubted) {
        doubted.hasNewest = true;
        write(read());
      }
      onNewest(chatId);
    }
    return page.from;
  }

  /** Calls while it loads share the same page. */
  function loadNewest(chatId: string): Promise<number | null> {
    const loading = opening.get(chatId) ?? addPage(chatId).finally(() => opening.delete(chatId));
    opening.set(chatId, loading);
    return loading;
  }

  /** Loads the newest page again and, where something may have been missed, all that is loaded. */
  async function renew(chatId: string, tries?: RetryOptions): Promise<void> {
    if (doubts.has(chatId) && !held.has(chatId)) {
      const { lists, complete } = read();
      const list = keepNewest(lists[chatId] ?? []);
      put(chatId, list, complete[chatId] === true && list === lists[chatId]);
    }
    let from = await retryUntilAnswered(() => loadNewest(chatId), tries);
    // That page may have been on its way before.
    while (doubts.get(chatId)?.hasNewest === false)
      from = await retryUntilAnswered(() => loadNewest(chatId), tries);
    const settled = doubts.get(chatId);
    if (!settled) return;
    while (from !== null && from > (listOf(chatId)[0]?.id ?? 0)) {
      const before = from;
      from = await retryUntilAnswered(() => addPage(chatId, before), tries);
      // Something may have been missed once more: then all is loaded anew.
      if (doubts.get(chatId) !== settled) return;
    }
    doubts.delete(chatId);
    put(chatId, listOf(chatId), read().complete[chatId] === true);
    // Even where nothing has changed: the chat is up to date now, and views that wait for that are told.
    write(read());
  }

  function change(chatId: string, messageId: number, values: Partial<Message> | null): void {
    const what = { id: messageId, values };
    changes.tell(what);
    const { lists, complete } = read();
    const list = lists[chatId];
    if (list) put(chatId, changeMessage(list, what), complete[chatId] === true);
  }

  const isCurrent = (chatId: string) => opened.has(chatId) && !doubts.has(chatId);
  const isLoaded = (chatId: string) => opened.has(chatId) && doubts.get(chatId)?.hasNewest !== false;

  return {
    /** All that is loaded is as the server has it, the newest messages among it. */
    isCurrent,

    /** The newest messages are there. Older ones may still be loaded again after a cut. */
    hasNewest: (chatId: string) => isLoaded(chatId) || barred.has(chatId),

    isBarred: (chatId: string) => barred.has(chatId),

    /**
     * Ends when the newest messages of a chat are there, with those of a cut. Gives whether they could be loaded: what
     * failed is asked for again next time. Null where the server refuses them.
     */
    async open(chatId: string): Promise<boolean | null> {
      try {
        if (!isLoaded(chatId)) await loadNewest(chatId);
        return true;
      } catch (failure) {
        if (failure instanceof Failure && failure.status === 403) barred.add(chatId);
        return isRefused(failure) ? null : false;
      }
    },

    /** Loads the page before the oldest loaded message. Gives the number of messages added. */
    async loadOlder(chatId: string): Promise<number> {
      for (;;) {
        const oldest = listOf(chatId)[0];
        if (!oldest || read().complete[chatId]) return 0;
        if ((await addPage(chatId, oldest.id)) === null) continue;
        return Math.max(
          0,
          listOf(chatId).findIndex(({ id }) => id >= oldest.id),
        );
      }
    },

    /**
     * What has been said there after the messages that `isOlder` knows. The newest page comes into the list; those before it
     * are looked through, however many there are. Can fail.
     */
    async since(chatId: string, isOlder: (message: Message) => boolean): Promise<readonly Message[]> {
      let from = (await addPage(chatId)) ?? 0;
      let said = listOf(chatId).filter(({ id }) => id >= from);
      while (from > 0 && !said.some(isOlder)) {
        const page = await requestPage(chatId, from);
        from = page.from;
        said = [...page.messages, ...said];
      }
      return said.filter(message => !isOlder(message));
    },

    /** A message as the server has it, however old it is; null when it is gone. Can fail. */
    async find(chatId: string, messageId: number): Promise<Message | null> {
      // The page before the next id ends with this message, if it exists.
      const last = (await requestPage(chatId, messageId + 1)).messages.at(-1);
      return last?.id === messageId ? last : null;
    },

    /** Live events of this chat come from now on: what was loaded before may have changed. */
    async isHeard(chatId: string): Promise<void> {
      if (!opened.has(chatId) && !opening.has(chatId)) return;
      doubt(chatId);
      await renew(chatId);
    },

    /** Brings every loaded chat up to date, one after the other; a newer call takes over. */
    async refreshAll(firstId: string | null): Promise<void> {
      const isLatest = beginRefresh();
      const chatIds = [...new Set([...Object.keys(read().lists), ...doubts.keys()])].sort(
        (one, other) => Number(other === firstId) - Number(one === firstId),
      );
      for (const chatId of chatIds) {
        if (!isLatest()) return;
        await ignoreFailure(
          renew(chatId, { isWanted: isLatest }),
          'the chat is gone, or the next connection tries again',
        );
      }
    },

    /** Live events were missed, and come again from now on. */
    connectionIsBack(): void {
      const underWay = [...pagesUnderWay].map(({ chatId }) => chatId);
      for (const chatId of new Set([...Object.keys(read().lists), ...underWay])) doubt(chatId);
      changes.tellMissed();
    },

    /** Live events may have been missed. Gives the function to call when it turns out that none were. */
    mayHaveMissed(): () => void {
      const sure = Object.keys(read().lists).filter(chatId => !doubts.has(chatId));
      for (const chatId of sure) doubt(chatId);
      const begun = sure.map(chatId => [chatId, doubts.get(chatId)] as const);
      return () => {
        // Where loading has begun to settle it, that goes on.
        for (const [chatId, one] of begun)
          if (!one?.hasNewest && doubts.get(chatId) === one) doubts.delete(chatId);
        write(read());
      };
    },

    /** While somebody reads older messages there, none are dropped. */
    hold(chatId: string, isHeld: boolean): void {
      if (isHeld) held.add(chatId);
      else held.delete(chatId);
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
