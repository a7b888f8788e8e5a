import { useEffect } from 'react';
import type { ChannelTable } from '#contract/chat/channelTables.ts';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { combineStops } from '#core/listeners.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { repeatWhileVisible } from '#core/page/repeatWhileVisible.ts';
import { reuseEqualItems } from '#core/records/equalRecords.ts';
import { api } from '#core/requests/api.ts';
import { Failure, getFailureText } from '#core/requests/failure.ts';

const RELOAD_MS = 30_000;

/** Null if the channel can only be a chat. */
type KnownTable = ChannelTable | null;

/**
 * The last known table of each channel. Shown immediately when the user returns to the channel,
 * until the table is reloaded.
 */
const lastKnown = new Map<string, KnownTable>();

const loadTable = (channelId: string): Promise<KnownTable> =>
  api.channelTable(channelId).catch(failure => {
    if (failure instanceof Failure && failure.status === 404) return null;
    throw failure;
  });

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
    merge: (shown, table) =>
      shown && table ? { ...table, rows: reuseEqualItems(shown.rows, table.rows) } : table,
    cached: isFresh ? undefined : lastKnown.get(channelId),
  });
  useEffect(() => {
    if (data !== undefined) lastKnown.set(channelId, data);
  }, [channelId, data]);
  return { table: data ?? null, isOnlyChat: data === null, error, reload };
}
