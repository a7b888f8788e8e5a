import { type FloorBounds, type FloorPoint, pointsAround, radians } from './floor.ts';

/** Where a seat is: x and z. */
export type SeatPoint = readonly [x: number, z: number];

/** The furniture around a seat, where a pet may rest beside or on it. */
export type PetSurface = {
  /** The middle of the piece. */
  readonly x: number;
  readonly z: number;
  readonly heading: number;
  readonly width: number;
  readonly depth: number;
  /** Larger pets stay on the floor. */
  readonly maxPetScale?: number;
  /** Places on the furniture, each of which needs its seat to be free. */
  readonly spots: readonly {
    readonly seat: number;
    readonly x: number;
    readonly y: number;
    readonly z: number;
    readonly heading: number;
  }[];
};

/** The seats of a room. A seat's index is its number for every client and for the server. */
export type SeatLayout = {
  readonly seats: readonly SeatPoint[];
  /** The way somebody on the seat faces. */
  heading(seat: number): number;
  /** Metres from y = 0 to the seat's surface, the ground under it included. */
  height(seat: number): number;
  /** Where to stand up from a seat, the best point first. */
  exits(x: number, z: number, heading: number, seat: number): readonly FloorPoint[];
  readonly bounds: FloorBounds;
  /** The height of the ground; a room without it is flat. */
  ground?(x: number, z: number): number;
  /** The height of what somebody's feet rest on, where that is not the ground: a stage that nobody walks on. */
  footing?(seat: number): number | undefined;
  /** Whether people lie on the seat. */
  lying?(seat: number): boolean;
  petSurface?(seat: number): PetSurface | undefined;
};

const RING_DISTANCES = [1.05, 1.15, 1.6, 2.1, 2.5];
const RING_TURNS = [0, 30, -30, 60, -60, 90, -90, 120, -120, 150, -150, 180].map(radians);

/** Every point to try when somebody stands up: the seat's own exits, then rings around it. */
export const standUpSpots = (
  exits: readonly FloorPoint[],
  x: number,
  z: number,
  heading: number,
): readonly FloorPoint[] => [
  ...exits,
  ...RING_DISTANCES.flatMap(distance => pointsAround({ x, z }, heading, distance, RING_TURNS)),
];
