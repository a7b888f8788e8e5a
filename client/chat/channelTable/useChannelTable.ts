import { useEffect } from 'react';
import type { ChannelTable } from '#contract/chat/channelTables.ts';
import { withTimeout } from '#core/async.ts';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { combineStops } from '#core/listeners.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { repeatWhileVisible } from '#core/page/repeatWhileVisible.ts';
import { reuseEqualItems } from '#core/records/equalRecords.ts';
import { api } from '#core/requests/api.ts';
import { Failure, getFailureText } from '#core/requests/failure.ts';

const RELOAD_MS = 30_000;

/** Maximum time that a new message waits until the channel's type is known. */
const MAX_WAIT_MS = 5_000;

export const IS_TABLE = "This channel is a table and doesn't show messages.";

/** Null if the channel can only be a chat. */
type KnownTable = ChannelTable | null;

/**
 * The last known table of each channel. Shown immediately when the user returns to the channel,
 * until the table is reloaded.
 */
const lastKnown = new Map<string, KnownTable>();

/** The first response for each channel. Resolves to undefined if none arrives in time. */
const firstAnswers = new Map<string, Promise<KnownTable | undefined>>();

function loadTable(channelId: string): Promise<KnownTable> {
  const answer = api.channelTable(channelId).catch(failure => {
    if (failure instanceof Failure && failure.status === 404) return null;
    throw failure;
  });
  if (!firstAnswers.has(channelId)) {
    // Most channels are chats, so messages don't wait long for the channel's type.
    const inTime = withTimeout(MAX_WAIT_MS, answer).catch(() => undefined);
    firstAnswers.set(channelId, inTime);
  }
  return answer;
}

/**
 * Rejects if the channel is a table, where nobody would see a message. Until its type is known, the channel looks like a
 * chat, so the user may have written something.
 */
export async function rejectInTable(channelId: string): Promise<void> {
  // Waits for the first response even if a later one is known. Otherwise this message could overtake
  // one that is still waiting.
  const first = await firstAnswers.get(channelId);
  const table = lastKnown.has(channelId) ? lastKnown.get(channelId) : first;
  if (table?.enabled) throw new Failure('refused', IS_TABLE);
}

function followTable(channelId: string, reload: () => void): () => void {
  window.addEventListener('focus', reload);
  return combineStops([
    subscribeHubEvents({ ChannelTableChanged: changed => changed.channelId === channelId && reload() }),
    repeatWhileVisible(RELOAD_MS, reload),
    () => window.removeEventListener('focus', reload),
  ]);
}

/**
 * Returns a channel's table and keeps it up to date. Set `isFresh` if the caller copies the table: nothing is returned
 * before the first response, not even the last known version.
 */
export function useChannelTable(channelId: string, { isFresh = false } = {}) {
  const { data, error, reload } = useLoaded<KnownTable>(channelId, {
    load: () => loadTable(channelId),
    getErrorText: failure => getFailureText(failure, 'Could not load this channel.'),
    follow: onChange => followTable(channelId, onChange),
    keep: (known, table) =>
      known && table ? { ...table, rows: reuseEqualItems(known.rows, table.rows) } : table,
    known: isFresh ? undefined : lastKnown.get(channelId),
  });
  useEffect(() => {
    if (data !== undefined) lastKnown.set(channelId, data);
  }, [channelId, data]);
  return { table: data ?? null, isOnlyChat: data === null, error, reload };
}
