import { onPhones, useMediaQuery } from '#core/page/widths.ts';
import { useCall } from '../stores/call.ts';

/**
 * Windows that are too short for both a call and a conversation. Doesn't match an upright phone, even though its
 * keyboard covers half of it.
 */
const LOW = '(min-width: 560px) and (max-height: 500px)';
const LOW_WINDOW = `${LOW} and (pointer: fine), ${onPhones(LOW)}`;

/** True if the docked call covers all of this conversation's messages. */
export function useIsCoveredByCall(conversationId: string | null): boolean {
  const isLow = useMediaQuery(LOW_WINDOW);
  const isDockedHere = useCall(
    call =>
      call.status === 'active' && call.docked && !call.minimized && call.conversationId === conversationId,
  );
  return isLow && isDockedHere;
}
