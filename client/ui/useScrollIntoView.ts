import { type RefObject, useEffect } from 'react';

/** Scrolls an element into sight, no further than needed, whenever `isWanted` becomes true. */
export function useScrollIntoView(element: RefObject<HTMLElement | null>, isWanted: boolean): void {
  useEffect(() => {
    if (isWanted) element.current?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }, [element, isWanted]);
}
