import type { DenItem, DenItemType, DenLayout } from '#contract/places/denLayout.ts';
import type { PetSurface, SeatLayout } from '../../rooms/seatLayout.ts';
import { DEN_CATALOG } from '../furniture/catalog.ts';
import { itemLocalToPlan } from '../placement/itemLocalToPlan.ts';
import { denHalfSize } from '../room/size.ts';
import { type DenSeat, denSeatExits, denSeats, seatedItems } from './denSeats.ts';

/** Position of a pet on a piece: how far in front of its middle, and how high. */
const PET_SPOTS: { readonly [Type in DenItemType]?: { readonly dz: number; readonly y: number } } = {
  bed: { dz: -0.1, y: 0.69 },
  windowSeat: { dz: 0.04, y: 0.54 },
  sofa: { dz: 0.17, y: 0.58 },
};

function sharedSurface(item: DenItem, seats: readonly number[]): PetSurface {
  const { w, d, seats: places = [] } = DEN_CATALOG[item.type];
  const heading = (item.rot * Math.PI) / 2;
  const lies = PET_SPOTS[item.type];
  const spots = places.flatMap(([dx], index) => {
    const seat = seats[index];
    if (!lies || seat === undefined) return [];
    const [x, z] = itemLocalToPlan(item, dx, lies.dz);
    // On a bed, a pet faces the same way as people. On other seats, it faces outwards along the seat.
    const turn = item.type === 'bed' ? 0 : (Math.sign(dx) * Math.PI) / 2;
    return [{ seat, x, y: lies.y, z, heading: heading + turn }];
  });
  const { x, z } = item;
  return {
    x,
    z,
    heading,
    width: w,
    depth: d,
    spots,
    ...(item.type === 'windowSeat' && { maxPetScale: 1.35 }),
  };
}

/** Pets treat each chair at a table as a separate piece of furniture. */
const singleSurface = ({ x, z, heading }: DenSeat): PetSurface => ({
  x,
  z,
  heading,
  width: 0.55,
  depth: 0.55,
  spots: [],
});

export function denSeatLayout(den: Pick<DenLayout, 'items' | 'size'>): SeatLayout {
  const seats = denSeats(den);
  const surfaces = seatedItems(den).flatMap(({ item, seats: numbers }) => {
    const shared = sharedSurface(item, numbers);
    return numbers.map(number => {
      const seat = seats[number];
      return DEN_CATALOG[item.type].seatHeadings && seat ? singleSurface(seat) : shared;
    });
  });
  const bound = denHalfSize(den) - 0.4;
  return {
    seats: seats.map(({ x, z }) => [x, z] as const),
    heading: seat => seats[seat]?.heading ?? 0,
    height: seat => seats[seat]?.height ?? 0.5,
    exits: denSeatExits,
    bounds: { x: bound, z: bound },
    lying: seat => seats[seat]?.lie ?? false,
    petSurface: seat => surfaces[seat],
  };
}
