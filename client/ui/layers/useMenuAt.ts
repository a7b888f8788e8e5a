import type { MouseEvent, TouchEvent } from 'react';
import type { Point } from './placement.ts';
import { useLongPress } from './useLongPress.ts';

/** The handlers that open a menu where an element is right-clicked, or where a finger rests on it. */
export function useMenuAt(open: (at: Point) => void) {
  const press = useLongPress((x, y) => open({ x, y }));
  return {
    'data-has-menu': true,
    ...press.handlers,
    onContextMenu(event: MouseEvent) {
      event.preventDefault();
      open({ x: event.clientX, y: event.clientY });
    },
    // Otherwise lifting the finger would click, on the element or on what now lies over it.
    onTouchEnd(event: TouchEvent) {
      if (press.fired()) event.preventDefault();
    },
  };
}
