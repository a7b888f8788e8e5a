import { type PointerEvent, useEffect, useRef } from 'react';

const HOLD_MS = 500;
const DRIFT_PX = 10;

/**
 * Calls back when a finger or pen is held on an element. Check `fired` in the click handler: if it returns true, the press
 * was held and isn't a tap.
 */
export function useLongPress(callback: ((x: number, y: number, event: PointerEvent) => void) | undefined) {
  const press = useRef({ x: 0, y: 0, timer: 0, hasFired: false }).current;
  const stop = () => clearTimeout(press.timer);
  useEffect(() => () => clearTimeout(press.timer), [press]);

  const handlers = callback && {
    onPointerDown(event: PointerEvent) {
      if (event.pointerType === 'mouse') return;
      stop();
      Object.assign(press, { x: event.clientX, y: event.clientY, hasFired: false });
      press.timer = window.setTimeout(() => {
        press.hasFired = true;
        callback(press.x, press.y, event);
      }, HOLD_MS);
    },
    onPointerMove(event: PointerEvent) {
      if (Math.hypot(event.clientX - press.x, event.clientY - press.y) > DRIFT_PX) stop();
    },
    onPointerUp: stop,
    onPointerCancel: stop,
  };
  return {
    handlers,
    fired(): boolean {
      const { hasFired } = press;
      press.hasFired = false;
      return hasFired;
    },
  };
}
