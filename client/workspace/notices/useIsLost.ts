import { useEffect, useState } from 'react';
import { useChat } from '#core/messages/chat.ts';

/** Shorter interruptions are nobody's concern. */
const TOLD_AFTER_MS = 2_500;

/** Whether the live connection has been gone for a while, once it had been there. */
export function useIsLost(): boolean {
  const isAway = useChat(({ ready, connected }) => ready && !connected);
  const [isLong, setLong] = useState(false);
  useEffect(() => {
    if (!isAway) return;
    const timer = setTimeout(setLong, TOLD_AFTER_MS, true);
    return () => {
      clearTimeout(timer);
      setLong(false);
    };
  }, [isAway]);
  return isAway && isLong;
}
