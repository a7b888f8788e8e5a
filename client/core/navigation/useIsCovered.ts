import { useDirectCalls } from '../people/directCalls.ts';
import { isRoomCovering, useRoom } from './room.ts';
import { isDialogCovering, useOpenDialogs } from './screens.ts';

/** A direct call or a 3D room fills the window: the workspace lies behind it, out of reach. */
export function useIsBehind(): boolean {
  const isBehindCall = useDirectCalls(state => state.covering);
  const isBehindRoom = useRoom(isRoomCovering);
  return isBehindCall || isBehindRoom;
}

/** Nothing of the workspace is seen: it lies behind a call, a 3D room or a dialog that fills the window. */
export function useIsCovered(): boolean {
  const isUnderDialog = useOpenDialogs(isDialogCovering);
  return useIsBehind() || isUnderDialog;
}
