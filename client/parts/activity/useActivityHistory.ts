import { useMemo } from 'react';
import type { FriendActivity } from '#contract/people/activity.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { combineStops } from '#core/listeners.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { subscribeWindowEvent } from '#core/page/windowEvents.ts';
import { usePresence } from '#core/people/presence.ts';
import { api } from '#core/requests/api.ts';
import { getServerTime } from '#core/time/serverTime.ts';
import { useClock } from '#core/time/useClock.ts';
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

/** Calls `onChange` when the history may have changed. Returns a function that unsubscribes. */
function followActivity(onChange: () => void): () => void {
  const timer = setInterval(onChange, ACTIVITY_POLL_MS);
  window.addEventListener('focus', onChange);
  return combineStops([
    subscribeWindowEvent('watch-library-changed', onChange),
    // When someone starts another game, their history changes.
    usePresence.subscribe((now, before) => now.activities !== before.activities && onChange()),
    () => clearInterval(timer),
    () => window.removeEventListener('focus', onChange),
  ]);
}

/**
 * Returns what people are playing, and what they have recently played and watched. `members` are the user's friends or the
 * members of a server, and `id` identifies the user or that server. Updated while it is shown.
 */
export function useActivityHistory(
  scope: keyof typeof LOADS,
  id: string,
  members: readonly PublicUser[],
  excluded = NOBODY,
) {
  const activities = usePresence(state => state.activities);
  const now = useClock(ACTIVITY_CLOCK_MS);
  const {
    data: history,
    error,
    reload,
  } = useLoaded(id ? `${scope}:${id}` : null, {
    load: () => LOADS[scope](id),
    getErrorText: () => 'Could not load activity history.',
    follow: followActivity,
    // Reload when the members change, because new members have a history, too.
    version: members.length,
  });
  const entries = useMemo(
    () =>
      mergeActivityFeed({
        members,
        games: history?.games ?? [],
        watched: history?.watched ?? [],
        activities,
        excluded,
        now: Math.max(now.getTime(), getServerTime()),
      }),
    [members, history, activities, excluded, now],
  );
  return { entries, isKnown: history !== undefined, error, reload };
}
