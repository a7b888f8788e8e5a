import type { MouseEvent, TouchEvent } from 'react';
import type { Point } from './placement.ts';
import { useLongPress } from './useLongPress.ts';

/** Returns handlers that open a menu on right-click or long press. */
export function useMenuAt(open: (at: Point) => void) {
  const press = useLongPress((x, y) => open({ x, y }));
  return {
    'data-has-menu': true,
    ...press.handlers,
    onContextMenu(event: MouseEvent) {
      event.preventDefault();
      open({ x: event.clientX, y: event.clientY });
    },
    // After a long press, lifting the finger must click neither the element nor the menu that has opened above it.
    onTouchEnd(event: TouchEvent) {
      if (press.fired()) event.preventDefault();
    },
  };
}
