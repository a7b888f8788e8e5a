import { useSyncExternalStore } from 'react';
import { useChat } from '#core/messages/chat.ts';
import { useDelayedFlag } from '#core/time/useDelayedFlag.ts';

/** Shorter interruptions are nobody's concern. */
const TOLD_AFTER_MS = 2_500;

const onVisibility = (callback: () => void) => {
  document.addEventListener('visibilitychange', callback);
  return () => document.removeEventListener('visibilitychange', callback);
};

/**
 * Whether the live connection has been gone for a while, once it had been there. What a phone loses in the pocket is back
 * a moment after one looks at it.
 */
export function useIsLost(): boolean {
  const isSeen = useSyncExternalStore(onVisibility, () => !document.hidden);
  const isAway = useChat(({ ready, connected }) => ready && !connected);
  return useDelayedFlag(isSeen && isAway, TOLD_AFTER_MS);
}
