import type { MouseEvent } from 'react';
import { useLongPress } from '../../../chat/list/useLongPress.ts';
import type { Point } from './openDialogs.ts';

/**
 * Opens a menu where an element is right-clicked, or where a finger rests on it. `wasHeld` is asked in the click that
 * follows: that was no tap.
 */
export function useMenuAt(open: (at: Point) => void) {
  const press = useLongPress((x, y) => open({ x, y }));
  const onContextMenu = (event: MouseEvent) => {
    event.preventDefault();
    open({ x: event.clientX, y: event.clientY });
  };
  return { handlers: { ...press.handlers, onContextMenu }, wasHeld: press.fired };
}
