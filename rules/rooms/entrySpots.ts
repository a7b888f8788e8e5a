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

/** The first place with nobody near it; when all are taken, the one with most room. */
export function freeEntrySpot(spots: readonly EntrySpot[], people: readonly FloorPoint[]): EntrySpot {
  const room = (spot: EntrySpot) =>
    Math.min(...people.map(person => Math.hypot(person.x - spot.x, person.z - spot.z)), Infinity);
  const free = spots.find(spot => room(spot) >= 0.8);
  if (free) return free;
  const roomiest = spots.reduce<EntrySpot | null>(
    (best, spot) => (best === null || room(spot) > room(best) ? spot : best),
    null,
  );
  return roomiest ?? { x: 0, z: 0, heading: 0 };
}
