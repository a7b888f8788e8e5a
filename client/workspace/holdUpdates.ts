import { together } from '#core/listeners.ts';
import { desktopBridge } from '#core/platform/desktopBridge.ts';
import { wouldLose } from '#core/platform/reloadApp.ts';
import { takesText } from '#core/settings/keybinds.ts';
import { useCall } from '#voice/stores/call.ts';
import { isTalking } from '#voice/stores/own/isTalking.ts';
import { useVoice } from '#voice/stores/voice.ts';

/** After a restart, the next keys would go to another program behind the window. */
const isTyping = () => document.hasFocus() && takesText(document.activeElement);

/**
 * Stops the desktop app from restarting by itself for an update while the user is talking or typing, or while unsaved data
 * would be lost. Returns a function that stops it.
 */
export function holdUpdates(): () => void {
  const { updates } = desktopBridge();
  let lastSent = false;
  const send = (isHeld: boolean) => {
    if (isHeld === lastSent) return;
    lastSent = isHeld;
    updates?.hold?.(isHeld);
  };
  const check = () => send(isTalking() || isTyping() || wouldLose());
  document.addEventListener('focusin', check);
  return together([
    useVoice.subscribe(check),
    useCall.subscribe(check),
    // The app announces an update shortly before it restarts.
    updates?.onStatus(check),
    () => document.removeEventListener('focusin', check),
    () => send(false),
  ]);
}
