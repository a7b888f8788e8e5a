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

/** Ids of users. All other sets are subsets of `online`. */
type PresenceSets = {
  readonly online: ReadonlySet<string>;
  readonly away: ReadonlySet<string>;
  readonly dnd: ReadonlySet<string>;
  readonly phone: ReadonlySet<string>;
  /** People who are in their own den. */
  readonly denUsers: ReadonlySet<string>;
};

type Presence = PresenceSets & {
  readonly activities: ActivityMap;
  readonly spotifyActivities: SpotifyActivityMap;
  start(): () => void;
  /** Sets how others see the user. Rejects on failure. */
  setStatus(status: ChosenStatus): Promise<void>;
};

/**
 * Who is online, and what they are doing. After every wake-up, all of it is requested again. Most of it is unchanged,
 * and must not cause a render.
 */
export const usePresence = create<Presence>()((set, get) => {
  const replace = (kind: keyof PresenceSets) => (userIds: readonly string[]) => {
    const current = get()[kind];
    const received = new Set(userIds);
    if (received.size !== current.size || userIds.some(id => !current.has(id))) set({ [kind]: received });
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
        subscribeMissed(() => void silentCommand('RequestPresence')()),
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

/** Returns a person's presence. Bots are always online. */
export const usePresenceStatus = ({ id, isBot }: Pick<PublicUser, 'id' | 'isBot'>): PresenceStatus =>
  usePresence(sets => (isBot ? 'online' : presenceOf(id, sets)));

/** For views that show many people. Use `presenceOf` to get each person's status. */
export const usePresenceSets = (): StatusSets =>
  usePresence(useShallow(({ online, away, dnd }) => ({ online, away, dnd })));

/** False until the list of online people has arrived. It contains the user, so it is never empty. */
export const useIsPresenceKnown = () => usePresence(({ online }) => online.size > 0);

/** True if the person is in their own den. Only known for the user and their friends. */
export function useInMyRoom(userId: string): boolean {
  const isSelf = useAuth(({ user }) => user?.id === userId);
  const isFriend = useFriend(userId) !== undefined;
  const isThere = usePresence(({ online, denUsers }) => online.has(userId) && denUsers.has(userId));
  return (isSelf || isFriend) && isThere;
}
