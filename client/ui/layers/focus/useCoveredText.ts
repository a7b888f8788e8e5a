import { type RefObject, useLayoutEffect } from 'react';
import { isLayerOpen } from '../layerStack.ts';
import { canContinueTyping, focusNear, getAncestors } from './focusNear.ts';
import { isTypingOutside } from './isTypingOutside.ts';

/**
 * For a view that can cover the text field where the user is typing. Takes the focus while it covers
 * the field, then returns it.
 */
export function useCoveredText(part: RefObject<HTMLElement | null>, covers: boolean): void {
  useLayoutEffect(() => {
    const { activeElement: text } = document;
    if (!covers || !(text instanceof HTMLElement) || !isTypingOutside(part.current)) return;
    // A text field in a dialog isn't covered, because the dialog is above everything else.
    if (text.closest('.overlay')) return;
    const ancestors = getAncestors(part.current);
    focusNear(part.current);
    return () => {
      setTimeout(() => {
        // If the call was ended by someone else while a dialog is open above it, the keys are meant for the dialog.
        if (isLayerOpen() || isTypingOutside()) return;
        // If the user has started a message beside the call, the rest of it must not go into the text that was
        // covered. Something has to get the focus, because keys without a focused element would move the
        // user's character in a 3D room.
        focusNear(canContinueTyping(text) ? text : ancestors.find(({ isConnected }) => isConnected));
      });
    };
  }, [part, covers]);
}
