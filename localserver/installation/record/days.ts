import type { Database } from '../../database.ts';
import type { StoredMessage } from '../../messages/stored.ts';

export const DAY_MS = 86_400_000;

/** The UTC day of an ISO text: `2026-03-09`. */
export const dayOf = (at: string) => at.slice(0, 10);

/** A count for each of the last UTC days, the oldest first. */
export function perDay(days: number, times: Iterable<string>): Map<string, number> {
  const counts = new Map(
    Array.from({ length: days }, (_, day) => [
      dayOf(new Date(Date.now() - (days - 1 - day) * DAY_MS).toISOString()),
      0,
    ]),
  );
  for (const at of times) {
    const count = counts.get(dayOf(at));
    if (count !== undefined) counts.set(dayOf(at), count + 1);
  }
  return counts;
}

/** When the first of so many UTC days began, today being the last. */
export const firstOfDays = (days: number) => (Math.floor(Date.now() / DAY_MS) - days + 1) * DAY_MS;

/** What people have said since then, and whether only two can read it. */
export function* messagesSince({ messages, conversations }: Database, since: number) {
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
