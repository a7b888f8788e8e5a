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
import {
  createUnreadCounts,
  type ReadEventName,
  type ReadMark,
  type UnreadByChat,
} from './unread/unreadCounts.ts';
import { validateMessage, validatePage } from './validateMessage.ts';

/**
 * What the stores of channels and of direct conversations hold alike. A channel or conversation is a chat here, and maps are by
 * its id.
 */
export type ChatsData<Message> = {
  /** The loaded messages, ascending by id. A message that did not change stays the same object. */
  readonly messages: Readonly<Record<string, readonly Message[]>>;
  /** The oldest message is loaded. */
  readonly historyComplete: Readonly<Record<string, boolean>>;
  /** The ids of those who are writing. */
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
  /** All that is loaded is as the server has it, the newest messages among it. */
  isCurrent(chatId: string): boolean;
  /** The newest messages are there, or those that the user may read. */
  hasNewest(chatId: string): boolean;
  /** While the user reads older messages there, none are dropped. */
  holdHistory(chatId: string, isHeld: boolean): void;
  /** The end of the chat is in view: only then does it become read. Gives the function to call when that is over. */
  followChat(chatId: string): () => void;
  /** Loads the newest page, unless it is there. Gives false when that fails, and null when the server refuses it. */
  loadHistory(chatId: string): Promise<boolean | null>;
  /** Loads the page before the oldest loaded message and gives the number of messages added. Can fail. */
  loadOlder(chatId: string): Promise<number>;
  /** What has been said there after the messages that `isOlder` knows. Can fail. */
  since(chatId: string, isOlder: (message: Message) => boolean): Promise<readonly Message[]>;
  /** A message as the server has it, however old it is; null when it is gone. Can fail. */
  find(chatId: string, messageId: number): Promise<Message | null>;
  loadPins(chatId: string): Promise<void>;
};

/** What `Conversation` tells of, for any chat of the store. */
type WritingInChats = Pick<Conversation, 'edit' | 'react' | 'pin'> & {
  send(chatId: string, ...message: Parameters<Conversation['send']>): Promise<void>;
  forward(chatId: string, ...message: Parameters<Conversation['forward']>): Promise<void>;
  remove(chatId: string, messageId: number): Promise<void>;
  createPoll(chatId: string, ...poll: Parameters<ConversationPolls['create']>): Promise<void>;
  readonly votePoll: ConversationPolls['vote'];
  readonly addPollOption: ConversationPolls['addOption'];
  readonly endPoll: ConversationPolls['end'];
  /** Never fails. */
  notifyTyping(chatId: string): Promise<void>;
};

export type ChatsActions<Message> = ReadingChats<Message> & WritingInChats;

type Source<Message extends MessageBase> = {
  get(): ChatsData<Message>;
  set(changes: Partial<ChatsData<Message>>): void;
  /** A page before the given message, or the newest one. */
  request(chatId: string, before?: number): Promise<readonly Message[]>;
  requestPins(chatId: string): Promise<readonly Message[]>;
  sendReadMark(chatId: string, mark: ReadMark): Promise<unknown>;
  /** The event that tells the user's other windows. */
  readonly readNews: ReadEventName;
  /** The newest page is there. */
  onNewest(chatId: string): void;
  readonly changes: MessageChanges<Message>;
  /** Messages tell how often they were answered. */
  readonly hasThreads: boolean;
};

/** Someone counts as writing until this long after the last sign of it, or until the message is there. */
const TYPING_SHOWN_MS = 4_000;

/** The messages, pins, unread counts and signs of writing of a store: the same for channels and direct conversations. */
export function createChats<Message extends MessageBase>(source: Source<Message>) {
  const { get, set, request, requestPins, sendReadMark, readNews, onNewest, changes, hasThreads } = source;
  /** Chats with their end in view. */
  const followed = new Set<string>();
  const histories = createHistories({
    read: () => ({ lists: get().messages, complete: get().historyComplete }),
    write: ({ lists, complete }) => set({ messages: lists, historyComplete: complete }),
    request: async (chatId, before) => validatePage(await request(chatId, before)),
    retryUntilAnswered,
    onNewest: chatId => followed.has(chatId) && onNewest(chatId),
    changes,
    hasThreads,
  });
  const showsNewest = (chatId: string) => histories.hasNewest(chatId) && followed.has(chatId);
  const pins = createPinnedLists({
    read: () => get().pinned,
    write: pinned => set({ pinned }),
    request: async chatId => (await requestPins(chatId)).map(validateMessage),
    changes,
  });
  const unread = createUnreadCounts({
    news: readNews,
    get: () => get().unread,
    set: counts => set({ unread: counts }),
    notifyServer: async (chatId, mark) => void (await retryUntilAnswered(() => sendReadMark(chatId, mark))),
    showsNewest,
  });

  const typingShown = createIdleTimers(TYPING_SHOWN_MS);
  const typersIn = (chatId: string) => get().typing[chatId] ?? [];
  const showTypers = (chatId: string, userIds: readonly string[]) =>
    set({ typing: { ...get().typing, [chatId]: userIds } });
  function endTyping(chatId: string, userId: string): void {
    typingShown.cancel(`${chatId} ${userId}`);
    const others = typersIn(chatId).filter(id => id !== userId);
    if (others.length < typersIn(chatId).length) showTypers(chatId, others);
  }

  const reading: ReadingChats<Message> = {
    isCurrent: histories.isCurrent,
    hasNewest: histories.hasNewest,
    holdHistory: histories.hold,
    followChat(chatId) {
      followed.add(chatId);
      if (histories.hasNewest(chatId)) onNewest(chatId);
      return () => void followed.delete(chatId);
    },
    loadHistory: histories.open,
    loadOlder: histories.loadOlder,
    since: histories.since,
    find: histories.find,
    loadPins: pins.load,
  };
  return {
    histories,
    pins,
    unread,
    /** The newest messages are there, and their end is in view. */
    showsNewest,
    /** After a sleep, what is loaded holds once the connection has answered, or once it has been loaded again. */
    followSleep: () =>
      subscribeSlept(async isAlive => {
        const nothingMissed = histories.mayHaveMissed();
        if (await isAlive) nothingMissed();
      }),
    newestIn: (chatId: string) => get().messages[chatId]?.at(-1)?.id ?? 0,
    /** The part that becomes the store's own actions. */
    reading,

    typing(chatId: string, userId: string): void {
      if (!canNotifyUser(userId)) return;
      if (!typersIn(chatId).includes(userId)) showTypers(chatId, [...typersIn(chatId), userId]);
      typingShown.restart(`${chatId} ${userId}`, () => endTyping(chatId, userId));
    },
    /** Takes in a new message. Gives it as it can be shown. */
    take<Sent extends Message>(chatId: string, sent: Sent, isActive: boolean): Sent {
      const message = validateMessage(sent);
      histories.append(chatId, message, isActive);
      endTyping(chatId, message.authorId);
      return message;
    },
    /** What a notification says of a message; null once that is deleted. */
    bodyOf(chatId: string, messageId: number): string | null {
      const message = get().messages[chatId]?.find(({ id }) => id === messageId);
      return message ? getMessageBody(message) : null;
    },
    change: (chatId: string, message: Message) =>
      histories.change(chatId, message.id, validateMessage(message)),
    changePin(chatId: string, messageId: number, isPinned: boolean): void {
      histories.change(chatId, messageId, { isPinned } as Partial<Message>);
      void pins.changed(chatId);
    },
  };
}

export type Chats<Message extends MessageBase> = ReturnType<typeof createChats<Message>>;
