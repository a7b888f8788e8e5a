import { useChat } from '#core/messages/chat.ts';
import { useDelayedFlag } from '#core/time/useDelayedFlag.ts';

/** Shorter interruptions are nobody's concern. */
const TOLD_AFTER_MS = 2_500;

/** Whether the live connection has been gone for a while, once it had been there. */
export const useIsLost = (): boolean =>
  useDelayedFlag(
    useChat(({ ready, connected }) => ready && !connected),
    TOLD_AFTER_MS,
  );
