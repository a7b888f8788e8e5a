import { useEffect, useState } from 'react';

const HIDE_AFTER_MS = 3_000;
const ACTIVITY_EVENTS = ['pointermove', 'pointerdown', 'keydown', 'touchstart', 'wheel'] as const;

/**
 * Returns true if the user hasn't touched the mouse, keyboard or screen for a while, so that controls in front of a video
 * can hide. They stay while something matches the selector `busy`, for example a bar under the mouse or an open menu. A tap
 * that brings the controls back doesn't press them: the user couldn't see them yet.
 */
export function useIdleHide(enabled: boolean, busy: string): boolean {
  const [isIdle, setIsIdle] = useState(false);
  useEffect(() => {
    if (!enabled) return;
    let timer: ReturnType<typeof setTimeout>;
    let isHidden = false;
    /**
     * Set while the finger that brought the controls back is still down. That finger can only
     * press what was visible before.
     */
    let wakingTouch: { readonly target: EventTarget | null } | null = null;
    const hide = () => {
      if (document.querySelector(busy)) return restartTimer();
      isHidden = true;
      setIsIdle(true);
    };
    const restartTimer = () => {
      clearTimeout(timer);
      timer = setTimeout(hide, HIDE_AFTER_MS);
    };
    const wake = (event: Event) => {
      if (event.type === 'pointerdown' || event.type === 'keydown')
        wakingTouch = isHidden && isTouch(event) ? { target: getVisibleTarget(event) } : null;
      isHidden = false;
      setIsIdle(false);
      restartTimer();
    };
    const press = (event: MouseEvent) => {
      if (wakingTouch && event.target !== wakingTouch.target) {
        event.preventDefault();
        event.stopPropagation();
      }
      wakingTouch = null;
    };
    restartTimer();
    for (const event of ACTIVITY_EVENTS)
      window.addEventListener(event, wake, { capture: true, passive: true });
    window.addEventListener('click', press, { capture: true });
    return () => {
      clearTimeout(timer);
      setIsIdle(false);
      for (const event of ACTIVITY_EVENTS) window.removeEventListener(event, wake, { capture: true });
      window.removeEventListener('click', press, { capture: true });
    };
  }, [enabled, busy]);
  return enabled && isIdle;
}

const isTouch = (event: Event) => event instanceof PointerEvent && event.pointerType === 'touch';

/** Returns the touched element, or null if it has faded out. Elements can be touched even then. */
function getVisibleTarget({ target }: Event): Element | null {
  if (!(target instanceof Element)) return null;
  // Some radio buttons are always transparent, and only their labels can be seen.
  const visible = target.closest('label') ?? target;
  return visible.checkVisibility({ checkOpacity: true }) ? target : null;
}
