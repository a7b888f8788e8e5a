import type { Database } from '../../database.ts';
import type { StoredMessage } from '../../messages/stored.ts';

export const DAY_MS = 86_400_000;

/** Returns the UTC date of an ISO text, such as `2026-03-09`. */
export const getUtcDay = (at: string) => at.slice(0, 10);

/** Counts how many of these times fall on each of the last UTC days, oldest first. */
export function countPerDay(days: number, times: Iterable<string>): Map<string, number> {
  const counts = new Map(
    Array.from({ length: days }, (_, day) => [
      getUtcDay(new Date(Date.now() - (days - 1 - day) * DAY_MS).toISOString()),
      0,
    ]),
  );
  for (const at of times) {
    const count = counts.get(getUtcDay(at));
    if (count !== undefined) counts.set(getUtcDay(at), count + 1);
  }
  return counts;
}

/** Returns the start of the first of the last `days` UTC days, including today. */
export const getFirstDayStart = (days: number) => (Math.floor(Date.now() / DAY_MS) - days + 1) * DAY_MS;

/** All messages since this time. `isDirect` is true for those in direct conversations. Leaves out system messages. */
export function* getMessagesSince({ messages, conversations }: Database, since: number) {
  const oldest = new Date(since).toISOString();
  for (const [chatId, list] of messages) {
    const isDirect = conversations.has(chatId);
    for (let at = list.length - 1; at >= 0; at -= 1) {
      const message: StoredMessage | undefined = list[at];
      if (!message || message.createdAt < oldest) break;
      if (!message.systemType) yield { message, isDirect };
    }
  }
}
