import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import type { StoredMessage } from './stored.ts';

const PAGE_SIZE = 50;
export const MAX_TEXT_LENGTH = 4000;

export type NewMessage = Pick<StoredMessage, 'chatId' | 'authorId' | 'content'> & Partial<StoredMessage>;

/** Returns the messages in a channel or conversation, oldest first. */
export function getMessages({ messages }: Database, chatId: string): StoredMessage[] {
  const existing = messages.get(chatId);
  if (existing) return existing;
  const none: StoredMessage[] = [];
  messages.set(chatId, none);
  return none;
}

/**
 * Returns the message that this one replies to, unless it was deleted. Only looks in the same channel or conversation, so
 * that people can't quote messages they aren't allowed to read.
 */
export function getRepliedMessage({ messageById }: Database, { chatId, replyToId }: StoredMessage) {
  const original = messageById.get(replyToId ?? 0);
  return original?.chatId === chatId ? original : undefined;
}

export function addMessage(database: Database, given: NewMessage): StoredMessage {
  database.newestMessageId += 1;
  const message: StoredMessage = {
    id: database.newestMessageId,
    createdAt: new Date().toISOString(),
    replyToId: null,
    forwardedFromName: null,
    attachment: null,
    systemType: null,
    callDurationSeconds: null,
    embed: null,
    editedAt: null,
    poll: null,
    isPinned: false,
    replyCount: 0,
    reactions: new Map(),
    seenBy: new Set(),
    ...given,
  };
  getMessages(database, message.chatId).push(message);
  database.messageById.set(message.id, message);
  const original = getRepliedMessage(database, message);
  if (original) original.replyCount += 1;
  return message;
}

export function findMessage({ messageById }: Database, id: number): StoredMessage {
  const message = messageById.get(id);
  if (!message) throw new Refusal(404, 'That message was deleted.');
  return message;
}

export function removeMessage(database: Database, message: StoredMessage) {
  const list = getMessages(database, message.chatId);
  list.splice(list.indexOf(message), 1);
  database.messageById.delete(message.id);
  const original = getRepliedMessage(database, message);
  if (original) original.replyCount -= 1;
}

/** Returns the newest messages, or the newest ones before this id. */
export function historyPage(database: Database, chatId: string, before = 'Infinity'): StoredMessage[] {
  const list = getMessages(database, chatId);
  const end = list.findLastIndex(({ id }) => id < Number(before)) + 1;
  return list.slice(Math.max(0, end - PAGE_SIZE), end);
}

export const getPins = (database: Database, chatId: string) =>
  getMessages(database, chatId).filter(({ isPinned }) => isPinned);
