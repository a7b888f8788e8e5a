import { useEffect, useEffectEvent } from 'react';
import { runUnlessTyping } from '#core/input/strayTyping.ts';
import { isRoomCovering, useRoom } from '#core/navigation/room.ts';
import { canShareScreen } from '#core/platform/platform.ts';
import { isEditableTarget } from '#core/settings/keybinds.ts';
import { isLayerOpen } from '#ui/layers/layerStack.ts';
import { getShortcutKey } from '#ui/shortcutKey.ts';
import { isCallCovering, useCall } from '../stores/call.ts';
import { getTalk, isOpening } from '../stores/talkOf.ts';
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
 * to actions. Ignores typing, and letters in the conversation next to the talk, which go to its text field.
 */
export function useTalkKeys(talkKind: TalkKind, more?: Readonly<Record<string, () => void>>): void {
  const press = useEffectEvent((event: KeyboardEvent) => {
    const { ctrlKey, metaKey, altKey, repeat, isComposing } = event;
    if (event.defaultPrevented || isComposing || ctrlKey || metaKey || altKey || repeat) return;
    if (isBehind(talkKind) || isEditableTarget(document.activeElement)) return;
    const key = getShortcutKey(event);
    const otherAction = more?.[key];
    if (otherAction) {
      event.preventDefault();
      otherAction();
      return;
    }
    const isInConversation = event.target instanceof Element && event.target.closest('[data-conversation]');
    const action = isInConversation ? undefined : LETTERS[key];
    if (!action) return;
    const talk = getTalk(talkKind);
    runUnlessTyping(event, isOpening(action, talk), () => void talk[action]());
  });
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => press(event);
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, []);
}
