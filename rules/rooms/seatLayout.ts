import { type FloorBounds, type FloorPoint, getPointsAround, toRadians } from './floor.ts';

export type SeatPoint = readonly [x: number, z: number];

/** The piece of furniture that a seat belongs to. Pets can rest on it or beside it. */
export type PetSurface = {
  /** The middle of the piece. */
  readonly x: number;
  readonly z: number;
  readonly heading: number;
  readonly width: number;
  readonly depth: number;
  /** Larger pets stay on the floor. */
  readonly maxPetScale?: number;
  /** Places for pets on the furniture. Each one is only free while its seat is. */
  readonly spots: readonly {
    readonly seat: number;
    readonly x: number;
    readonly y: number;
    readonly z: number;
    readonly heading: number;
  }[];
};

/** The seats of a room. All clients and the server use a seat's index as its number. */
export type SeatLayout = {
  readonly seats: readonly SeatPoint[];
  heading(seat: number): number;
  /** Returns the height of the seat above y = 0 in metres, including the ground under it. */
  height(seat: number): number;
  /** Returns the points where someone can stand up, best one first. */
  exits(x: number, z: number, heading: number, seat: number): readonly FloorPoint[];
  readonly bounds: FloorBounds;
  /** Returns the height of the ground. Missing if the room is flat. */
  ground?(x: number, z: number): number;
  /**
   * Returns the height of the surface under a sitting person's feet, if it isn't the ground. An example is a stage
   * that people can't walk on.
   */
  footing?(seat: number): number | undefined;
  lying?(seat: number): boolean;
  petSurface?(seat: number): PetSurface | undefined;
};

const RING_DISTANCES = [1.05, 1.15, 1.6, 2.1, 2.5];
const RING_TURNS = [0, 30, -30, 60, -60, 90, -90, 120, -120, 150, -150, 180].map(toRadians);

/** Returns all points to try when someone stands up: the seat's own exits, then circles around it. */
export const standUpSpots = (
  exits: readonly FloorPoint[],
  x: number,
  z: number,
  heading: number,
): readonly FloorPoint[] => [
  ...exits,
  ...RING_DISTANCES.flatMap(distance => getPointsAround({ x, z }, heading, distance, RING_TURNS)),
];
