import type { Point } from '#ui/layers/placement.ts';

/** How a photo lies in its viewer: how large it is, and how far its middle is from the viewer's, in pixels. */
export type View = Point & { readonly zoom: number };

export const WHOLE: View = { zoom: 1, x: 0, y: 0 };
export const ZOOM_MIN = 1;
export const ZOOM_MAX = 8;
export const ZOOM_STEP = 0.4;

/** In pixels. The smallest notch of a mouse wheel, which touchpads reach only in a swift stroke. */
const NOTCH = 40;

/**
 * How large a turn of the wheel makes a photo. A notch is a step; of the many small events of a touchpad, 100 pixels are.
 * Browsers report two fingers that spread there as a wheel with the Ctrl key, and the photo grows with their distance.
 */
export function zoomAfterWheel(zoom: number, { deltaY, ctrlKey }: Pick<WheelEvent, 'deltaY' | 'ctrlKey'>) {
  if (Math.abs(deltaY) >= NOTCH) return zoom - Math.sign(deltaY) * ZOOM_STEP;
  return ctrlKey ? zoom * Math.exp(-deltaY / 100) : zoom - (deltaY / 100) * ZOOM_STEP;
}

/** Rounded for steps that come out even, and still finer than the slightest stroke. */
const within = (zoom: number) => Math.min(ZOOM_MAX, Math.max(ZOOM_MIN, Math.round(zoom * 1e4) / 1e4));

/** A photo that is shown whole always lies in the middle. */
export function zoomTo(view: View, wanted: number): View {
  const zoom = within(wanted);
  return zoom <= ZOOM_MIN ? WHOLE : { ...view, zoom };
}

/** The same, but what lies at the given point, seen from the viewer's middle, stays there. */
export function zoomAt(view: View, wanted: number, point: Point): View {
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

/** The fingers on a photo: the point between them, and how far apart they are. One finger, or the mouse, has no spread. */
type Grip = Point & { readonly spread: number };

export function gripOf([one, other]: readonly Point[]): Grip {
  if (!one || !other) return { x: one?.x ?? 0, y: one?.y ?? 0, spread: 0 };
  return {
    x: (one.x + other.x) / 2,
    y: (one.y + other.y) / 2,
    spread: Math.hypot(one.x - other.x, one.y - other.y),
  };
}

/** Where a photo lies after the fingers have moved. It follows them, and grows with their distance. */
export function pulled(view: View, from: Grip, to: Grip): View {
  const grown = from.spread > 0 ? zoomAt(view, (view.zoom * to.spread) / from.spread, from) : view;
  if (grown.zoom <= ZOOM_MIN) return WHOLE;
  return { ...grown, x: grown.x + to.x - from.x, y: grown.y + to.y - from.y };
}
