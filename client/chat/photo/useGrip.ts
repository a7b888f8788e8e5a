import { type PointerEvent, type RefObject, useRef, useState } from 'react';
import type { Point } from '#ui/layers/placement.ts';
import { dragView, getGrip, type PhotoView } from './zoom.ts';

/** Returns a position in the window relative to the middle of an element. */
export function getOffsetFromMiddle(
  element: Element,
  { clientX, clientY }: Pick<PointerEvent, 'clientX' | 'clientY'>,
) {
  const { left, top, width, height } = element.getBoundingClientRect();
  return { x: clientX - left - width / 2, y: clientY - top - height / 2 };
}

type GripOptions = {
  /** The photo is centred in this element. */
  readonly stage: RefObject<HTMLElement | null>;
  readonly view: PhotoView;
  onView(view: PhotoView): void;
};

/** Lets the user move a photo with the mouse or a finger, and zoom with two fingers. */
export function useGrip({ stage, view, onView }: GripOptions) {
  const fingers = useRef(new Map<number, Point>());
  /** The photo and the fingers when the last finger was added or removed. */
  const start = useRef({ view, grip: getGrip([]) });
  const [isHeld, setHeld] = useState(false);

  const getCurrentGrip = () => getGrip([...fingers.current.values()]);
  const trackFinger = (event: PointerEvent) => {
    if (stage.current) fingers.current.set(event.pointerId, getOffsetFromMiddle(stage.current, event));
  };
  const restart = () => {
    start.current = { view, grip: getCurrentGrip() };
    setHeld(fingers.current.size > 0);
  };
  const release = ({ pointerId }: PointerEvent) => {
    if (fingers.current.delete(pointerId)) restart();
  };
  const handlers = {
    onPointerDown(event: PointerEvent) {
      // The mouse can't move a photo that fits the window. A finger is always tracked, because a second one may follow.
      if (event.button !== 0 || (event.pointerType === 'mouse' && view.zoom <= 1)) return;
      event.currentTarget.setPointerCapture(event.pointerId);
      trackFinger(event);
      restart();
    },
    onPointerMove(event: PointerEvent) {
      if (!fingers.current.has(event.pointerId)) return;
      trackFinger(event);
      onView(dragView(start.current.view, start.current.grip, getCurrentGrip()));
    },
    onPointerUp: release,
    onPointerCancel: release,
  };
  return { isHeld, handlers };
}
