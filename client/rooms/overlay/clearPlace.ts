import type { Box, Point, Size } from '#ui/layers/placement.ts';

/** Between one control and the next, and to the edge of the view. */
const GAP = 8;
/** A pixel that has to be hidden, of this or of what is above the point, costs as much as so many pixels of way. */
const HIDDEN_COST = 4;
/** With less than this, nothing of it can be used. */
const LEAST_HEIGHT = 38;

/** The controls that stay where they are, from top to bottom, and how large the view around them is. */
export type TakenPlaces = { readonly view: Size; readonly taken: readonly Box[] };

type ClearPlace = { readonly left: number; readonly top: number; readonly height: number };

/**
 * Where something can stand that belongs at a point of the room, the middle of its upper edge: as near as possible, but
 * over no other control. It gets less height where there is no room for all of it, and no place where there is none.
 */
export function clearPlace(point: Point, { width, height }: Size, { view, taken }: TakenPlaces) {
  const last = view.width - GAP - width;
  const middle = Math.max(GAP, Math.min(point.x - width / 2, last));
  let best: ClearPlace | null = null;
  let bestCost = Number.POSITIVE_INFINITY;

  function lookInColumn(left: number): void {
    let from = GAP;
    for (let at = 0; at <= taken.length; at++) {
      const next = taken[at];
      if (next && (next.left >= left + width + GAP || next.right <= left - GAP)) continue;
      const to = (next?.top ?? view.height) - GAP;
      const usable = Math.min(height, to - from);
      if (usable >= Math.min(height, LEAST_HEIGHT)) {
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
  lookInColumn(middle);
  for (const { left, right } of taken) {
    if (right + GAP <= last) lookInColumn(right + GAP);
    if (left - GAP - width >= GAP) lookInColumn(left - GAP - width);
  }
  return best as ClearPlace | null;
}

/** Measures the controls of a room, without those that have to make way. */
export function takenIn(room: Element, makesWay: string): TakenPlaces {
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
