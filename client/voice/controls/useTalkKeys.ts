import { useEffect, useEffectEvent } from 'react';
import { isRoomCovering, useRoom } from '#core/navigation/room.ts';
import { canShareScreen } from '#core/platform/platform.ts';
import { isEditableTarget } from '#core/settings/keybinds.ts';
import { isLayerOpen } from '#ui/layers/layerStack.ts';
import type { CallSession } from '../callFocus.ts';
import { isCallCovering, useCall } from '../stores/call.ts';
import { talkOf } from '../stores/talkOf.ts';

/** Something lies in front of this talk's screen, and takes the keys: a dialog, a call that covers everything, a 3D room. */
const isBehind = (session: CallSession): boolean =>
  isLayerOpen() ||
  (isCallCovering(useCall.getState()) ? session === 'voice' : isRoomCovering(useRoom.getState()));

/**
 * Single keys that work while a talk's screen is there, and what else that screen has: `m` also with Shift, `Escape` by
 * its name. Typing is never one.
 */
export function useTalkKeys(session: CallSession, more?: Readonly<Record<string, () => void>>): void {
  const press = useEffectEvent((event: KeyboardEvent) => {
    const { key, ctrlKey, metaKey, altKey, repeat, isComposing } = event;
    if (event.defaultPrevented || isComposing || ctrlKey || metaKey || altKey || repeat) return;
    if (isBehind(session) || isEditableTarget(document.activeElement)) return;
    const { toggleMute, toggleCamera, toggleScreen } = talkOf(session);
    const actions: Readonly<Record<string, () => void>> = {
      m: toggleMute,
      v: () => void toggleCamera(),
      ...(canShareScreen && { s: () => void toggleScreen() }),
      ...more,
    };
    const action = actions[key.length === 1 ? key.toLowerCase() : key];
    if (!action) return;
    event.preventDefault();
    action();
  });
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => press(event);
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, []);
}
