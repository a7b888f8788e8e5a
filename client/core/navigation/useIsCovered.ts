import { useDirectCalls } from '../people/directCalls.ts';
import { isRoomCovering, useRoom } from './room.ts';
import { isDialogCovering, useOpenDialogs } from './screens.ts';

/** True if a direct call or a 3D room fills the window and covers the workspace. */
export function useIsCoveredByCallOrRoom(): boolean {
  const isBehindCall = useDirectCalls(state => state.covering);
  const isBehindRoom = useRoom(isRoomCovering);
  return isBehindCall || isBehindRoom;
}

/** True if nothing of the workspace is visible, because a call, a 3D room or a dialog fills the window. */
export function useIsCovered(): boolean {
  const isUnderDialog = useOpenDialogs(isDialogCovering);
  return useIsCoveredByCallOrRoom() || isUnderDialog;
}
