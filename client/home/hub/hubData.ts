import { useEffect, useMemo } from 'react';
import type { FriendNow } from '#contract/people/profiles.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { type DenStats, denStatsEndpoints } from '#contract/places/denStats.ts';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { combineStops } from '#core/listeners.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { repeatWhileVisible } from '#core/page/repeatWhileVisible.ts';
import { friends, useFriends } from '#core/people/friends.ts';
import { api } from '#core/requests/api.ts';
import { makeApi } from '#core/requests/makeApi.ts';
import type { LiveRoom } from '#core/servers/liveRooms.ts';
import { followList, membersById, useServerLists } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';

const { denStats } = makeApi(denStatsEndpoints);

const HIGHLIGHTS_MS = 60_000;

/**
 * Loads the members of the servers that these rooms belong to, because the avatars of the people in the rooms need them.
 */
export function useRoomMembers(rooms: readonly LiveRoom[]): void {
  const serverIds = [...new Set(rooms.map(({ server }) => server.id))].sort().join(' ');
  useEffect(
    () => combineStops(serverIds.split(' ').flatMap(id => (id ? [followList(id, 'members')] : []))),
    [serverIds],
  );
}

/** Returns a function that finds a person among the user, their friends and the members of the given server. */
export function usePeople(): (userId: string, serverId?: string) => PublicUser | undefined {
  const user = useAuth(state => state.user);
  const allFriends = useFriends();
  const lists = useServerLists(state => state.byServer);
  return useMemo(() => {
    const people = new Map<string, PublicUser>(allFriends.map(friend => [friend.id, friend]));
    if (user) people.set(user.id, user);
    return (userId, serverId) =>
      people.get(userId) ?? membersById(lists[serverId ?? '']?.members ?? []).get(userId);
  }, [user, allFriends, lists]);
}

/** Calls back when a friend is added or removed, not when the list first loads. Returns a function that unsubscribes. */
const subscribeFriendCount = (change: () => void) =>
  friends.store.subscribe(({ data }, before) => {
    if (before.data && data && data.length !== before.data.length) change();
  });

export const useHighlights = () =>
  useLoaded('highlights', {
    load: () => api.highlights(),
    getErrorText: () => 'Could not load friend highlights.',
    // New friends may have highlights, too.
    follow: reload => combineStops([repeatWhileVisible(HIGHLIGHTS_MS, reload), subscribeFriendCount(reload)]),
  });

const NOTHING: ReadonlyMap<string, FriendNow> = new Map();

export function useFriendsNow(): ReadonlyMap<string, FriendNow> {
  const { data = NOTHING } = useLoaded('now', {
    load: async () => new Map((await api.friendsNow()).map(entry => [entry.userId, entry])),
    follow: reload =>
      combineStops([subscribeHubEvents({ DirectoryChanged: reload }), subscribeFriendCount(reload)]),
  });
  return data;
}

export const useDenStats = (userId: string): DenStats | undefined =>
  useLoaded(userId, { load: () => denStats(userId) }).data;
