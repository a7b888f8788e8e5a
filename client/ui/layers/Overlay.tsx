import { type ReactNode, type SyntheticEvent, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { leaveBehind } from './leaveBehind.ts';

let host: HTMLElement | undefined;

/**
 * The one element that everything above the page stands in. Beside an element in full screen nothing can be seen or
 * touched, so then it stands in there. Such an element has no colours of its own, or the layers would take them on.
 */
function layerHost(): HTMLElement {
  if (!host) {
    host = document.createElement('div');
    host.className = 'layers';
    document.addEventListener('fullscreenchange', layerHost);
  }
  const page = document.fullscreenElement ?? document.body;
  if (host.parentElement !== page || !host.isConnected) {
    const focused = document.activeElement;
    page.append(host);
    // An element that is moved loses the focus inside it.
    if (focused instanceof HTMLElement && host.contains(focused)) focused.focus({ preventScroll: true });
  }
  return host;
}

/** Ends an event's way through React's tree. Unlike `stopPropagation`, it leaves it to the listeners of the document. */
const endHere = (event: SyntheticEvent) => {
  event.isPropagationStopped = () => true;
};

/** To React, a layer lies inside the row or the form that opened it: these would answer to what happens in the layer. */
const KEPT_INSIDE = {
  onClick: endHere,
  onDoubleClick: endHere,
  onAuxClick: endHere,
  onContextMenu: endHere,
  onPointerDown: endHere,
  onPointerMove: endHere,
  onPointerUp: endHere,
  onPointerCancel: endHere,
  onPointerOver: endHere,
  onPointerOut: endHere,
  onMouseDown: endHere,
  onMouseMove: endHere,
  onMouseUp: endHere,
  onMouseOver: endHere,
  onMouseOut: endHere,
  onTouchStart: endHere,
  onTouchMove: endHere,
  onTouchEnd: endHere,
  onTouchCancel: endHere,
  onWheel: endHere,
  onKeyDown: endHere,
  onKeyUp: endHere,
  onFocus: endHere,
  onBlur: endHere,
  onInput: endHere,
  onChange: endHere,
  onSubmit: endHere,
  onPaste: endHere,
  onDragStart: endHere,
  onDragEnter: endHere,
  onDragOver: endHere,
  onDragLeave: endHere,
  onDrop: endHere,
};

/** Draws something above the page, also above an element in full screen, and lets it fade when it goes. */
export function Overlay({ children }: { children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const element = box.current;
    return () => {
      if (element) leaveBehind(element, layerHost());
    };
  }, []);
  return createPortal(
    <div ref={box} className="overlay" {...KEPT_INSIDE}>
      {children}
    </div>,
    layerHost(),
  );
}
