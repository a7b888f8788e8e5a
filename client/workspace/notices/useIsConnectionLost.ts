import { useSyncExternalStore } from 'react';
import { useChat } from '#core/messages/chat.ts';
import { useDelayedFlag } from '#core/time/useDelayedFlag.ts';

/** Shorter interruptions aren't shown. */
const SHOWN_AFTER_MS = 2_500;

const onVisibility = (callback: () => void) => {
  document.addEventListener('visibilitychange', callback);
  return () => document.removeEventListener('visibilitychange', callback);
};

/**
 * Returns true if the live connection has been lost for a while after it had worked. Phones disconnect in the background,
 * and reconnect a moment after the user looks at them.
 */
export function useIsConnectionLost(): boolean {
  const isSeen = useSyncExternalStore(onVisibility, () => !document.hidden);
  const isDisconnected = useChat(({ ready, connected }) => ready && !connected);
  return useDelayedFlag(isSeen && isDisconnected, SHOWN_AFTER_MS);
}
