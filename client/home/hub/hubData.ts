import { useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import type { Highlights } from '#contract/people/activity.ts';
import type { FriendNow } from '#contract/people/profiles.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { type DenStats, denEndpoints } from '#contract/places/dens.ts';
import { ignoreFailure } from '#core/async.ts';
import { hearHub } from '#core/hub/hearHub.ts';
import { together } from '#core/listeners.ts';
import { useSocial } from '#core/messages/social.ts';
import { canVisitDens } from '#core/navigation/denVisit.ts';
import { api } from '#core/requests/api.ts';
import { makeApi } from '#core/requests/makeApi.ts';
import type { LiveRoom } from '#core/servers/liveRooms.ts';
import { followList, membersById, useServerLists } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';

const { denStats } = makeApi(denEndpoints);

const HIGHLIGHTS_MS = 60_000;

/** Has the members of the servers of these rooms loaded, who give the rooms their faces. */
export function useFacesOf(rooms: readonly LiveRoom[]): void {
  const serverIds = [...new Set(rooms.map(({ server }) => server.id))].sort().join(' ');
  useEffect(
    () => together(serverIds.split(' ').flatMap(id => (id ? [followList(id, 'members')] : []))),
    [serverIds],
  );
}

/** Looks somebody up among all whom the client knows. */
export function usePeople(): (userId: string, serverId?: string) => PublicUser | undefined {
  const user = useAuth(state => state.user);
  const friends = useSocial(state => state.friends);
  const lists = useServerLists(state => state.byServer);
  return useMemo(() => {
    const known = new Map<string, PublicUser>(friends.map(friend => [friend.id, friend]));
    if (user) known.set(user.id, user);
    return (userId, serverId) =>
      known.get(userId) ?? membersById(lists[serverId ?? '']?.members ?? []).get(userId);
  }, [user, friends, lists]);
}

const subscribeVisibility = (onChange: () => void) => {
  document.addEventListener('visibilitychange', onChange);
  return () => document.removeEventListener('visibilitychange', onChange);
};
const usePageIsHidden = () => useSyncExternalStore(subscribeVisibility, () => document.hidden);

/** Calls back when friends come or go, not when the client first learns who they are. Gives the function that ends it. */
const hearFriendCount = (change: () => void) =>
  useSocial.subscribe(({ friends }, before) => {
    if (before.loaded && friends.length !== before.friends.length) change();
  });

/** What friends did lately and who is in the user's room; null until it is known. Fresh every minute while one can see it. */
export function useHighlights(): Highlights | null {
  const [highlights, setHighlights] = useState<Highlights | null>(null);
  const isHidden = usePageIsHidden();
  useEffect(() => {
    if (isHidden) return;
    let isOver = false;
    const load = async () => {
      const loaded = await api.highlights().catch(error => {
        console.error('Could not load friend highlights', error);
        return null;
      });
      if (!isOver) setHighlights(loaded);
    };
    void load();
    const timer = setInterval(load, HIGHLIGHTS_MS);
    // New friends have news of their own.
    const stop = hearFriendCount(load);
    return () => {
      isOver = true;
      clearInterval(timer);
      stop();
    };
  }, [isHidden]);
  return highlights;
}

/** The moods of friends and of the user, and what they say they are up to, by user id. */
export function useFriendsNow(): ReadonlyMap<string, FriendNow> {
  const [now, setNow] = useState<ReadonlyMap<string, FriendNow>>(new Map());
  useEffect(() => {
    let isOver = false;
    const load = () =>
      ignoreFailure(
        api.friendsNow().then(list => {
          if (!isOver) setNow(new Map(list.map(entry => [entry.userId, entry])));
        }),
        'the moods shown stay the last ones known',
      );
    void load();
    const stop = together([hearHub({ DirectoryChanged: load }), hearFriendCount(load)]);
    return () => {
      isOver = true;
      stop();
    };
  }, []);
  return now;
}

/** How the user's own room is liked; null until it is known, and where there are no rooms. */
export function useDenStats(userId: string): DenStats | null {
  const [stats, setStats] = useState<DenStats | null>(null);
  useEffect(() => {
    if (!canVisitDens()) return;
    let isOver = false;
    void ignoreFailure(
      denStats(userId).then(loaded => {
        if (!isOver) setStats(loaded);
      }),
      'the figures stay at nothing',
    );
    return () => {
      isOver = true;
    };
  }, [userId]);
  return stats;
}
