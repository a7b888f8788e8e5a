import type { DenLayout } from '#contract/places/denLayout.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import { isKnownItem } from '#rules/den/furniture/itemFields.ts';
import { turnedFootprint } from '#rules/den/placement/quarterTurns.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';

/**
 * Finds the piece for a touch that landed beside it: in a large room, small pieces are only a few pixels wide. Undefined if
 * no piece is within `reach` metres.
 */
export function findPieceNear({ items }: DenLayout, { x, z }: FloorPoint, reach: number): number | undefined {
  const distances = items.map(item => {
    if (!isKnownItem(item)) return Infinity;
    const [width, depth] = turnedFootprint(DEN_CATALOG[item.type], item.rot);
    const beside = (distance: number, extent: number) => Math.max(0, Math.abs(distance) - extent / 2);
    return Math.hypot(beside(item.x - x, width), beside(item.z - z, depth));
  });
  const nearest = Math.min(...distances);
  // If several are equally near, the one on top wins.
  return nearest <= reach ? distances.lastIndexOf(nearest) : undefined;
}
