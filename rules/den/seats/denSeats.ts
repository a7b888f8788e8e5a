/*
 * Derives the seats of a den from its furniture and the catalogue. A seat's number is its index in
 * `denSeats`, and `seatedItems` counts through the same pieces in the same order, so the two
 * agree. Reordering or removing furniture therefore renumbers the seats after it.
 */
import type { DenItem, DenLayout } from '#contract/places/denLayout.ts';
import { type FloorPoint, getPointsAround } from '../../rooms/floor.ts';
import type { RoomTable } from '../../rooms/roomTable.ts';
import { DEN_CATALOG } from '../furniture/catalog.ts';
import { isKnownItem } from '../furniture/itemFields.ts';
import { itemLocalToPlan } from '../placement/itemLocalToPlan.ts';

type Den = Pick<DenLayout, 'items'>;

export type DenSeat = {
  readonly x: number;
  readonly z: number;
  readonly heading: number;
  readonly height: number;
  readonly lie?: true;
};

function getSeats(item: DenItem): readonly DenSeat[] {
  // Pieces of an unknown type have no seats and use up no numbers.
  if (!isKnownItem(item)) return [];
  const { seats = [], seatHeadings, seatHeight = 0.5, lie } = DEN_CATALOG[item.type];
  return seats.map(([dx, dz], index) => {
    const [x, z] = itemLocalToPlan(item, dx, dz);
    // A piece with `rot` 2 faces π, and a seat's own heading, if it has one, is added to that. The
    // sum isn't reduced to a single turn.
    const heading = (item.rot * Math.PI) / 2 + (seatHeadings?.[index] ?? 0);
    return { x, z, heading, height: seatHeight, ...(lie && { lie }) };
  });
}

/** Returns all seats of a den, numbered in the order of its furniture. */
export const denSeats = (den: Den): readonly DenSeat[] => den.items.flatMap(getSeats);

/** Returns the pieces that people can sit on, with the numbers of their seats. */
export function seatedItems(
  den: Den,
): readonly { readonly item: DenItem; readonly seats: readonly number[] }[] {
  // Shared by all pieces, so numbering carries on from one to the next.
  let count = 0;
  return den.items.flatMap(item => {
    const seats = getSeats(item).map(() => count++);
    return seats.length > 0 ? [{ item, seats }] : [];
  });
}

const denGameTableSeats = (den: Den) => seatedItems(den).filter(({ item }) => item.type === 'gameTable');

/**
 * Straight ahead comes first, then 60° to either side, then 90°.
 */
const EXIT_TURNS = [0, 1 / 3, -1 / 3, 1 / 2, -1 / 2].map(turn => turn * Math.PI);

export const denSeatExits = (x: number, z: number, heading: number): readonly FloorPoint[] =>
  getPointsAround({ x, z }, heading, 1.1, EXIT_TURNS);

/** Returns the game tables of a den. All four chairs are for players. */
export function denGameTables(den: Den): readonly RoomTable[] {
  // Holds the seats of the whole den, not just the table's, because the numbers in `armchairs` are
  // indexes into the full list.
  const roomSeats = denSeats(den).map(({ x, z }) => [x, z] as const);
  return denGameTableSeats(den).map(({ item, seats }) => ({
    centre: { x: item.x, z: item.z },
    size: 1.6,
    feltY: 0.785,
    armchairs: seats,
    stools: [],
    roomSeats,
  }));
}
