import { type RefObject, useEffect } from 'react';
import { useNavigation } from '#core/navigation/navigation.ts';
import { subscribeWindowEvent } from '#core/page/windowEvents.ts';
import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { canWrite, isTextField } from '#core/settings/keybinds.ts';
import { useConversation, useConversationState } from '../conversationContext.ts';
import { isMovingByKeyboard } from '../list/scroll/jumpTo.ts';
import { writeAtEnd } from '../writing/edits.ts';

/**
 * True if the composer may take the focus. False if this channel was only opened because the previous one was deleted,
 * or if the user is typing in another field or using a dialog. The tablet of a 3D room doesn't count, because that
 * dialog contains the composer.
 */
function isFocusFree(field: Element): boolean {
  const { activeElement } = document;
  if (!hasOwnKeyboard() || useNavigation.getState().isMoved || activeElement?.matches('input, textarea'))
    return false;
  // The dialog itself has the focus while a call rings in it, or after a click beside its buttons.
  const dialog = activeElement?.closest('[role$="dialog"]');
  return !dialog || dialog.contains(field);
}

/**
 * Focuses the composer's text field when the conversation opens, on `quorvel:write-on`, and when the user
 * types a letter beside it.
 */
export function useComposerFocus(field: RefObject<HTMLTextAreaElement | null>): void {
  const { state } = useConversation();

  useEffect(() => {
    const writeHere = () => {
      // After a jump by keyboard, the messages get the focus.
      const isJumping = state().jumpTarget !== null && isMovingByKeyboard();
      if (field.current && !isJumping && isFocusFree(field.current))
        writeAtEnd(field.current, { preventScroll: true });
    };
    writeHere();
    return subscribeWindowEvent('quorvel:write-on', writeHere);
  }, [field, state]);

  // Letters typed anywhere in the conversation go to the field, for example after clicking a link or a message.
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      const { key, target, defaultPrevented } = event;
      const isLetter = key.length === 1 && key !== ' ' && canWrite(event);
      const conversation = field.current?.closest('[data-conversation]');
      const isBeside = target instanceof Element && conversation?.contains(target) && !isTextField(target);
      if (isLetter && isBeside && !defaultPrevented) field.current?.focus({ preventScroll: true });
    };
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, [field]);

  const isLedHere = useConversationState(({ jumpTarget }) => jumpTarget !== null);
  useEffect(() => {
    if (!isLedHere || !field.current || !isFocusFree(field.current)) return;
    // Someone who opened a message from a panel wants to reply, or to continue from there with the keyboard. Without this,
    // the focus would stay on the panel's button.
    const list = field.current.closest('[data-conversation]')?.querySelector<HTMLElement>('[role="log"]');
    (isMovingByKeyboard() && list ? list : field.current).focus({ preventScroll: true });
  }, [field, isLedHere]);
}
