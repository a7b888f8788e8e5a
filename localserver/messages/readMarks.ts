import { isSettledCall } from '#rules/isSettledCall.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import { getMessages } from './store.ts';

/** Marks everything up to this message as read, or all messages if the id is 0. The mark only moves forward. */
export function markRead(database: Database, { readUpTo }: Account, chatId: string, messageId: number) {
  const newest = getMessages(database, chatId).at(-1)?.id ?? 0;
  readUpTo.set(chatId, Math.max(readUpTo.get(chatId) ?? 0, messageId === 0 ? newest : messageId));
}

/** Counts unread messages from others. Leaves out people the user has blocked, and calls that were answered or declined. */
export function countUnread(
  database: Database,
  { id: userId, readUpTo, blocked }: Account,
  chatId: string,
): number {
  const mark = readUpTo.get(chatId) ?? 0;
  const list = getMessages(database, chatId);
  return list
    .slice(list.findLastIndex(({ id }) => id <= mark) + 1)
    .filter(one => one.authorId !== userId && !blocked.has(one.authorId) && !isSettledCall(one)).length;
}
