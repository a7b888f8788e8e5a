/*
 * Tells a component whether its element can be seen right now, by combining three conditions: the
 * element intersects the viewport, the page is visible, and `useIsCovered` reports no cover.
 */
import { type RefObject, useEffect, useState } from 'react';
import { combineStops } from '../listeners.ts';
import { useIsCovered } from '../navigation/useIsCovered.ts';

/** True if an element of the workspace is on screen and the page is visible. */
export function useIsVisible(element: RefObject<Element | null>): boolean {
  const [isOnScreen, setIsOnScreen] = useState(false);
  const isCovered = useIsCovered();
  useEffect(() => {
    if (!element.current) return;
    let isInView = false;
    const update = () => setIsOnScreen(isInView && document.visibilityState === 'visible');
    const observer = new IntersectionObserver(entries => {
      // One callback can deliver several entries, oldest first, so only the last one describes the
      // current state.
      isInView = entries.at(-1)?.isIntersecting ?? false;
      update();
    });
    observer.observe(element.current);
    document.addEventListener('visibilitychange', update);
    return combineStops([
      () => observer.disconnect(),
      () => document.removeEventListener('visibilitychange', update),
    ]);
  }, [element]);
  return isOnScreen && !isCovered;
}
