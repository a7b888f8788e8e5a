import { type RefObject, useLayoutEffect } from 'react';
import { isLayerOpen } from '../layerStack.ts';
import { ancestorsOf, focusNear, mayWriteOn } from './focusNear.ts';
import { writesOutside } from './writesOutside.ts';

/** For what covers the text that somebody writes: for so long it has the keyboard, and then they write on. */
export function useCoveredText(part: RefObject<HTMLElement | null>, covers: boolean): void {
  useLayoutEffect(() => {
    const { activeElement: text } = document;
    if (!covers || !(text instanceof HTMLElement) || !writesOutside(part.current)) return;
    // A dialog lies over it.
    if (text.closest('.overlay')) return;
    const around = ancestorsOf(part.current);
    focusNear(part.current);
    return () => {
      setTimeout(() => {
        // Somebody else may have ended the call while a dialog lay over it: its keys are not for the text below.
        if (isLayerOpen() || writesOutside()) return;
        // Nor is what one was writing beside the call. In a 3D room it would walk, if nothing had the focus.
        focusNear(mayWriteOn(text) ? text : around.find(({ isConnected }) => isConnected));
      });
    };
  }, [part, covers]);
}
