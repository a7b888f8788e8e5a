import type { FloorPoint } from './floor.ts';
import type { SeatPoint } from './seatLayout.ts';

/** A table for games. Its id is its index in the room's list. */
export type RoomTable = {
  readonly centre: FloorPoint;
  /** Width of the square felt. */
  readonly size: number;
  /** Height of the felt above the floor. */
  readonly feltY: number;
  /** The players' seats: two that face each other, then the other two. */
  readonly armchairs: readonly number[];
  /** The spectators' seats. */
  readonly stools: readonly number[];
  /** Every seat of the room. */
  readonly roomSeats: readonly SeatPoint[];
};

/** Returns the table that a seat belongs to, or null if it belongs to none. */
export function tableIndexForSeat(tables: readonly RoomTable[], seat: number | null): number | null {
  if (seat === null) return null;
  const index = tables.findIndex(table => table.armchairs.includes(seat) || table.stools.includes(seat));
  return index < 0 ? null : index;
}

/** The directions that people face on the six seats around a table: four sides, then two corners. */
export const TABLE_HEADINGS = [
  0,
  Math.PI,
  Math.PI / 2,
  -Math.PI / 2,
  -Math.PI / 4,
  (3 * Math.PI) / 4,
] as const;
