import { useEffect, useEffectEvent, useRef } from 'react';
import { runUnlessTyping } from '#core/input/strayTyping.ts';
import { isRoomCovering, useRoom } from '#core/navigation/room.ts';
import { canShareScreen } from '#core/platform/platform.ts';
import { isEditableTarget } from '#core/settings/keybinds.ts';
import { isLayerOpen } from '#ui/layers/layerStack.ts';
import { getShortcutKey } from '#ui/shortcutKey.ts';
import { isCallCovering, useCall } from '../stores/call.ts';
import { getTalk, getTalkIdIfOpening } from '../stores/talkOf.ts';
import type { TalkKind } from '../talk/talkState.ts';

const LETTERS: Readonly<Record<string, 'toggleMute' | 'toggleCamera' | 'toggleScreen'>> = {
  m: 'toggleMute',
  v: 'toggleCamera',
  ...(canShareScreen && { s: 'toggleScreen' }),
};

/**
 * True if something in front of this talk's screen gets the keys: a dialog, a 3D room, or a call that fills the workspace.
 */
const isBehind = (talkKind: TalkKind): boolean =>
  isLayerOpen() ||
  (isCallCovering(useCall.getState()) ? talkKind === 'voice' : isRoomCovering(useRoom.getState()));

/**
 * Handles single-key shortcuts while a talk's screen is open: `LETTERS`, and `more`, which maps keys from `getShortcutKey`
 * to actions. Ignores typing, and also letters after a click or tap in the conversation next to the talk, because the user
 * may think that they are writing there.
 */
export function useTalkKeys(talkKind: TalkKind, more?: Readonly<Record<string, () => void>>): void {
  /** The conversation that the user last clicked or tapped in. It may have closed since. */
  const pressedConversation = useRef<Element>(null);
  const press = useEffectEvent((event: KeyboardEvent) => {
    const { ctrlKey, metaKey, altKey, repeat, isComposing } = event;
    if (event.defaultPrevented || isComposing || ctrlKey || metaKey || altKey || repeat) return;
    // After Tab, letters control the talk again, because the user can see where the focus is.
    if (event.key === 'Tab') pressedConversation.current = null;
    if (isBehind(talkKind) || isEditableTarget(document.activeElement)) return;
    const key = getShortcutKey(event);
    const otherAction = more?.[key];
    const action = pressedConversation.current?.isConnected ? undefined : LETTERS[key];
    if (!otherAction && !action) return;
    event.preventDefault();
    otherAction?.();
    if (action)
      runUnlessTyping(
        event,
        () => getTalkIdIfOpening(talkKind, action),
        () => void getTalk(talkKind)[action](),
      );
  });
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => press(event);
    const onPress = ({ target }: PointerEvent) => {
      // Ignore menus and dialogs. They may have been opened from the conversation.
      if (target instanceof Element && !target.closest('.overlay'))
        pressedConversation.current = target.closest('[data-conversation]');
    };
    window.addEventListener('keydown', onKeyDown);
    window.addEventListener('pointerdown', onPress, true);
    return () => {
      window.removeEventListener('keydown', onKeyDown);
      window.removeEventListener('pointerdown', onPress, true);
    };
  }, []);
}
