import { useEffect, useState } from 'react';

const WAKING = ['pointermove', 'pointerdown', 'keydown', 'touchstart', 'wheel'] as const;

/**
 * Whether the user has left mouse, keys and screen alone for so long that what lies over a picture can hide. It stays
 * while something matches `busy`, such as a bar under the mouse or an open menu.
 */
export function useIdleHide(enabled: boolean, busy: string, delayMs = 3_000): boolean {
  const [isIdle, setIsIdle] = useState(false);
  useEffect(() => {
    if (!enabled) return;
    let timer: ReturnType<typeof setTimeout>;
    const rest = () => {
      if (document.querySelector(busy)) wait();
      else setIsIdle(true);
    };
    const wait = () => {
      clearTimeout(timer);
      timer = setTimeout(rest, delayMs);
    };
    const wake = () => {
      setIsIdle(false);
      wait();
    };
    wait();
    for (const event of WAKING) window.addEventListener(event, wake, { capture: true, passive: true });
    return () => {
      clearTimeout(timer);
      setIsIdle(false);
      for (const event of WAKING) window.removeEventListener(event, wake, { capture: true });
    };
  }, [enabled, busy, delayMs]);
  return enabled && isIdle;
}
