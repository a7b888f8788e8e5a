import type { Point } from '#ui/layers/placement.ts';

/** The zoom of a photo, and the distance of its middle from the middle of the viewer, in pixels. */
export type PhotoView = Point & { readonly zoom: number };

export const WHOLE: PhotoView = { zoom: 1, x: 0, y: 0 };
export const ZOOM_MIN = 1;
export const ZOOM_MAX = 8;
export const ZOOM_STEP = 0.4;

/** The smallest notch of a mouse wheel, in pixels. Touchpads only reach this with a fast swipe. */
const NOTCH = 40;

/**
 * Returns the zoom after a wheel event. Each notch of a mouse wheel is one step. Touchpads send many small events, and 100
 * pixels are one step. Browsers report a pinch on a touchpad as a wheel event with the Ctrl key. The zoom then follows the
 * distance between the fingers.
 */
export function getZoomAfterWheel(zoom: number, { deltaY, ctrlKey }: Pick<WheelEvent, 'deltaY' | 'ctrlKey'>) {
  if (Math.abs(deltaY) >= NOTCH) return zoom - Math.sign(deltaY) * ZOOM_STEP;
  return ctrlKey ? zoom * Math.exp(-deltaY / 100) : zoom - (deltaY / 100) * ZOOM_STEP;
}

/** Clamps the zoom, and rounds it so that repeated steps add up exactly. The rounding is finer than the smallest swipe. */
const within = (zoom: number) => Math.min(ZOOM_MAX, Math.max(ZOOM_MIN, Math.round(zoom * 1e4) / 1e4));

/** Changes the zoom. A photo that is fully visible is always centred. */
export function zoomTo(view: PhotoView, requested: number): PhotoView {
  const zoom = within(requested);
  return zoom <= ZOOM_MIN ? WHOLE : { ...view, zoom };
}

/** Changes the zoom around a point, which is relative to the middle of the viewer. */
export function zoomAt(view: PhotoView, wanted: number, point: Point): PhotoView {
  const zoom = within(wanted);
  if (zoom === view.zoom) return view;
  if (zoom <= ZOOM_MIN) return WHOLE;
  const growth = zoom / view.zoom;
  return {
    zoom,
    x: point.x - (point.x - view.x) * growth,
    y: point.y - (point.y - view.y) * growth,
  };
}

/** The fingers on a photo: the point between them, and their distance. One finger, or the mouse, has no distance. */
type Grip = Point & { readonly spread: number };

export function getGrip([one, other]: readonly Point[]): Grip {
  if (!one || !other) return { x: one?.x ?? 0, y: one?.y ?? 0, spread: 0 };
  return {
    x: (one.x + other.x) / 2,
    y: (one.y + other.y) / 2,
    spread: Math.hypot(one.x - other.x, one.y - other.y),
  };
}

/** Returns the view after the fingers have moved. The photo follows them and grows with their distance. */
export function dragView(view: PhotoView, from: Grip, to: Grip): PhotoView {
  const grown = from.spread > 0 ? zoomAt(view, (view.zoom * to.spread) / from.spread, from) : view;
  if (grown.zoom <= ZOOM_MIN) return WHOLE;
  return { ...grown, x: grown.x + to.x - from.x, y: grown.y + to.y - from.y };
}
