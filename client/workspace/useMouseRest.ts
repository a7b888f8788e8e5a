import { type PointerEvent, useEffect, useRef, useState } from 'react';

/** A mouse that only passes by loads nothing. */
const DELAY_MS = 250;

/** Whether the mouse rests on something. */
export function useMouseRest() {
  const [isOpen, setIsOpen] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const hide = () => {
    clearTimeout(timer.current);
    setIsOpen(false);
  };
  useEffect(() => () => clearTimeout(timer.current), []);

  const onPointerEnter = ({ pointerType }: PointerEvent) => {
    if (pointerType === 'mouse') timer.current = setTimeout(setIsOpen, DELAY_MS, true);
  };
  return { isOpen, hide, onPointerEnter };
}
