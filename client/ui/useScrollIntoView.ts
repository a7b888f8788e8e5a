import { type RefObject, useEffect } from 'react';

/** Scrolls an element into view, no further than needed, when `isWanted` becomes true. */
export function useScrollIntoView(element: RefObject<HTMLElement | null>, isWanted: boolean): void {
  useEffect(() => {
    if (isWanted) element.current?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }, [element, isWanted]);
}
