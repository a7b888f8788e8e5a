import { useGameDetails } from '#core/games/gameDetails.ts';
import { COVERING_DIALOGS, closeDialog } from '#core/navigation/screens.ts';
import { useWatchTarget } from '#core/navigation/watchTarget.ts';
import { isCallCovering, useCall } from '#voice/stores/call.ts';

/** What fills the window. Smaller dialogs stay: something may be half written there. */
const SCREENS = [...COVERING_DIALOGS, 'events', 'whatsNew', 'photoViewer'] as const;

/** Closes what covers the main column, so that where the user goes can be seen. */
export function uncover(): void {
  for (const name of SCREENS) closeDialog(name);
  useGameDetails.getState().close();
  useWatchTarget.getState().close();
  const call = useCall.getState();
  if (isCallCovering(call)) call.toggleMinimize();
}
