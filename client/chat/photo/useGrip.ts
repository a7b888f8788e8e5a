import { type PointerEvent, type RefObject, useRef, useState } from 'react';
import type { Point } from '#ui/layers/placement.ts';
import { gripOf, pulled, type View } from './zoom.ts';

/** Returns a position in the window relative to the middle of an element. */
export function fromMiddle(
  element: Element,
  { clientX, clientY }: Pick<PointerEvent, 'clientX' | 'clientY'>,
) {
  const { left, top, width, height } = element.getBoundingClientRect();
  return { x: clientX - left - width / 2, y: clientY - top - height / 2 };
}

type GripWishes = {
  /** The photo is centred in this element. */
  readonly stage: RefObject<HTMLElement | null>;
  readonly view: View;
  onView(view: View): void;
};

/** Lets the user move a photo with the mouse or a finger, and zoom with two fingers. */
export function useGrip({ stage, view, onView }: GripWishes) {
  const fingers = useRef(new Map<number, Point>());
  /** The photo and the fingers when the last finger was added or removed. */
  const start = useRef({ view, grip: gripOf([]) });
  const [isHeld, setHeld] = useState(false);

  const gripNow = () => gripOf([...fingers.current.values()]);
  const note = (event: PointerEvent) => {
    if (stage.current) fingers.current.set(event.pointerId, fromMiddle(stage.current, event));
  };
  const begin = () => {
    start.current = { view, grip: gripNow() };
    setHeld(fingers.current.size > 0);
  };
  const release = ({ pointerId }: PointerEvent) => {
    if (fingers.current.delete(pointerId)) begin();
  };
  const handlers = {
    onPointerDown(event: PointerEvent) {
      // The mouse can't move a photo that fits the window. A finger is always tracked, because a second one may follow.
      if (event.button !== 0 || (event.pointerType === 'mouse' && view.zoom <= 1)) return;
      event.currentTarget.setPointerCapture(event.pointerId);
      note(event);
      begin();
    },
    onPointerMove(event: PointerEvent) {
      if (!fingers.current.has(event.pointerId)) return;
      note(event);
      onView(pulled(start.current.view, start.current.grip, gripNow()));
    },
    onPointerUp: release,
    onPointerCancel: release,
  };
  return { isHeld, handlers };
}
