import { useNavigation } from '#core/navigation/navigation.ts';
import { getDrawerAfterSwipe } from '#core/navigation/swipe.ts';
import { NARROW_SCREEN } from '#core/page/widths.ts';

/** Returns true if the finger touched the columns: not a dialog above them, and not something that scrolls sideways. */
function isOnColumns(target: EventTarget | null): boolean {
  let element = target instanceof Element ? target : null;
  while (element && !element.matches('.workspace')) {
    const scrolls = ['auto', 'scroll'].includes(getComputedStyle(element).overflowX);
    if (scrolls && element.scrollWidth > element.clientWidth) return false;
    element = element.parentElement;
  }
  return element !== null;
}

/** Opens and closes a phone's drawers by swiping. Returns a function that stops it. */
export function followSwipes(): () => void {
  let start: { readonly x: number; readonly y: number } | null = null;

  const onStart = ({ touches, target }: TouchEvent) => {
    const [finger] = touches;
    const counts = finger && touches.length === 1 && isOnColumns(target);
    start = counts ? { x: finger.clientX, y: finger.clientY } : null;
  };
  const onEnd = ({ changedTouches: [finger] }: TouchEvent) => {
    if (!start || !finger || !matchMedia(NARROW_SCREEN).matches) return;
    const swipe = { startX: start.x, dx: finger.clientX - start.x, dy: finger.clientY - start.y };
    start = null;
    useNavigation.setState(({ drawer }) => ({ drawer: getDrawerAfterSwipe(swipe, drawer) }));
  };
  window.addEventListener('touchstart', onStart, { passive: true });
  window.addEventListener('touchend', onEnd, { passive: true });
  return () => {
    window.removeEventListener('touchstart', onStart);
    window.removeEventListener('touchend', onEnd);
  };
}
