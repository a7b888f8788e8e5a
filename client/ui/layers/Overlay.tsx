import { type ReactNode, type SyntheticEvent, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { fadeOutCopy } from './fadeOutCopy.ts';

let host: HTMLElement | undefined;

/**
 * Returns the element that contains all layers above the page. While an element is in full screen, only its children are
 * visible and can be pressed, so the layers move into it. Elements used in full screen must not set their own colours, or
 * the layers would inherit them.
 */
function getLayerHost(): HTMLElement {
  if (!host) {
    host = document.createElement('div');
    host.className = 'layers';
    document.addEventListener('fullscreenchange', getLayerHost);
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
 * Stops an event from bubbling further through React's tree. Listeners on the document still get it,
 * unlike with `stopPropagation`.
 */
const stopInReact = (event: SyntheticEvent) => {
  event.isPropagationStopped = () => true;
};

/**
 * In React's tree, a layer is a child of the row or form that opened it, so events in the layer would
 * bubble to that row or form.
 */
const CONTAINED_EVENTS = {
  onClick: stopInReact,
  onDoubleClick: stopInReact,
  onAuxClick: stopInReact,
  onContextMenu: stopInReact,
  onPointerDown: stopInReact,
  onPointerMove: stopInReact,
  onPointerUp: stopInReact,
  onPointerCancel: stopInReact,
  onPointerOver: stopInReact,
  onPointerOut: stopInReact,
  onMouseDown: stopInReact,
  onMouseMove: stopInReact,
  onMouseUp: stopInReact,
  onMouseOver: stopInReact,
  onMouseOut: stopInReact,
  onTouchStart: stopInReact,
  onTouchMove: stopInReact,
  onTouchEnd: stopInReact,
  onTouchCancel: stopInReact,
  onWheel: stopInReact,
  onKeyDown: stopInReact,
  onKeyUp: stopInReact,
  onFocus: stopInReact,
  onBlur: stopInReact,
  onInput: stopInReact,
  onChange: stopInReact,
  onSubmit: stopInReact,
  onPaste: stopInReact,
  onDragStart: stopInReact,
  onDragEnter: stopInReact,
  onDragOver: stopInReact,
  onDragLeave: stopInReact,
  onDrop: stopInReact,
};

/** Renders something above the page, even above an element in full screen. Fades out when it unmounts. */
export function Overlay({ children }: { children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const element = box.current;
    return () => {
      if (element) fadeOutCopy(element, getLayerHost());
    };
  }, []);
  return createPortal(
    <div ref={box} className="overlay" {...CONTAINED_EVENTS}>
      {children}
    </div>,
    getLayerHost(),
  );
}
