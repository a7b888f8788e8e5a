import { useEffect, useEffectEvent, useRef } from 'react';
import { isRoomCovering, useRoom } from '#core/navigation/room.ts';
import { canShareScreen } from '#core/platform/platform.ts';
import { isEditableTarget } from '#core/settings/keybinds.ts';
import { unlessTyped } from '#core/strayTyping.ts';
import { isLayerOpen } from '#ui/layers/layerStack.ts';
import { shortcutKey } from '#ui/shortcutKey.ts';
import type { CallSession } from '../callFocus.ts';
import { isCallCovering, useCall } from '../stores/call.ts';
import { opensIn, talkOf } from '../stores/talkOf.ts';

const LETTERS: Readonly<Record<string, 'toggleMute' | 'toggleCamera' | 'toggleScreen'>> = {
  m: 'toggleMute',
  v: 'toggleCamera',
  ...(canShareScreen && { s: 'toggleScreen' }),
};

/** Something lies in front of this talk's screen, and takes the keys: a dialog, a call that covers everything, a 3D room. */
const isBehind = (session: CallSession): boolean =>
  isLayerOpen() ||
  (isCallCovering(useCall.getState()) ? session === 'voice' : isRoomCovering(useRoom.getState()));

/**
 * Single keys that work while a talk's screen is there, and what else that screen has: letters also with Shift, `Escape` by
 * its name. Typing is never one, nor is a letter after a press in the conversation beside the talk: slow typists may
 * believe that they write there.
 */
export function useTalkKeys(session: CallSession, more?: Readonly<Record<string, () => void>>): void {
  /** The conversation that the last press was in. It may have been the press that closes it. */
  const chat = useRef<Element>(null);
  const press = useEffectEvent((event: KeyboardEvent) => {
    const { ctrlKey, metaKey, altKey, repeat, isComposing } = event;
    if (event.defaultPrevented || isComposing || ctrlKey || metaKey || altKey || repeat) return;
    // Who walks on by keys knows where they are.
    if (event.key === 'Tab') chat.current = null;
    if (isBehind(session) || isEditableTarget(document.activeElement)) return;
    const key = shortcutKey(event);
    const further = more?.[key];
    const action = chat.current?.isConnected ? undefined : LETTERS[key];
    if (!further && !action) return;
    event.preventDefault();
    further?.();
    if (action)
      unlessTyped(
        event,
        () => opensIn(session, action),
        () => void talkOf(session)[action](),
      );
  });
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => press(event);
    const onPress = ({ target }: PointerEvent) => {
      // What a menu or a dialog is about stands where it was opened.
      if (target instanceof Element && !target.closest('.overlay'))
        chat.current = target.closest('[data-conversation]');
    };
    window.addEventListener('keydown', onKeyDown);
    window.addEventListener('pointerdown', onPress, true);
    return () => {
      window.removeEventListener('keydown', onKeyDown);
      window.removeEventListener('pointerdown', onPress, true);
    };
  }, []);
}
