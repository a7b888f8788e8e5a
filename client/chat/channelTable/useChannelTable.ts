import { useEffect } from 'react';
import type { ChannelTable } from '#contract/chat/channelTables.ts';
import { useLoaded } from '#core/asking/useLoaded.ts';
import { within } from '#core/async.ts';
import { hearHub } from '#core/hub/hearHub.ts';
import { together } from '#core/listeners.ts';
import { keepSame } from '#core/records/sameRecords.ts';
import { api } from '#core/requests/api.ts';
import { Failure, failureText } from '#core/requests/failure.ts';
import { whileVisible } from '#core/whileVisible.ts';

const RELOAD_MS = 30_000;

/** This long after a channel is first opened, no message waits for the answer any more. */
const KNOWN_WITHIN_MS = 5_000;

export const IS_TABLE = "This channel is a table and doesn't show messages.";

/** Null where the channel can only be a chat. */
type Known = ChannelTable | null;

/** Shown at once at the return to a channel, until it is loaded again. */
const lastKnown = new Map<string, Known>();

/** The first answer for each channel, or the wait for it. Undefined where none came in time. */
const firstAnswers = new Map<string, Promise<Known | undefined>>();

function load(channelId: string): Promise<Known> {
  const answer = api.channelTable(channelId).catch(failure => {
    if (failure instanceof Failure && failure.status === 404) return null;
    throw failure;
  });
  if (!firstAnswers.has(channelId)) {
    // Most channels are chats, and messages are not kept waiting for long.
    const inTime = within(KNOWN_WITHIN_MS, answer).catch(() => undefined);
    firstAnswers.set(channelId, inTime);
  }
  return answer;
}

/**
 * Fails for a table, where nobody would ever read a message. Until the first answer it looks like a chat, and somebody may
 * have written there.
 */
export async function refuseInTable(channelId: string): Promise<void> {
  // Also when a later answer is there already: a message that waits for the first one must not be overtaken.
  const first = await firstAnswers.get(channelId);
  const table = lastKnown.has(channelId) ? lastKnown.get(channelId) : first;
  if (table?.enabled) throw new Failure('refused', IS_TABLE);
}

function follow(channelId: string, reload: () => void): () => void {
  window.addEventListener('focus', reload);
  return together([
    hearHub({ ChannelTableChanged: changed => changed.channelId === channelId && reload() }),
    whileVisible(RELOAD_MS, reload),
    () => window.removeEventListener('focus', reload),
  ]);
}

/**
 * A channel's table, kept up to date while the view is there. With `isFresh`, for copying from it, nothing is shown before
 * the first answer.
 */
export function useChannelTable(channelId: string, { isFresh = false } = {}) {
  const { data, error, reload } = useLoaded<Known>(channelId, {
    load: () => load(channelId),
    explain: failureText,
    follow: onChange => follow(channelId, onChange),
    keep: (known, table) => (known && table ? { ...table, rows: keepSame(known.rows, table.rows) } : table),
    known: isFresh ? undefined : lastKnown.get(channelId),
  });
  useEffect(() => {
    if (data !== undefined) lastKnown.set(channelId, data);
  }, [channelId, data]);
  return { table: data ?? null, isOnlyChat: data === null, error, reload };
}
