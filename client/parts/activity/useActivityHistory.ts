import { useCallback, useEffect, useMemo, useState } from 'react';
import type { FriendActivity } from '#contract/people/activity.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { latestOnly } from '#core/async.ts';
import { together } from '#core/listeners.ts';
import { usePresence } from '#core/people/presence.ts';
import { api } from '#core/requests/api.ts';
import { useClock } from '#core/useClock.ts';
import { hear } from '#core/windowEvents.ts';
import { mergeActivityFeed } from './activityFeed.ts';

const ACTIVITY_POLL_MS = 60_000;
const ACTIVITY_CLOCK_MS = 30_000;

const LOADS = {
  friends: () => api.friendActivity(),
  async server(serverId: string): Promise<FriendActivity> {
    const [games, watched] = await Promise.all([
      api.serverActivity(serverId),
      api.serverWatchActivity(serverId),
    ]);
    return { games, watched };
  },
};

const NOBODY: ReadonlySet<string> = new Set();

type Loaded = { readonly key: string; readonly history: FriendActivity | null };

/**
 * What these people play, and have played and watched lately: friends of the user with that id, or the members of the
 * server. Kept fresh while it is shown.
 */
export function useActivityHistory(
  scope: keyof typeof LOADS,
  id: string,
  members: readonly PublicUser[],
  excluded = NOBODY,
) {
  const activities = usePresence(state => state.activities);
  const now = useClock(ACTIVITY_CLOCK_MS);
  const [loaded, setLoaded] = useState<Loaded>();
  const [begin] = useState(latestOnly);
  const key = `${scope}:${id}`;

  /** Never fails. */
  const load = useCallback(async () => {
    const isLatest = begin();
    const history = await LOADS[scope](id).catch(error => {
      console.error('Could not load activity history', error);
      return null;
    });
    if (isLatest()) setLoaded({ key, history });
  }, [begin, scope, id, key]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: who plays something else has a new history
  useEffect(() => {
    if (!id) return;
    void load();
    const timer = setInterval(load, ACTIVITY_POLL_MS);
    window.addEventListener('focus', load);
    return together([
      hear('watch-library-changed', load),
      () => clearInterval(timer),
      () => window.removeEventListener('focus', load),
      // What is still on its way has nowhere to go.
      begin,
    ]);
  }, [id, load, begin, members, activities]);

  const current = loaded?.key === key ? loaded : undefined;
  const history = current?.history;
  const entries = useMemo(
    () =>
      mergeActivityFeed({
        members,
        games: history?.games ?? [],
        watched: history?.watched ?? [],
        activities,
        excluded,
        now: Math.max(now.getTime(), Date.now()),
      }),
    [members, history, activities, excluded, now],
  );
  return { entries, isKnown: current !== undefined, error: current?.history === null, retry: load };
}
