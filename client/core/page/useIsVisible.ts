import { type RefObject, useEffect, useState } from 'react';
import { combineStops } from '../listeners.ts';
import { useIsCovered } from '../navigation/useIsCovered.ts';

/** Whether an element of the workspace is on screen, in a page that is. */
export function useIsVisible(element: RefObject<Element | null>): boolean {
  const [isSeen, setSeen] = useState(false);
  const isCovered = useIsCovered();
  useEffect(() => {
    if (!element.current) return;
    let isInView = false;
    const look = () => setSeen(isInView && document.visibilityState === 'visible');
    const observer = new IntersectionObserver(entries => {
      isInView = entries.at(-1)?.isIntersecting ?? false;
      look();
    });
    observer.observe(element.current);
    document.addEventListener('visibilitychange', look);
    return combineStops([
      () => observer.disconnect(),
      () => document.removeEventListener('visibilitychange', look),
    ]);
  }, [element]);
  return isSeen && !isCovered;
}
