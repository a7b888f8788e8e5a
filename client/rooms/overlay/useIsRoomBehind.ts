import { useMemo } from 'react';
import { useRoom } from '#core/navigation/room.ts';
import { isWriting } from '#ui/layers/focus/focusNear.ts';
import { isCallCovering, useCall } from '#voice/stores/call.ts';

/** Whether something lies over the open room that has to be seen to first: a call, the tablet or a question. */
export function useIsRoomBehind(): boolean {
  const isCallComing = useCall(({ status }) => status === 'incoming' || status === 'outgoing');
  // A call that rings leaves the keyboard to whoever is in the middle of a sentence.
  const isLeft = useMemo(() => isCallComing && isWriting(), [isCallComing]);
  const isCallOver = useCall(isCallCovering);
  const isCovered = useRoom(({ tabletOpen, switchRequest }) => tabletOpen || switchRequest !== null);
  return (isCallComing && !isLeft) || isCallOver || isCovered;
}
