import { entryRows } from './entrySpots.ts';
import { type FloorPoint, getHeadingTo, getPointsAround, roundTo, toRadians } from './floor.ts';
import { type RoomTable, TABLE_HEADINGS } from './roomTable.ts';
import type { SeatLayout, SeatPoint } from './seatLayout.ts';

/** Directions of the benches, in degrees around the fire, which is at the origin. */
export const CAMPFIRE_BENCH_ANGLES = [60, 108, 152, 208, 268, 332] as const;
export const CAMPFIRE_BENCH_RADIUS = 4.6;
/** Trails that lead away from the fire, in degrees and metres. */
export const CAMPFIRE_PATHS = [
  { angle: 0, length: 18 },
  { angle: 30, length: 17 },
  { angle: 84, length: 15 },
  { angle: 130, length: 16 },
  { angle: 180, length: 21 },
  { angle: 238, length: 16 },
  { angle: 300, length: 15 },
] as const;
export const CAMPFIRE_TABLE_CENTRES = [{ x: 15.9, z: 1.7 }] as const;
export const CAMPFIRE_TABLE_SIZE = 1.7;
/** The hill is flat up to `top` metres from its middle. The slope ends at `foot` metres. */
export const CAMPFIRE_HILL = { x: 0, z: -23, top: 4.5, foot: 9, height: 1.6 } as const;
export const CAMPFIRE_PLATFORM = { x: 14.2, z: -12, width: 5, depth: 3.4, height: 0.2 } as const;
export const CAMPFIRE_PICNIC_SPOT = { x: 9, z: 15.6 } as const;
export const CAMPFIRE_CHAIR_CIRCLE = { x: -15.3, z: -9.2 } as const;
export const CAMPFIRE_BLANKET_SPOT = { x: -14.2, z: 8.6 } as const;
/** Where the hammocks hang. The angle is in radians. */
export const CAMPFIRE_HAMMOCKS = [
  { x: -18.2, z: 5.6, angle: 0.5 },
  { x: -11, z: 12.6, angle: -0.9 },
] as const;
const CAMPFIRE_BOUNDS = { x: 28, z: 28 } as const;

const FIRE = { x: 0, z: 0 };

const seatAt = (x: number, z: number): SeatPoint => [roundTo(x, 2), roundTo(z, 2)];
const seatsAround = ({ x, z }: FloorPoint, offsets: readonly SeatPoint[]): readonly SeatPoint[] =>
  offsets.map(([dx, dz]) => seatAt(x + dx, z + dz));

function polarPoint(centre: FloorPoint, degrees: number, radius: number): SeatPoint {
  const angle = toRadians(degrees);
  return seatAt(centre.x + Math.sin(angle) * radius, centre.z + Math.cos(angle) * radius);
}

function benchSeats(degrees: number): readonly SeatPoint[] {
  const [x, z] = polarPoint(FIRE, degrees, CAMPFIRE_BENCH_RADIUS);
  const angle = toRadians(degrees);
  return [-0.55, 0.55].map(side => seatAt(x + Math.cos(angle) * side, z - Math.sin(angle) * side));
}

/** The seats, in the order of their numbers. Each comment below starts with the number of the group's first seat. */
export const CAMPFIRE_SEATS: readonly SeatPoint[] = [
  // 0: the benches around the fire.
  ...CAMPFIRE_BENCH_ANGLES.flatMap(benchSeats),
  // 12: four armchairs and two stools at the game table.
  ...seatsAround(CAMPFIRE_TABLE_CENTRES[0], [
    [0, -1.75],
    [0, 1.75],
    [-1.75, 0],
    [1.75, 0],
    [1.4, -1.4],
    [-1.4, 1.4],
  ]),
  // 18: the circle of chairs at the tents.
  ...[36, 108, 180, 252, 324].map(degrees => polarPoint(CAMPFIRE_CHAIR_CIRCLE, degrees, 1.3)),
  // 23: the benches on the platform.
  ...seatsAround(CAMPFIRE_PLATFORM, [
    [-0.7, 0.55],
    [0.7, 0.55],
    [-0.7, -0.75],
    [0.7, -0.75],
  ]),
  // 27: the picnic table.
  ...seatsAround(CAMPFIRE_PICNIC_SPOT, [
    [-0.6, -0.8],
    [0.6, -0.8],
    [-0.6, 0.8],
    [0.6, 0.8],
  ]),
  // 31: the blanket.
  ...seatsAround(CAMPFIRE_BLANKET_SPOT, [
    [-0.65, 0],
    [0.65, 0],
  ]),
  // 33: the hammocks.
  ...CAMPFIRE_HAMMOCKS.map(({ x, z }) => seatAt(x, z)),
  // 35: four poufs and a log on the hill.
  ...seatsAround(CAMPFIRE_HILL, [
    [-1.35, -1.35],
    [1.35, -1.35],
    [-1.35, 1.15],
    [1.35, 1.15],
    [-0.55, 2.6],
    [0.55, 2.6],
  ]),
];

