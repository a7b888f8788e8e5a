/*
 * Sets `isOpen` once 250 ms have passed since a mouse entered, unless the caller runs `hide`
 * first, which it must do itself when the mouse leaves. Touch and pen are ignored.
 */
import { type PointerEvent, useEffect, useRef, useState } from 'react';

/** Prevents loading anything when the mouse only passes by. */
const DELAY_MS = 250;

export function useMouseRest() {
  const [isOpen, setIsOpen] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const hide = () => {
    clearTimeout(timer.current);
    setIsOpen(false);
  };
  useEffect(() => () => clearTimeout(timer.current), []);

  const onPointerEnter = ({ pointerType }: PointerEvent) => {
    // `setTimeout` passes the `true` on to `setIsOpen`.
    if (pointerType === 'mouse') timer.current = setTimeout(setIsOpen, DELAY_MS, true);
  };
  return { isOpen, hide, onPointerEnter };
}
