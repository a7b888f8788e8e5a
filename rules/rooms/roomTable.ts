import type { FloorPoint } from './floor.ts';
import type { SeatPoint } from './seatLayout.ts';

/** A table for games. Its position in the room's list is its id. */
export type RoomTable = {
  readonly centre: FloorPoint;
  /** Width of the square felt. */
  readonly size: number;
  /** Height of the felt above the floor. */
  readonly feltY: number;
  /** The players' seats in turn: the first two face each other, and so do the next two. */
  readonly armchairs: readonly number[];
  /** The spectators' seats. */
  readonly stools: readonly number[];
  /** Every seat of the room. */
  readonly roomSeats: readonly SeatPoint[];
};

/** The table that a seat belongs to. */
export function tableIndexForSeat(tables: readonly RoomTable[], seat: number | null): number | null {
  if (seat === null) return null;
  const index = tables.findIndex(table => table.armchairs.includes(seat) || table.stools.includes(seat));
  return index < 0 ? null : index;
}

/** The way people face on the six seats around a table: four sides, then two corners. */
export const TABLE_HEADINGS = [
  0,
  Math.PI,
  Math.PI / 2,
  -Math.PI / 2,
  -Math.PI / 4,
  (3 * Math.PI) / 4,
] as const;
