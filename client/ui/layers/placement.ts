export type Box = {
  left: number;
  top: number;
  right: number;
  bottom: number;
};

export type Size = {
  readonly width: number;
  readonly height: number;
};

export type PlacementOptions = {
  gap: number;
  align: 'start' | 'center' | 'end';
  side: 'above' | 'below';
};

export type Point = {
  readonly x: number;
  readonly y: number;
};

/** Position of a layer: next to its anchor, or calculated by a function. */
export type Placement = PlacementOptions | ((anchor: Box, layer: Size, view: Size) => Point);

/** Minimum distance between a floating layer and the edge of the window. */
const EDGE = 8;

/** Returns the top left corner of a layer above or below its anchor. Changes sides near the edge of the window. */
export function getLayerPosition(
  anchor: Box,
  layer: Size,
  view: Size,
  { gap, align, side }: PlacementOptions,
): Point {
  const fromLeft = anchor.left;
  const fromRight = anchor.right - layer.width;
  const centred = (fromLeft + fromRight) / 2;
  const fitsRight = fromLeft + layer.width <= view.width - EDGE;
  const x = align === 'center' ? centred : align === 'start' ? (fitsRight ? fromLeft : fromRight) : fromRight;

  const above = anchor.top - gap - layer.height;
  const below = anchor.bottom + gap;
  const fitsAbove = above >= EDGE;
  const fitsBelow = below + layer.height <= view.height - EDGE;
  const goesAbove = side === 'above' ? fitsAbove || !fitsBelow : fitsAbove && !fitsBelow;

  return keepInView({ x, y: goesAbove ? above : below }, layer, view);
}

/** Moves a layer into the window. If it is too large, its top left corner stays visible. */
export const keepInView = ({ x, y }: Point, layer: Size, view: Size): Point => ({
  x: clamp(x, view.width - layer.width),
  y: clamp(y, view.height - layer.height),
});

/** Puts the top left corner of a layer where the user has clicked or dragged it, but not outside the window. */
export const AT_POINT: Placement = ({ left, top }, layer, view) =>
  keepInView({ x: left, y: top }, layer, view);

const clamp = (position: number, room: number) => Math.max(EDGE, Math.min(position, room - EDGE));
