import type { MessageBase } from '#contract/chat/messages.ts';
import { getMessageBody } from '#rules/text/messagePreview.ts';
import { createIdleTimers } from '../async.ts';
import { subscribeSlept } from '../hub/missed.ts';
import { retryUntilAnswered } from '../hub/retryUntilAnswered.ts';
import { canNotifyUser } from '../people/blocks.ts';
import type { Conversation, ConversationPolls } from './conversation.ts';
import { createHistories } from './histories.ts';
import type { MessageChanges } from './messageChanges.ts';
import { createPinnedLists } from './pinnedLists.ts';
import { createUnreadCounts, type ReadMark, type UnreadByChat } from './unread/unreadCounts.ts';
import { validateMessage, validatePage } from './validateMessage.ts';

/**
 * The data that the stores of channels and of direct conversations have in common. Both are called chats here, and the
 * maps use their ids as keys.
 */
export type ChatsData<Message> = {
  /** The loaded messages, ascending by id. Unchanged messages stay the same objects. */
  readonly messages: Readonly<Record<string, readonly Message[]>>;
  /** True if the oldest message is loaded. */
  readonly historyComplete: Readonly<Record<string, boolean>>;
  /** The ids of people who are typing. */
  readonly typing: Readonly<Record<string, readonly string[]>>;
  readonly pinned: Readonly<Record<string, readonly Message[]>>;
  readonly unread: UnreadByChat;
};

export const NO_CHATS: ChatsData<never> = {
  messages: {},
  historyComplete: {},
  typing: {},
  pinned: {},
  unread: {},
};

type ReadingChats<Message> = {
  /** True if the newest messages are loaded, and no change to any loaded message may have been missed. */
  isCurrent(chatId: string): boolean;
  /** True if the newest messages are loaded, or the user isn't allowed to load them. */
  hasNewest(chatId: string): boolean;
  /**
   * Call this with true while the user is reading older messages or editing one, so that no loaded messages are dropped.
   */
  keepLoaded(chatId: string, isKept: boolean): void;
  /**
   * Call this when the end of the chat becomes visible: only then is it marked as read. Returns a function to call when the
   * end is no longer visible.
   */
  markEndVisible(chatId: string): () => void;
  /** Loads the newest page, unless it is loaded. Returns false on failure, and null if the server refuses. */
  loadHistory(chatId: string): Promise<boolean | null>;
  /** Loads the page before the oldest loaded message. Returns the number of added messages. Rejects on failure. */
  loadOlder(chatId: string): Promise<number>;
  /** Returns all messages after the given one. Rejects on failure. */
  since(chatId: string, messageId: number): Promise<readonly Message[]>;
  loadPins(chatId: string): Promise<void>;
};

/** The actions of a `Conversation`, for any chat of the store. */
type WritingInChats = Pick<Conversation, 'edit' | 'react' | 'pin'> & {
  send(chatId: string, ...message: Parameters<Conversation['send']>): Promise<void>;
  forward(chatId: string, ...message: Parameters<Conversation['forward']>): Promise<void>;
  remove(chatId: string, messageId: number): Promise<void>;
  createPoll(chatId: string, ...poll: Parameters<ConversationPolls['create']>): Promise<void>;
  readonly votePoll: ConversationPolls['vote'];
  readonly addPollOption: ConversationPolls['addOption'];
  readonly endPoll: ConversationPolls['end'];
  /** Never rejects. */
  notifyTyping(chatId: string): Promise<void>;
};

export type ChatsActions<Message> = ReadingChats<Message> & WritingInChats;

type Source<Message extends MessageBase> = {
  get(): ChatsData<Message>;
  set(changes: Partial<ChatsData<Message>>): void;
  /** Loads the page before the given message, or the newest page. */
  request(chatId: string, before?: number): Promise<readonly Message[]>;
  requestPins(chatId: string): Promise<readonly Message[]>;
  sendReadMark(chatId: string, mark: ReadMark): Promise<unknown>;
  onNewestLoaded(chatId: string): void;
  readonly changes: MessageChanges<Message>;
  /** True if messages include the number of their replies. */
  readonly hasThreads: boolean;
};

/** How long someone is shown as typing after the last event, unless their message arrives first. */
const TYPING_SHOWN_MS = 4_000;

