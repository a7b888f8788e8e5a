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

export type Wishes = {
  /** Distance to the anchor. */
  gap: number;
  align: 'start' | 'center' | 'end';
  side: 'above' | 'below';
};

export type Point = {
  readonly x: number;
  readonly y: number;
};

/** Where a layer goes: beside its anchor, or wherever a formula of the caller's own says. */
export type Placement = Wishes | ((anchor: Box, layer: Size, view: Size) => Point);

/** How near a floating layer may come to the window's edge. */
const EDGE = 8;

/**
 * The top left corner of a layer beside its anchor (a control, or the pointer as a box without size).
 * It turns to the other side where the window ends, and never leaves the window.
 */
export function place(anchor: Box, layer: Size, view: Size, { gap, align, side }: Wishes): Point {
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

/** The corner, moved so far that the whole layer lies inside the window; its top left shows when it is too big. */
export const keepInView = ({ x, y }: Point, layer: Size, view: Size): Point => ({
  x: within(x, view.width - layer.width),
  y: within(y, view.height - layer.height),
});

/** Between the pointer and what had to move: a hand is not quite still. */
const BESIDE = 12;

/**
 * For what opens at a point: moved into the window just as far as needed, but not under the pointer, where the press that is
 * to close a menu would choose from it, as "Block".
 */
export const AT_POINTER = (({ left, top }, layer, view) => {
  const corner = keepInView({ x: left, y: top }, layer, view);
  if (corner.y >= top) return corner;
  const right = left + BESIDE;
  const fitsRight = right + layer.width <= view.width - EDGE;
  return keepInView({ x: fitsRight ? right : left - BESIDE - layer.width, y: corner.y }, layer, view);
}) satisfies Placement;

const within = (position: number, room: number) => Math.max(EDGE, Math.min(position, room - EDGE));
