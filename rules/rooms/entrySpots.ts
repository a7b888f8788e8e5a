import type { FloorPoint } from './floor.ts';

/** A free place where somebody stands when they come in. */
export type EntrySpot = FloorPoint & { readonly heading: number };

/** Rows of places for one person each, beginning in the middle, all looking the same way. */
export function entryRows(rows: {
  readonly x: number;
  readonly z: readonly number[];
  readonly perRow: number;
  readonly heading: number;
}): readonly EntrySpot[] {
  const fromTheMiddle = Array.from({ length: rows.perRow }, (_, k) => (k % 2 ? (k + 1) / 2 : -k / 2));
  return rows.z.flatMap(z =>
    fromTheMiddle.map(place => ({ x: rows.x + place * 1.4, z, heading: rows.heading })),
  );
}

/** How far the nearest person stands from there. */
const roomAt = (spot: FloorPoint, people: readonly FloorPoint[]) =>
  Math.min(...people.map(({ x, z }) => Math.hypot(x - spot.x, z - spot.z)), Infinity);

/** Whether somebody can stand there without standing in somebody else. */
export const isSpotFree = (spot: FloorPoint, people: readonly FloorPoint[]): boolean =>
  roomAt(spot, people) >= 0.8;

/** The first place with nobody near it; when all are taken, the one with most room. */
export function freeEntrySpot(spots: readonly EntrySpot[], people: readonly FloorPoint[]): EntrySpot {
  const free = spots.find(spot => isSpotFree(spot, people));
  if (free) return free;
  const roomiest = spots.reduce<EntrySpot | null>(
    (best, spot) => (best === null || roomAt(spot, people) > roomAt(best, people) ? spot : best),
    null,
  );
  return roomiest ?? { x: 0, z: 0, heading: 0 };
}
