import { onPhones, useMediaQuery } from '#core/widths.ts';
import { useCall } from '../stores/call.ts';

/** Too low for a call and a conversation. An upright phone is not, though its keyboard takes half of it. */
const LOW = '(min-width: 560px) and (max-height: 500px)';
const LOW_WINDOW = `${LOW} and (pointer: fine), ${onPhones(LOW)}`;

/** Whether the docked call takes the whole place of this conversation's messages. */
export function useIsUnderCall(conversationId: string | null): boolean {
  const isLow = useMediaQuery(LOW_WINDOW);
  const isDockedHere = useCall(
    call =>
      call.status === 'active' && call.docked && !call.minimized && call.conversationId === conversationId,
  );
  return isLow && isDockedHere;
}
