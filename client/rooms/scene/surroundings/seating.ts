import { type FloorPoint, getHeadingTo, LARGEST_FLOOR } from '#rules/rooms/floor.ts';
import { LOUNGE_SEAT_RING } from '#rules/rooms/lounge.ts';
import { type PetSurface, type SeatLayout, standUpSpots } from '#rules/rooms/seatLayout.ts';

/** The seats of the room on screen, and the ground around them. */
export type Seating = Pick<SeatLayout, 'seats' | 'heading' | 'height' | 'bounds'> & {
  ground(x: number, z: number): number;
  /** The height of the surface under a seated person's feet. */
  footing(seat: number): number;
  lying(seat: number): boolean;
  petSurface(seat: number): PetSurface | undefined;
  /** Returns points for standing up from a seat, the best one first. */
  standUpSpots(seat: number): readonly FloorPoint[];
  /** The height of the dot that marks a seat. */
  markerHeight(seat: number): number;
  /** How far in front of the seat's centre people sit. */
  ahead(seat: number): number;
  /** True if there is never an obstacle in front of the seats. */
  readonly isAlwaysClear: boolean;
};

const ARMCHAIRS = 12;
const RING_EXIT = 1.05;
const MIDDLE: FloorPoint = { x: 0, z: 0 };

const seatPoint = (seats: SeatLayout['seats'], seat: number): FloorPoint => {
  const [x, z] = seats[seat] ?? [0, 0];
  return { x, z };
};

const ringHeading = (seat: number): number =>
  seat < ARMCHAIRS ? getHeadingTo(seatPoint(LOUNGE_SEAT_RING, seat), MIDDLE) : Math.PI;

const RING: Seating = {
  seats: LOUNGE_SEAT_RING,
  heading: ringHeading,
  height: () => 0.55,
  bounds: LARGEST_FLOOR,
  ground: () => 0,
  footing: () => 0,
  lying: () => false,
  petSurface: () => undefined,
  standUpSpots(seat) {
    const { x, z } = seatPoint(LOUNGE_SEAT_RING, seat);
    const heading = ringHeading(seat);
    return [{ x: x + Math.sin(heading) * RING_EXIT, z: z + Math.cos(heading) * RING_EXIT }];
  },
  markerHeight: () => 1.4,
  ahead: seat => (seat < ARMCHAIRS ? 0.16 : 0),
  isAlwaysClear: true,
};

/** Returns the seats of a layout. Rooms without their own layout use the lounge's ring of seats. */
export function getSeating(layout: SeatLayout | undefined): Seating {
  if (!layout) return RING;
  const ground = layout.ground ?? RING.ground;
  return {
    seats: layout.seats,
    heading: layout.heading,
    height: layout.height,
    bounds: layout.bounds,
    ground,
    footing(seat) {
      const { x, z } = seatPoint(layout.seats, seat);
      return layout.footing?.(seat) ?? ground(x, z);
    },
    lying: layout.lying ?? RING.lying,
    petSurface: layout.petSurface ?? RING.petSurface,
    standUpSpots(seat) {
      const { x, z } = seatPoint(layout.seats, seat);
      const heading = layout.heading(seat);
      return standUpSpots(layout.exits(x, z, heading, seat), x, z, heading);
    },
    markerHeight: seat => layout.height(seat) + 0.85,
    ahead: () => 0,
    isAlwaysClear: false,
  };
}
