import { type ReactNode, type SyntheticEvent, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { leaveBehind } from './leaveBehind.ts';

let host: HTMLElement | undefined;

/**
 * Returns the element that contains all layers above the page. While an element is in full screen, only its children are
 * visible and can be pressed, so the layers move into it. Elements used in full screen must not set their own colours, or
 * the layers would inherit them.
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
    // Moving an element removes the focus from its children.
    if (focused instanceof HTMLElement && host.contains(focused)) focused.focus({ preventScroll: true });
  }
  return host;
}

/**
 * Stops an event from bubbling further through React's tree. Unlike `stopPropagation`, listeners on
 * the document still get it.
 */
const endHere = (event: SyntheticEvent) => {
  event.isPropagationStopped = () => true;
};

/**
 * In React's tree, a layer is a child of the row or form that opened it, which would otherwise
 * react to events in the layer.
 */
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

/** Renders something above the page, even above an element in full screen. Fades out when it unmounts. */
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
