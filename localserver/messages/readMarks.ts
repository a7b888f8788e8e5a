import { isSettledCall } from '#rules/isSettledCall.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import { getMessages } from './store.ts';

/** Marks everything up to this message as read, or all messages if the id is 0. The mark only moves forward. */
export function markRead(
  database: Database,
  { readUpTo, readAt }: Account,
  chatId: string,
  messageId: number,
) {
  const newest = getMessages(database, chatId).at(-1)?.id ?? 0;
  readUpTo.set(chatId, Math.max(readUpTo.get(chatId) ?? 0, messageId === 0 ? newest : messageId));
  readAt.set(chatId, new Date().toISOString());
}

/**
 * Counts unread messages from others, and their new entries in the channel's table. Leaves out everything from people the
 * user has blocked, and calls that were answered or declined.
 */
export function countUnread(
  database: Database,
  { id: userId, readUpTo, readAt, blocked }: Account,
  chatId: string,
): number {
  const mark = readUpTo.get(chatId) ?? 0;
  const list = getMessages(database, chatId);
  const messages = list
    .slice(list.findLastIndex(({ id }) => id <= mark) + 1)
    .filter(message => !isSettledCall(message));
  const lastVisit = readAt.get(chatId) ?? '';
  const entries = database.tables.get(chatId)?.rows.filter(({ createdAt }) => createdAt > lastVisit) ?? [];
  return [...messages, ...entries].filter(({ authorId }) => authorId !== userId && !blocked.has(authorId))
    .length;
}