/**
 * Manages the messages, pins, unread counts and typing indicators of a store, in the same way for channels
 * and direct conversations.
 */
export function createChats<Message extends MessageBase>(source: Source<Message>) {
  const { get, set, request, requestPins, sendReadMark, onNewestLoaded, changes, hasThreads } = source;
  const visibleEnds = new Set<string>();
  const histories = createHistories({
    read: () => ({ lists: get().messages, complete: get().historyComplete }),
    write: ({ lists, complete }) => set({ messages: lists, historyComplete: complete }),
    request: async (chatId, before) => validatePage(await request(chatId, before)),
    onNewestLoaded: chatId => visibleEnds.has(chatId) && onNewestLoaded(chatId),
    changes,
    hasThreads,
  });
  const isNewestVisible = (chatId: string) => histories.hasNewest(chatId) && visibleEnds.has(chatId);
  const pins = createPinnedLists({
    read: () => get().pinned,
    write: pinned => set({ pinned }),
    request: async chatId => (await requestPins(chatId)).map(validateMessage),
    changes,
  });
  const unread = createUnreadCounts({
    get: () => get().unread,
    set: counts => set({ unread: counts }),
    notifyServer: async (chatId, mark) => void (await retryUntilAnswered(() => sendReadMark(chatId, mark))),
    isNewestVisible,
  });

  const typingTimers = createIdleTimers(TYPING_SHOWN_MS);
  const getTypers = (chatId: string) => get().typing[chatId] ?? [];
  const showTypers = (chatId: string, userIds: readonly string[]) =>
    set({ typing: { ...get().typing, [chatId]: userIds } });
  function hideTyping(chatId: string, userId: string): void {
    typingTimers.cancel(`${chatId} ${userId}`);
    const others = getTypers(chatId).filter(id => id !== userId);
    if (others.length < getTypers(chatId).length) showTypers(chatId, others);
  }

  const reading: ReadingChats<Message> = {
    isCurrent: histories.isCurrent,
    hasNewest: histories.hasNewest,
    keepLoaded: histories.keepLoaded,
    markEndVisible(chatId) {
      visibleEnds.add(chatId);
      if (histories.hasNewest(chatId)) onNewestLoaded(chatId);
      return () => void visibleEnds.delete(chatId);
    },
    loadHistory: histories.open,
    loadOlder: histories.loadOlder,
    since: histories.since,
    loadPins: pins.load,
  };
  return {
    histories,
    pins,
    unread,
    /** True if the newest messages are loaded and the end of the chat is visible. */
    isNewestVisible,
    /**
     * After a sleep, treats the loaded messages as outdated, until the connection has answered or
     * they have been loaded again.
     */
    subscribeSleep: () =>
      subscribeSlept(async isAlive => {
        const nothingMissed = histories.handleWake();
        if (await isAlive) nothingMissed();
      }),
    getNewestId: histories.getNewestId,
    /** The stores expose these methods unchanged. */
    reading,

    showTyping(chatId: string, userId: string): void {
      if (!canNotifyUser(userId)) return;
      if (!getTypers(chatId).includes(userId)) showTypers(chatId, [...getTypers(chatId), userId]);
      typingTimers.restart(`${chatId} ${userId}`, () => hideTyping(chatId, userId));
    },
    /** Adds a new message. Returns it without its invalid parts. */
    addMessage<Sent extends Message>(chatId: string, sent: Sent, isActive: boolean): Sent {
      const message = validateMessage(sent);
      histories.append(chatId, message, isActive);
      hideTyping(chatId, message.authorId);
      return message;
    },
    /**
     * Returns the text that a notification shows for a message, or null if the message is no longer loaded, for
     * example because it was deleted.
     */
    findBody(chatId: string, messageId: number): string | null {
      const message = get().messages[chatId]?.find(({ id }) => id === messageId);
      return message ? getMessageBody(message) : null;
    },
    change: (chatId: string, message: Message) =>
      histories.change(chatId, message.id, validateMessage(message)),
    changePin(chatId: string, messageId: number, isPinned: boolean): void {
      histories.change(chatId, messageId, { isPinned } as Partial<Message>);
      void pins.refresh(chatId);
    },
  };
}

export type Chats<Message extends MessageBase> = ReturnType<typeof createChats<Message>>;
