import { useMemo } from 'react';
import type { PresenceStatus } from '#contract/people/presence.ts';
import { useChat } from '../messages/chat.ts';
import { useSocial } from '../messages/social.ts';
import { useAuth } from '../session/auth.ts';

export type PresenceSets = {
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

/** For a view that shows many people: one look-up each. */
export function usePresenceSets(): PresenceSets {
  const online = useChat(state => state.online);
  const away = useChat(state => state.away);
  const dnd = useChat(state => state.dnd);
  return useMemo(
    () => ({ online: new Set(online), away: new Set(away), dnd: new Set(dnd) }),
    [online, away, dnd],
  );
}

/** Until the hub is up for the first time, an empty list of people does not mean that nobody is here. */
export const useIsPresenceKnown = () => useChat(state => state.ready);

/** Whether the person, oneself or a friend, is inside their own den. */
export function useInMyRoom(userId: string): boolean {
  const isSelf = useAuth(({ user }) => user?.id === userId);
  const isFriend = useSocial(({ friends }) => friends.some(({ id }) => id === userId));
  const isThere = useChat(
    ({ connected, online, denUsers }) => connected && online.includes(userId) && denUsers.includes(userId),
  );
  return (isSelf || isFriend) && isThere;
}
