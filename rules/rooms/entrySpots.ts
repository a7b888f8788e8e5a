import type { FloorPoint } from './floor.ts';

/** A spot where someone can appear when they enter, and the direction that they face. */
export type EntrySpot = FloorPoint & { readonly heading: number };

/** Returns rows of spots for one person each. Each row is filled from its middle, and everyone faces the same way. */
export function entryRows(rows: {
  readonly x: number;
  readonly z: readonly number[];
  readonly perRow: number;
}): readonly EntrySpot[] {
  const fromTheMiddle = Array.from({ length: rows.perRow }, (_, k) => (k % 2 ? (k + 1) / 2 : -k / 2));
  return rows.z.flatMap(z => fromTheMiddle.map(place => ({ x: rows.x + place * 1.4, z, heading: Math.PI })));
}

const distanceToNearest = (spot: FloorPoint, people: readonly FloorPoint[]) =>
  Math.min(...people.map(({ x, z }) => Math.hypot(x - spot.x, z - spot.z)), Infinity);

/** True if someone can stand there without overlapping anyone else. */
export const isSpotFree = (spot: FloorPoint, people: readonly FloorPoint[]): boolean =>
  distanceToNearest(spot, people) >= 0.8;

/** Returns the first spot without anyone near it. If all are taken, returns the one with the most space. */
export function findFreeEntrySpot(spots: readonly EntrySpot[], people: readonly FloorPoint[]): EntrySpot {
  const free = spots.find(spot => isSpotFree(spot, people));
  if (free) return free;
  const roomiest = spots.reduce<EntrySpot | null>(
    (best, spot) =>
      best === null || distanceToNearest(spot, people) > distanceToNearest(best, people) ? spot : best,
    null,
  );
  return roomiest ?? { x: 0, z: 0, heading: 0 };
}
