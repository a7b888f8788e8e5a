import { useEffect } from 'react';
import type { ChannelTable } from '#contract/chat/channelTables.ts';
import { useLoaded } from '#core/asking/useLoaded.ts';
import { hearHub } from '#core/hub/hearHub.ts';
import { together } from '#core/listeners.ts';
import { keepSame } from '#core/records/sameRecords.ts';
import { api } from '#core/requests/api.ts';
import { Failure, failureText } from '#core/requests/failure.ts';
import { whileVisible } from '#core/whileVisible.ts';

const RELOAD_MS = 30_000;

/** Null where the channel can only be a chat. */
type Known = ChannelTable | null;

/** Shown at once at the return to a channel, until it is loaded again. */
const lastKnown = new Map<string, Known>();

const load = (channelId: string): Promise<Known> =>
  api.channelTable(channelId).catch(failure => {
    if (failure instanceof Failure && failure.status === 404) return null;
    throw failure;
  });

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
