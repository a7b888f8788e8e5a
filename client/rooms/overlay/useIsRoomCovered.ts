import { useMemo } from 'react';
import { useRoom } from '#core/navigation/room.ts';
import { isTyping } from '#ui/layers/focus/focusNear.ts';
import { isCallCovering, useCall } from '#voice/stores/call.ts';

/** Returns true if something covers the room and must be dealt with first: a call, the tablet or a question. */
export function useIsRoomCovered(): boolean {
  const isCallComing = useCall(({ status }) => status === 'incoming' || status === 'outgoing');
  // A ringing call doesn't take the focus from someone who is typing.
  const isLeft = useMemo(() => isCallComing && isTyping(), [isCallComing]);
  const isCallOver = useCall(isCallCovering);
  const isCovered = useRoom(({ tabletOpen, switchRequest }) => tabletOpen || switchRequest !== null);
  return (isCallComing && !isLeft) || isCallOver || isCovered;
}
