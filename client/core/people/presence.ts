import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import type { ActivityMap, PresenceStatus, SpotifyActivityMap } from '#contract/people/presence.ts';
import type { ChosenStatus, PublicUser } from '#contract/people/session.ts';
import { subscribeHubLost } from '../hub/chatHub.ts';
import { command, silentCommand } from '../hub/commands.ts';
import { subscribeMissed } from '../hub/missed.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { combineStops } from '../listeners.ts';
import { reuseIfEqual } from '../records/equalRecords.ts';
import { useAuth } from '../session/auth.ts';
import { notifyAboutGames } from './activity/notifyAboutGames.ts';
import { useFriend } from './friends.ts';

/** Ids of users. The others are parts of `online`. */
type PresenceSets = {
  readonly online: ReadonlySet<string>;
  readonly away: ReadonlySet<string>;
  readonly dnd: ReadonlySet<string>;
  readonly phone: ReadonlySet<string>;
  /** Those inside their own den. */
  readonly denUsers: ReadonlySet<string>;
};

type Presence = PresenceSets & {
  readonly activities: ActivityMap;
  readonly spotifyActivities: SpotifyActivityMap;
  start(): () => void;
  /** How others see the user. A failure reaches the caller. */
  setStatus(status: ChosenStatus): Promise<void>;
};

/**
 * Who is here, and what they are doing. All of it is sent again after every wake-up, mostly unchanged, which must not
 * render anything.
 */
export const usePresence = create<Presence>()((set, get) => {
  const replace = (kind: keyof PresenceSets) => (userIds: readonly string[]) => {
    const known = get()[kind];
    const told = new Set(userIds);
    if (told.size !== known.size || userIds.some(id => !known.has(id))) set({ [kind]: told });
  };

  return {
    online: new Set(),
    away: new Set(),
    dnd: new Set(),
    phone: new Set(),
    denUsers: new Set(),
    activities: {},
    spotifyActivities: {},

    start: () =>
      combineStops([
        subscribeHubLost(() => set({ denUsers: new Set() })),
        // A first connection is told by itself.
        subscribeMissed(cause => cause !== 'start' && void silentCommand('RequestPresence')()),
        subscribeHubEvents({
          PresenceChanged: replace('online'),
          AwayChanged: replace('away'),
          DndChanged: replace('dnd'),
          PhoneChanged: replace('phone'),
          DenPresenceState: replace('denUsers'),
          DenPresenceChanged({ userId, inMyRoom }) {
            const denUsers = new Set(get().denUsers);
            if (inMyRoom) denUsers.add(userId);
            else denUsers.delete(userId);
            set({ denUsers });
          },
          ActivityChanged(sent) {
            const before = get().activities;
            const activities = reuseIfEqual(before, sent ?? {});
            set({ activities });
            notifyAboutGames(before, activities);
          },
          SpotifyActivityChanged: tracks =>
            set({ spotifyActivities: reuseIfEqual(get().spotifyActivities, tracks ?? {}) }),
        }),
      ]),

    async setStatus(status) {
      await command('SetStatus')(status);
      useAuth.getState().setStatusLocal(status);
    },
  };
});

type StatusSets = Pick<PresenceSets, 'online' | 'away' | 'dnd'>;

export function presenceOf(userId: string, { online, away, dnd }: StatusSets): PresenceStatus {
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
  usePresence(sets => (isBot ? 'online' : presenceOf(id, sets)));

/** For a view that shows many people. */
export const usePresenceSets = (): StatusSets =>
  usePresence(useShallow(({ online, away, dnd }) => ({ online, away, dnd })));

/** The user is on the list themselves, so an empty one has not come yet. */
export const useIsPresenceKnown = () => usePresence(({ online }) => online.size > 0);

/** Whether the person, oneself or a friend, is inside their own den. */
export function useInMyRoom(userId: string): boolean {
  const isSelf = useAuth(({ user }) => user?.id === userId);
  const isFriend = useFriend(userId) !== undefined;
  const isThere = usePresence(({ online, denUsers }) => online.has(userId) && denUsers.has(userId));
  return (isSelf || isFriend) && isThere;
}
