import { useMemo } from 'react';
import type { FriendActivity } from '#contract/people/activity.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { useLoaded } from '#core/asking/useLoaded.ts';
import { together } from '#core/listeners.ts';
import { usePresence } from '#core/people/presence.ts';
import { api } from '#core/requests/api.ts';
import { serverNow } from '#core/time/serverNow.ts';
import { useClock } from '#core/time/useClock.ts';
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

/** Gives the function that ends it. */
function followActivity(onChange: () => void): () => void {
  const timer = setInterval(onChange, ACTIVITY_POLL_MS);
  window.addEventListener('focus', onChange);
  return together([
    hear('watch-library-changed', onChange),
    // Who plays something else has a new history.
    usePresence.subscribe((now, before) => now.activities !== before.activities && onChange()),
    () => clearInterval(timer),
    () => window.removeEventListener('focus', onChange),
  ]);
}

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
  const {
    data: history,
    error,
    reload,
  } = useLoaded(id ? `${scope}:${id}` : null, {
    load: () => LOADS[scope](id),
    explain: () => 'Could not load activity history.',
    follow: followActivity,
    // Who comes has done something, too.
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
        now: Math.max(now.getTime(), serverNow()),
      }),
    [members, history, activities, excluded, now],
  );
  return { entries, isKnown: history !== undefined, error, reload };
}
