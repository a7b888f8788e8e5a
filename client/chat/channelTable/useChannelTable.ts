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

/** After this long, a message no longer waits for the answer. */
const KNOWN_WITHIN_MS = 5_000;

export const IS_TABLE = 'This channel is a table and shows no messages.';

/** Null where the channel can only be a chat. */
type Known = ChannelTable | null;

/** Shown at once at the return to a channel, until it is loaded again. */
const lastKnown = new Map<string, Known>();

/** The newest answer for each channel, or the wait for it. */
const answers = new Map<string, Promise<Known>>();

function load(channelId: string): Promise<Known> {
  const answer = api.channelTable(channelId).catch(failure => {
    if (failure instanceof Failure && failure.status === 404) return null;
    throw failure;
  });
  answers.set(channelId, answer);
  return answer;
}

/**
 * Fails for a table, where nobody would ever read a message. Until the first answer it looks like a chat, and somebody may
 * have written there.
 */
export async function refuseInTable(channelId: string): Promise<void> {
  // While it is loaded again, nothing waits.
  let table = lastKnown.get(channelId);
  const answer = answers.get(channelId);
  // Most channels are chats.
  if (table === undefined && answer) table = await within(KNOWN_WITHIN_MS, answer).catch(() => null);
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
