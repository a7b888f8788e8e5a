import { useEffect, useMemo, useState } from 'react';
import type { ChannelTable } from '#contract/talk/channelTables.ts';
import { latestOnly } from '#core/async.ts';
import { userErrorText } from '#core/errorText.ts';
import { subscribeHubReconnected } from '#core/hub/chatHub.ts';
import { hearHub } from '#core/hub/hearHub.ts';
import { together } from '#core/listeners.ts';
import { api } from '#core/requests/api.ts';
import { ApiError } from '#core/requests/apiError.ts';
import { keepSame } from '#core/sameRecords.ts';

const RELOAD_MS = 30_000;

type Known = {
  /** Null until it is known, and where the channel can only be a chat. */
  readonly table: ChannelTable | null;
  readonly isOnlyChat: boolean;
  /** Why the last reading failed. */
  readonly error: string;
};

const UNKNOWN: Known = { table: null, isOnlyChat: false, error: '' };

/** So that a channel one returns to is at once what it was. */
const lastKnown = new Map<string, Known>();

function withAnswer({ table: before }: Known, table: ChannelTable): Known {
  const rows = keepSame(before?.rows ?? [], table.rows);
  return { table: { ...table, rows }, isOnlyChat: false, error: '' };
}

function withFailure(known: Known, failure: unknown): Known {
  const isOnlyChat = failure instanceof ApiError && failure.status === 404;
  return isOnlyChat ? { ...UNKNOWN, isOnlyChat } : { ...known, error: userErrorText(failure) };
}

/**
 * A channel's table, kept up to date while the view is there. `reload` finishes when that is done, and never fails.
 * Whoever copies from it needs `isFresh`: then nothing is shown before the first answer.
 */
export function useChannelTable(channelId: string, { isFresh = false } = {}) {
  const [known, setKnown] = useState(() => ({
    ...((!isFresh && lastKnown.get(channelId)) || UNKNOWN),
    error: '',
  }));

  const reload = useMemo(() => {
    const begin = latestOnly();
    return async () => {
      const isLatest = begin();
      const next = await api.channelTable(channelId).then(
        table => (before: Known) => withAnswer(before, table),
        failure => (before: Known) => withFailure(before, failure),
      );
      if (isLatest()) setKnown(next);
    };
  }, [channelId]);

  useEffect(() => void lastKnown.set(channelId, known), [channelId, known]);

  useEffect(() => {
    const reloadInView = () => {
      if (!document.hidden) void reload();
    };
    void reload();
    window.addEventListener('focus', reloadInView);
    document.addEventListener('visibilitychange', reloadInView);
    const timer = setInterval(reloadInView, RELOAD_MS);
    return together([
      hearHub({ ChannelTableChanged: changed => changed.channelId === channelId && void reload() }),
      subscribeHubReconnected(reload),
      () => {
        window.removeEventListener('focus', reloadInView);
        document.removeEventListener('visibilitychange', reloadInView);
        clearInterval(timer);
      },
    ]);
  }, [channelId, reload]);

  return { ...known, reload };
}
