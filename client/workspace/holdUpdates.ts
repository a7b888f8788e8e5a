import { together } from '#core/listeners.ts';
import { desktopBridge } from '#core/platform/desktopBridge.ts';
import { wouldLose } from '#core/platform/reloadApp.ts';
import { takesText } from '#core/settings/keybinds.ts';
import { useCall } from '#voice/stores/call.ts';
import { isTalking } from '#voice/stores/own/isTalking.ts';
import { useVoice } from '#voice/stores/voice.ts';

/** Their next keys would reach whatever lies behind the window. */
const isWriting = () => document.hasFocus() && takesText(document.activeElement);

/**
 * Keeps the desktop program from restarting by itself for an update while the user talks or writes, or has something that
 * would be lost with the page. Gives the function that ends it.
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
    // A moment before it restarts, the program tells that the update is there.
    updates?.onStatus(look),
    () => document.removeEventListener('focusin', look),
    () => tell(false),
  ]);
}
