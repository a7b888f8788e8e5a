export function moveItem<Item>(items: readonly Item[], from: number, to: number): readonly Item[] {
  const moved = items.filter((_, index) => index !== from);
  moved.splice(to, 0, ...items.slice(from, from + 1));
  return moved;
}

/** Original position of a row, before anything is moved. */
export type Slot = {
  top: number;
  bottom: number;
};

/**
 * Returns the position that a row reaches when it is dragged by this many pixels. It takes a neighbour's position when it
 * covers half of the neighbour.
 */
export function getReachedSlot(slots: readonly Slot[], from: number, dragged: number): number {
  const own = slots[from];
  if (!own) return from;
  const passed = slots.filter(({ top, bottom }, index) => {
    const middle = (top + bottom) / 2;
    return index > from ? own.bottom + dragged > middle : index < from && own.top + dragged < middle;
  }).length;
  return dragged > 0 ? from + passed : from - passed;
}

/** Returns the distance in pixels from a row's original position to another one. */
export function getRowDistance(slots: readonly Slot[], from: number, to: number): number {
  const own = slots[from];
  const other = slots[to];
  if (!own || !other) return 0;
  return to > from ? other.bottom - own.bottom : other.top - own.top;
}

/** Returns how far a row shifts to make room: the height of the moved row, plus the gap. */
export function getRowShift(slots: readonly Slot[], from: number, to: number, index: number): number {
  const isPassed = index !== from && index >= Math.min(from, to) && index <= Math.max(from, to);
  if (!isPassed) return 0;
  return to > from ? -getNextDistance(slots, from) : getNextDistance(slots, from);
}

function getNextDistance(slots: readonly Slot[], from: number): number {
  const own = slots[from];
  const next = slots[from + 1];
  const previous = slots[from - 1];
  if (!own) return 0;
  return next ? next.top - own.top : previous ? own.bottom - previous.bottom : 0;
}
