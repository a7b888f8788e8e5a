import type { Box, Point, Size } from '#ui/layers/placement.ts';

/** Gap between controls, and to the edge of the view. */
const GAP = 8;
/** Cost of each pixel by which a control is shortened or starts above its point. Moving the control by a pixel costs 1. */
const HIDDEN_COST = 4;
/** The control can't be used if it gets less height than this. */
const MIN_HEIGHT = 38;

/** The controls that don't move, from top to bottom, and the size of the room around them. */
export type OccupiedArea = { readonly view: Size; readonly taken: readonly Box[] };

type FreePosition = { readonly left: number; readonly top: number; readonly height: number };

/**
 * Finds the free position nearest to a point of the room. The point is where the middle of the control's top edge should
 * be. The control gets less height if there isn't enough space. Null if there is no free position.
 */
export function findFreePosition(point: Point, { width, height }: Size, { view, taken }: OccupiedArea) {
  const last = view.width - GAP - width;
  const middle = Math.max(GAP, Math.min(point.x - width / 2, last));
  let best: FreePosition | null = null;
  let bestCost = Number.POSITIVE_INFINITY;

  function searchColumn(left: number): void {
    let from = GAP;
    for (let at = 0; at <= taken.length; at++) {
      const next = taken[at];
      if (next && (next.left >= left + width + GAP || next.right <= left - GAP)) continue;
      const to = (next?.top ?? view.height) - GAP;
      const usable = Math.min(height, to - from);
      if (usable >= Math.min(height, MIN_HEIGHT)) {
        const top = Math.max(from, Math.min(point.y, to - usable));
        const hidden = height - usable + Math.max(0, point.y - top);
        const cost = Math.abs(left - middle) + Math.max(0, top - point.y) + HIDDEN_COST * hidden;
        if (cost < bestCost) {
          best = { left, top, height: usable };
          bestCost = cost;
        }
      }
      if (next) from = Math.max(from, next.bottom + GAP);
    }
  }
  searchColumn(middle);
  for (const { left, right } of taken) {
    if (right + GAP <= last) searchColumn(right + GAP);
    if (left - GAP - width >= GAP) searchColumn(left - GAP - width);
  }
  return best as FreePosition | null;
}

/** Measures the controls of a room, except those that match the selector `makesWay`. */
export function measureOccupied(room: Element, makesWay: string): OccupiedArea {
  const { left, top, width, height } = room.getBoundingClientRect();
  const taken = [...room.querySelectorAll('.glass, [role="status"] > *')]
    .filter(part => !part.closest(makesWay) && part.checkVisibility({ visibilityProperty: true }))
    .map(part => part.getBoundingClientRect())
    .map(box => ({
      left: box.left - left,
      top: box.top - top,
      right: box.right - left,
      bottom: box.bottom - top,
    }))
    .sort((a, b) => a.top - b.top);
  return { view: { width, height }, taken };
}
