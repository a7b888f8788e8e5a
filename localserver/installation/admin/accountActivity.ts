/*
 * Gathers one person's activity for admins. A single pass over the messages of the last 30 days
 * yields the daily counts, the direct message figures, the latest message and the busiest minute.
 * The person's audit events then yield addresses and devices. Direct messages are counted
 * separately and don't appear in the daily counts.
 */
import type { AdminAccountActivity } from '#contract/installation/adminRecords.ts';
import type { Database } from '../../database.ts';
import type { Account } from '../../people/accounts.ts';
import type { StoredAuditEvent } from '../installation.ts';
import { getNewestEvents } from '../record/auditLog.ts';
import { createMinuteCounts } from '../record/bursts.ts';
import { countPerDay, DAY_MS, getFirstDayStart, getMessagesSince } from '../record/days.ts';

const DAYS = 30;
const MAX_LISTED = 10;

/** Counts how often each value occurs in a person's events. The most recent value comes first. */
function countValues(events: readonly StoredAuditEvent[], field: 'ip' | 'userAgent') {
  // Expects the newest event first: a Map keeps the order of insertion, and `last` is set only
  // when a value first turns up. Events from A, B, A give A with 2, then B with 1.
  const found = new Map<string, { count: number; readonly last: string }>();
  for (const event of events) {
    const value = event[field];
    if (!value) continue;
    const entry = found.get(value);
    if (entry) entry.count += 1;
    else found.set(value, { count: 1, last: event.at });
  }
  return [...found].slice(0, MAX_LISTED);
}

export function accountActivity(database: Database, { id }: Account): AdminAccountActivity {
  const channelTimes: string[] = [];
  const conversations = new Set<string>();
  const minutes = createMinuteCounts();
  // Only the last 7 days go into the minute counts, so the peak covers a shorter time than the
  // other message figures.
  const weekAgo = new Date(Date.now() - 7 * DAY_MS).toISOString();
  let directMessages = 0;
  let lastMessageAt: string | null = null;
  for (const { message, isDirect } of getMessagesSince(database, getFirstDayStart(DAYS))) {
    const { authorId, createdAt, chatId } = message;
    if (authorId !== id) continue;
    // ISO times sort as text, so this finds the latest message in whatever order they arrive. It
    // stays null without a message in the period.
    if (!lastMessageAt || createdAt > lastMessageAt) lastMessageAt = createdAt;
    if (createdAt >= weekAgo) minutes.add(id, createdAt);
    if (isDirect) {
      directMessages += 1;
      conversations.add(chatId);
    } else {
      channelTimes.push(createdAt);
    }
  }
  // There is no limit here, because the counts need all of the person's events; `countValues`
  // shortens the lists afterwards.
  const events = getNewestEvents(database, Number.POSITIVE_INFINITY, ({ actorId }) => actorId === id);
  return {
    days: [...countPerDay(DAYS, channelTimes)].map(([date, messages]) => ({ date, messages })),
    messages: channelTimes.length,
    directMessages,
    conversations: conversations.size,
    lastMessageAt,
    peakPerMinute: minutes.peakOf(id),
    addresses: countValues(events, 'ip').map(([ip, when]) => ({ ip, ...when })),
    devices: countValues(events, 'userAgent').map(([userAgent, when]) => ({ userAgent, ...when })),
  };
}
