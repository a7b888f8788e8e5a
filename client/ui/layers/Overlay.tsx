import { type ReactNode, type SyntheticEvent, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { leaveBehind } from './leaveBehind.ts';

let host: HTMLElement | undefined;

/** The one element at the end of the page that everything above the page stands in. */
function layerHost(): HTMLElement {
  if (!host?.isConnected) {
    host = document.createElement('div');
    host.className = 'layers';
    document.body.append(host);
  }
  return host;
}

/** Browsers draw an element in full screen above all else, except for popovers that opened after it. */
function riseAboveFullScreen(change?: Event) {
  const layers = layerHost();
  const isRisen = layers.hasAttribute('popover');
  if (!change && isRisen === Boolean(document.fullscreenElement)) return;
  if (isRisen) {
    layers.hidePopover();
    layers.popover = null;
  }
  if (!document.fullscreenElement) return;
  layers.popover = 'manual';
  layers.showPopover();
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
    riseAboveFullScreen();
    document.addEventListener('fullscreenchange', riseAboveFullScreen);
    return () => {
      document.removeEventListener('fullscreenchange', riseAboveFullScreen);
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
