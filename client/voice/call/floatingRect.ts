import type { Point, Size } from '#ui/layers/placement.ts';

/** Position and size of a call's small window, or of its row of tiles, in pixels. */

export type Rect = Point & Size;

const MIN_SIZE: Size = { width: 220, height: 160 };
/** Space to keep free at the window's right and bottom edges. */
const EDGE = 8;

export const EDGES = ['n', 's', 'e', 'w', 'ne', 'nw', 'se', 'sw'] as const;
export type Edge = (typeof EDGES)[number];

const clamp = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most);

/** Returns the small call window after one of its edges or corners was dragged. */
export function resizeRect(start: Rect, edge: Edge, by: Point, view: Size): Rect {
  const right = start.x + start.width;
  const bottom = start.y + start.height;
  const rect = { ...start };
  if (edge.includes('e')) rect.width = clamp(start.width + by.x, MIN_SIZE.width, view.width - EDGE - start.x);
  if (edge.includes('s'))
    rect.height = clamp(start.height + by.y, MIN_SIZE.height, view.height - EDGE - start.y);
  if (edge.includes('w')) {
    rect.x = clamp(start.x + by.x, 0, right - MIN_SIZE.width);
    rect.width = right - rect.x;
  }
  if (edge.includes('n')) {
    rect.y = clamp(start.y + by.y, 0, bottom - MIN_SIZE.height);
    rect.height = bottom - rect.y;
  }
  return rect;
}

/** Returns the corner closest to where the row of tiles was dropped, between the bars at the top and bottom. */
export function getNearestCorner(
  row: Rect,
  area: Size,
  bars: { readonly top: number; readonly bottom: number },
): Point {
  const isLeft = row.x + row.width / 2 < area.width / 2;
  const isAbove = row.y + row.height / 2 < area.height / 2;
  return {
    x: isLeft ? 12 : area.width - 12 - row.width,
    y: isAbove ? bars.top + 8 : area.height - bars.bottom - 12 - row.height,
  };
}
