import { useEffect, useState } from 'react';

const WAKING = ['pointermove', 'pointerdown', 'keydown', 'touchstart', 'wheel'] as const;

/**
 * Whether the user has left mouse, keys and screen alone for so long that what lies over a picture can hide. It stays
 * while something matches `busy`, such as a bar under the mouse or an open menu.
 *
 * A finger that wakes it presses nothing that it could not see: what comes back is under it before it lets go.
 */
export function useIdleHide(enabled: boolean, busy: string, delayMs = 3_000): boolean {
  const [isIdle, setIsIdle] = useState(false);
  useEffect(() => {
    if (!enabled) return;
    let timer: ReturnType<typeof setTimeout>;
    let isResting = false;
    /** What the finger that ended the rest may press; null when it did not, or has let go. */
    let woken: { readonly seen: EventTarget | null } | null = null;
    const rest = () => {
      if (document.querySelector(busy)) return wait();
      isResting = true;
      setIsIdle(true);
    };
    const wait = () => {
      clearTimeout(timer);
      timer = setTimeout(rest, delayMs);
    };
    const wake = (event: Event) => {
      if (event.type === 'pointerdown' || event.type === 'keydown')
        woken = isResting && isTouch(event) ? { seen: seenTarget(event) } : null;
      isResting = false;
      setIsIdle(false);
      wait();
    };
    const press = (event: MouseEvent) => {
      if (woken && event.target !== woken.seen) {
        event.preventDefault();
        event.stopPropagation();
      }
      woken = null;
    };
    wait();
    for (const event of WAKING) window.addEventListener(event, wake, { capture: true, passive: true });
    window.addEventListener('click', press, { capture: true });
    return () => {
      clearTimeout(timer);
      setIsIdle(false);
      for (const event of WAKING) window.removeEventListener(event, wake, { capture: true });
      window.removeEventListener('click', press, { capture: true });
    };
  }, [enabled, busy, delayMs]);
  return enabled && isIdle;
}

const isTouch = (event: Event) => event instanceof PointerEvent && event.pointerType === 'touch';

/** Null for what has faded out, which is still there to be touched. */
const seenTarget = ({ target }: Event) =>
  target instanceof Element && target.checkVisibility({ checkOpacity: true }) ? target : null;
