import { useEffect, useState } from 'react';

const WAKING = ['pointermove', 'pointerdown', 'keydown', 'touchstart', 'wheel'] as const;

/**
 * Returns true if the user hasn't touched the mouse, keyboard or screen for a while, so that controls in front of a video
 * can hide. They stay while something matches the selector `busy`, for example a bar under the mouse or an open menu. A tap
 * that brings the controls back doesn't press them: the user couldn't see them yet.
 */
export function useIdleHide(enabled: boolean, busy: string, delayMs = 3_000): boolean {
  const [isIdle, setIsIdle] = useState(false);
  useEffect(() => {
    if (!enabled) return;
    let timer: ReturnType<typeof setTimeout>;
    let isResting = false;
    /** Set while a finger that brought the controls back is down. It can only press what was visible before. */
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

/** Returns null for an element that has faded out, because it can still be touched. */
const seenTarget = ({ target }: Event) =>
  target instanceof Element && target.checkVisibility({ checkOpacity: true }) ? target : null;
