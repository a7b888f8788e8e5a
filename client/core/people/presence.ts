import { useMemo } from 'react';
import { create } from 'zustand';
import type { ActivityMap, PresenceStatus, SpotifyActivityMap } from '#contract/people/presence.ts';
import type { ChosenStatus, PublicUser } from '#contract/people/session.ts';
import { subscribeHubLost } from '../hub/chatHub.ts';
import { command, quietCommand } from '../hub/commands.ts';
import { hearHub } from '../hub/hearHub.ts';
import { subscribeMissed } from '../hub/missed.ts';
import { together } from '../listeners.ts';
import { keepEqual } from '../sameRecords.ts';
import { useAuth } from '../session/auth.ts';
import { pingAboutGames } from './friendGamePing.ts';
import { useFriends } from './friends.ts';

/** Ids of users. The other lists are parts of `online`. */
type PresenceLists = {
  readonly online: readonly string[];
  readonly away: readonly string[];
  readonly dnd: readonly string[];
  readonly phone: readonly string[];
  /** Those inside their own den. */
  readonly denUsers: readonly string[];
};

type Presence = PresenceLists & {
  readonly activities: ActivityMap;
  readonly spotifyActivities: SpotifyActivityMap;
  start(): () => void;
  /** How others see the user. A failure reaches the caller. */
  setStatus(status: ChosenStatus): Promise<void>;
};

/**
 * Who is here, and what they are doing. All of it is sent again after every wake-up, mostly unchanged: then nothing may
 * render for it.
 */
export const usePresence = create<Presence>()((set, get) => {
  const replace = (list: keyof PresenceLists) => (userIds: readonly string[]) =>
    set({ [list]: keepEqual(get()[list], userIds) });

  return {
    online: [],
    away: [],
    dnd: [],
    phone: [],
    denUsers: [],
    activities: {},
    spotifyActivities: {},

    start: () =>
      together([
        subscribeHubLost(() => set({ denUsers: [] })),
        // A first connection is told by itself.
        subscribeMissed(cause => cause !== 'start' && void quietCommand('RequestPresence')()),
        hearHub({
          PresenceChanged: replace('online'),
          AwayChanged: replace('away'),
          DndChanged: replace('dnd'),
          PhoneChanged: replace('phone'),
          DenPresenceState: replace('denUsers'),
          DenPresenceChanged({ userId, inMyRoom }) {
            const others = get().denUsers.filter(id => id !== userId);
            set({ denUsers: inMyRoom ? [...others, userId] : others });
          },
          ActivityChanged(sent) {
            const before = get().activities;
            const activities = keepEqual(before, sent ?? {});
            set({ activities });
            pingAboutGames(before, activities);
          },
          SpotifyActivityChanged: tracks =>
            set({ spotifyActivities: keepEqual(get().spotifyActivities, tracks ?? {}) }),
        }),
      ]),

    async setStatus(status) {
      await command('SetStatus')(status);
      useAuth.getState().setStatusLocal(status);
    },
  };
});

type PresenceSets = {
  readonly online: ReadonlySet<string>;
  readonly away: ReadonlySet<string>;
  readonly dnd: ReadonlySet<string>;
};

export function presenceOf(userId: string, { online, away, dnd }: PresenceSets): PresenceStatus {
  if (!online.has(userId)) return 'offline';
  if (dnd.has(userId)) return 'dnd';
  return away.has(userId) ? 'idle' : 'online';
}

export const PRESENCE_LABELS: Readonly<Record<PresenceStatus, string>> = {
  online: 'Online',
  idle: 'Idle',
  dnd: 'Busy',
  offline: 'Offline',
};

/** One person's presence. Bots are always here. */
export const usePresenceStatus = ({ id, isBot }: Pick<PublicUser, 'id' | 'isBot'>): PresenceStatus =>
  usePresence(({ online, away, dnd }) => {
    if (isBot) return 'online';
    if (!online.includes(id)) return 'offline';
    if (dnd.includes(id)) return 'dnd';
    return away.includes(id) ? 'idle' : 'online';
  });

/** For a view that shows many people: one look-up each. */
export function usePresenceSets(): PresenceSets {
  const online = usePresence(state => state.online);
  const away = usePresence(state => state.away);
  const dnd = usePresence(state => state.dnd);
  return useMemo(
    () => ({ online: new Set(online), away: new Set(away), dnd: new Set(dnd) }),
    [online, away, dnd],
  );
}

/** Whoever hears the list is on it themselves, so an empty one has not come yet. */
export const useIsPresenceKnown = () => usePresence(({ online }) => online.length > 0);

/** Whether the person, oneself or a friend, is inside their own den. */
export function useInMyRoom(userId: string): boolean {
  const isSelf = useAuth(({ user }) => user?.id === userId);
  const isFriend = useFriends(({ friends }) => friends.some(({ id }) => id === userId));
  const isThere = usePresence(({ online, denUsers }) => online.includes(userId) && denUsers.includes(userId));
  return (isSelf || isFriend) && isThere;
}
