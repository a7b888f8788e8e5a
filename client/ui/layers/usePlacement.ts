import { type RefObject, useEffectEvent, useLayoutEffect } from 'react';
import { type Box, getLayerPosition, type Placement, type Point } from './placement.ts';

/** The element or the position where a layer opens. */
export type Anchor = Element | Point;

/** Keeps a layer beside its anchor, even if its content or the window changes size. Without an anchor, CSS positions it. */
export function usePlacement(
  layerRef: RefObject<HTMLElement | null>,
  at: Anchor | null,
  placement: Placement,
): void {
  const findCorner = useEffectEvent((anchor: Box, layer: HTMLElement) => {
    const size = { width: layer.offsetWidth, height: layer.offsetHeight };
    // Measures the page instead of the window, because only the page always ends above a phone's keyboard.
    const { offsetWidth: width, offsetHeight: height } = document.documentElement;
    const view = { width, height };
    return typeof placement === 'function'
      ? placement(anchor, size, view)
      : getLayerPosition(anchor, size, view, placement);
  });
  useLayoutEffect(() => {
    const layer = layerRef.current;
    if (!layer || !at) return;
    const updatePosition = () => {
      const anchor = getBox(at);
      const { x, y } = findCorner(anchor, layer);
      layer.style.setProperty('--x', `${x}px`);
      layer.style.setProperty('--y', `${y}px`);
      // The opening animation starts from the anchor.
      layer.style.transformOrigin = `${(anchor.left + anchor.right) / 2 - x}px ${(anchor.top + anchor.bottom) / 2 - y}px`;
    };
    updatePosition();
    const observer = new ResizeObserver(updatePosition);
    observer.observe(layer);
    observer.observe(document.documentElement);
    return () => {
      observer.disconnect();
      for (const name of ['--x', '--y']) layer.style.removeProperty(name);
    };
  }, [layerRef, at]);
}

const getBox = (at: Anchor): Box =>
  at instanceof Element ? at.getBoundingClientRect() : { left: at.x, right: at.x, top: at.y, bottom: at.y };
