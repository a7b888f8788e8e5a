import { together } from '#core/listeners.ts';
import { desktopBridge } from '#core/platform/desktopBridge.ts';
import { wouldLose } from '#core/platform/reloadApp.ts';
import { takesText } from '#core/settings/keybinds.ts';
import { useCall } from '#voice/stores/call.ts';
import { isTalking } from '#voice/stores/own/isTalking.ts';
import { useVoice } from '#voice/stores/voice.ts';

/** After a restart, the next keys would go to another program behind the window. */
const isWriting = () => document.hasFocus() && takesText(document.activeElement);

/**
 * Stops the desktop app from restarting by itself for an update while the user is talking or typing, or while unsaved data
 * would be lost. Returns a function that stops it.
 */
export function holdUpdates(): () => void {
  const { updates } = desktopBridge();
  let told = false;
  const tell = (isHeld: boolean) => {
    if (isHeld === told) return;
    told = isHeld;
    updates?.hold?.(isHeld);
  };
  const look = () => tell(isTalking() || isWriting() || wouldLose());
  document.addEventListener('focusin', look);
  return together([
    useVoice.subscribe(look),
    useCall.subscribe(look),
    // The app announces an update shortly before it restarts.
    updates?.onStatus(look),
    () => document.removeEventListener('focusin', look),
    () => tell(false),
  ]);
}
