import { useRoom } from '#core/navigation/room.ts';
import { isCallCovering, useCall } from '#voice/stores/call.ts';

/** Whether something lies over the open room that has to be seen to first: a call, the tablet or a question. */
export function useIsRoomBehind(): boolean {
  const isCallInFront = useCall(
    call => call.status === 'incoming' || call.status === 'outgoing' || isCallCovering(call),
  );
  const isCovered = useRoom(({ tabletOpen, switchRequest }) => tabletOpen || switchRequest !== null);
  return isCallInFront || isCovered;
}
