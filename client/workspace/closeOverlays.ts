import { useGameDetails } from '#core/games/gameDetails.ts';
import { COVERING_DIALOGS, closeDialog } from '#core/navigation/screens.ts';
import { useWatchTarget } from '#core/navigation/watchTarget.ts';
import { isCallCovering, useCall } from '#voice/stores/call.ts';

/** Dialogs that fill the window. Smaller ones stay open, because they may contain unfinished text. */
const COVERING_SCREENS = [...COVERING_DIALOGS, 'events', 'whatsNew', 'photoViewer'] as const;

/** Closes everything that covers the main column, so that the user sees what they are opening. */
export function closeOverlays(): void {
  for (const name of COVERING_SCREENS) closeDialog(name);
  useGameDetails.getState().close();
  useWatchTarget.getState().close();
  const call = useCall.getState();
  if (isCallCovering(call)) call.minimize();
}
