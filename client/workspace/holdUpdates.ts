import { combineStops } from '#core/listeners.ts';
import { getDesktopBridge } from '#core/platform/desktopBridge.ts';
import { wouldLoseData } from '#core/platform/reloadApp.ts';
import { isTextField } from '#core/settings/keybinds.ts';
import { useCall } from '#voice/stores/call.ts';
import { isTalking } from '#voice/stores/talkOf.ts';
import { useVoice } from '#voice/stores/voice.ts';

/** If the app restarted while the user is typing, the next keys would go to the window behind it. */
const isTyping = () => document.hasFocus() && isTextField(document.activeElement);

/**
 * Stops the desktop app from restarting by itself for an update while the user is talking or typing, or while unsaved data
 * would be lost. Returns a function that stops it.
 */
export function holdUpdates(): () => void {
  const { updates } = getDesktopBridge();
  let lastSent = false;
  const send = (isHeld: boolean) => {
    if (isHeld === lastSent) return;
    lastSent = isHeld;
    updates?.hold?.(isHeld);
  };
  const check = () => send(isTalking() || isTyping() || wouldLoseData());
  document.addEventListener('focusin', check);
  return combineStops([
    useVoice.subscribe(check),
    useCall.subscribe(check),
    // Check again when the app announces an update, because it restarts shortly afterwards.
    updates?.onStatus(check),
    () => document.removeEventListener('focusin', check),
    () => send(false),
  ]);
}