export function campfireSeatHeading(seat: number): number {
  const [x, z] = CAMPFIRE_SEATS[seat] ?? [0, 0];
  if (seat < 12) return getHeadingTo({ x, z }, FIRE);
  if (seat < 18) return TABLE_HEADINGS[seat - 12] ?? 0;
  if (seat < 23) return getHeadingTo({ x, z }, CAMPFIRE_CHAIR_CIRCLE);
  if (seat < 29) return 0;
  if (seat < 33) return Math.PI;
  if (seat < 35) return (CAMPFIRE_HAMMOCKS[seat - 33]?.angle ?? 0) + Math.PI / 2;
  // The poufs face the middle of the blanket, which is slightly off the middle of the hill.
  return seat < 39 ? getHeadingTo({ x, z }, { x: 0, z: -23.1 }) : Math.PI;
}

const smoothStep = (t: number) => t * t * (3 - 2 * t);

/** Returns the height of the earth, even if it is covered with planks. */
export function campfireEarthHeight(x: number, z: number): number {
  const { top, foot, height } = CAMPFIRE_HILL;
  const distance = Math.hypot(x - CAMPFIRE_HILL.x, z - CAMPFIRE_HILL.z);
  return distance < foot ? height * smoothStep(Math.min(1, (foot - distance) / (foot - top))) : 0;
}

/** Returns the height of the surface that people stand on. */
export function campfireGroundHeight(x: number, z: number): number {
  const { width, depth } = CAMPFIRE_PLATFORM;
  const isOnPlatform =
    Math.abs(x - CAMPFIRE_PLATFORM.x) < width / 2 && Math.abs(z - CAMPFIRE_PLATFORM.z) < depth / 2;
  return isOnPlatform ? CAMPFIRE_PLATFORM.height : campfireEarthHeight(x, z);
}

function campfireSeatHeight(seat: number): number {
  const [x, z] = CAMPFIRE_SEATS[seat] ?? [0, 0];
  if (seat < 12) return 0.55;
  if (seat < 18) return 0.5;
  if (seat < 23) return 0.52;
  if (seat < 27) return campfireGroundHeight(x, z) + 0.47;
  if (seat < 31) return 0.48;
  if (seat < 33) return 0.38;
  if (seat < 35) return 0.55;
  return campfireGroundHeight(x, z) + (seat < 39 ? 0.38 : 0.55);
}

const EXIT_TURNS = [0, 1 / 3, -1 / 3, 1 / 2, -1 / 2, 2 / 3, -2 / 3, 1].map(turn => turn * Math.PI);

const campfireSeatExits = (x: number, z: number, heading: number): readonly FloorPoint[] =>
  getPointsAround({ x, z }, heading, 1.15, EXIT_TURNS);

export const CAMPFIRE_LAYOUT: SeatLayout = {
  seats: CAMPFIRE_SEATS,
  heading: campfireSeatHeading,
  height: campfireSeatHeight,
  exits: campfireSeatExits,
  bounds: CAMPFIRE_BOUNDS,
  ground: campfireGroundHeight,
};

export const CAMPFIRE_TABLES: readonly RoomTable[] = CAMPFIRE_TABLE_CENTRES.map(centre => ({
  centre,
  size: CAMPFIRE_TABLE_SIZE,
  feltY: 0.855,
  armchairs: [12, 13, 14, 15],
  stools: [16, 17],
  roomSeats: CAMPFIRE_SEATS,
}));

/**
 * Position of the lamp post at the trail. Nobody arrives right in front of it, because their
 * camera would show nothing else.
 */
const POST_X = 1.4;

/** People arrive where the trail reaches the fire, behind the benches, and see immediately who is sitting there. */
export const CAMPFIRE_ENTRY_SPOTS = entryRows({ x: 0, z: [6.8, 8.2], perRow: 7 }).filter(
  ({ x }) => x !== POST_X,
);
