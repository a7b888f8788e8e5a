/*
 * Works out one person's status from three lists of ids in the chat store. The hook turns the
 * lists into sets, and presenceOf looks an id up in them.
 */
import { useMemo } from 'react';
import type { PresenceStatus } from '../../../../contract/people/presence.ts';
import { useChat } from '../../../core/live/chat.ts';

type PresenceSets = {
  readonly online: ReadonlySet<string>;
  readonly away: ReadonlySet<string>;
  readonly dnd: ReadonlySet<string>;
};

export function presenceOf(userId: string, { online, away, dnd }: PresenceSets): PresenceStatus {
  // The order sets the precedence: an id in away but not in online is offline, and one in all
  // three sets is dnd.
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

export function usePresenceSets(): PresenceSets {
  const online = useChat(state => state.online);
  const away = useChat(state => state.away);
  const dnd = useChat(state => state.dnd);
  // The sets are rebuilt only when a list is replaced, so their identity is stable between
  // renders.
  return useMemo(
    () => ({ online: new Set(online), away: new Set(away), dnd: new Set(dnd) }),
    [online, away, dnd],
  );
}
