import { entryRows } from './entrySpots.ts';
import { type FloorPoint, getHeadingTo, roundTo } from './floor.ts';
import type { SeatLayout, SeatPoint } from './seatLayout.ts';

export const CINEMA_HALL = { halfWidth: 9.5, halfDepth: 14, height: 8.4 } as const;
export const CINEMA_SCREEN = { z: -13.6, width: 10.4, height: 6, centreHeight: 4.2 } as const;
/** The stage reaches from the wall with the screen to this front edge, across the whole hall. */
export const CINEMA_STAGE = { frontZ: -11.6, height: 0.5 } as const;
/** All steps and rows of seats are arcs around this point behind the screen. */
export const CINEMA_ARC_CENTRE = { x: 0, z: -21 } as const;
/** The radius at which the first step starts. */
export const CINEMA_FIRST_ARC = 13.5;
export const CINEMA_TIER_DEPTH = 1.8;
export const CINEMA_STEP_HEIGHT = 0.3;
export const CINEMA_STEPS = 7;
/** Distance between neighbouring seats in a row. */
const CINEMA_SEAT_PITCH = 1.3;
/** The middle of the corner with the two loveseats. They face each other along z. */
export const CINEMA_LOVESEATS = { x: 5.5, z: 9, distance: 1.6 } as const;
const CINEMA_BOUNDS = { x: 9.1, z: 13.6 } as const;

export function cinemaFloorHeight(x: number, z: number): number {
  const radius = Math.hypot(x - CINEMA_ARC_CENTRE.x, z - CINEMA_ARC_CENTRE.z);
  const step = Math.floor((radius - CINEMA_FIRST_ARC) / CINEMA_TIER_DEPTH);
  return step < 0 ? 0 : roundTo(Math.min(step + 1, CINEMA_STEPS) * CINEMA_STEP_HEIGHT, 2);
}

/** Row 0 is closest to the screen. Place 0 is at the −x end of its row. */
function rowSeat(row: number, place: number): SeatPoint {
  const radius = CINEMA_FIRST_ARC + CINEMA_TIER_DEPTH * row + 1.05;
  const angle = ((place - 3.5) * CINEMA_SEAT_PITCH) / radius;
  return [roundTo(Math.sin(angle) * radius, 2), roundTo(CINEMA_ARC_CENTRE.z + Math.cos(angle) * radius, 2)];
}

const isBestSeat = (row: number, place: number) => (row === 2 || row === 3) && place >= 1 && place <= 6;
const ROW_SEATS = Array.from({ length: 6 * 8 }, (_, k) => ({ row: Math.floor(k / 8), place: k % 8 }));
const ROW_SEAT_COUNT = ROW_SEATS.length;

/** The twelve best seats come first, then the other rows from the front, then the loveseats. */
export const CINEMA_SEATS: readonly SeatPoint[] = [
  ...ROW_SEATS.filter(({ row, place }) => isBestSeat(row, place)).map(({ row, place }) =>
    rowSeat(row, place),
  ),
  ...ROW_SEATS.filter(({ row, place }) => !isBestSeat(row, place)).map(({ row, place }) =>
    rowSeat(row, place),
  ),
  [4.9, 7.4],
  [6.1, 7.4],
  [4.9, 10.6],
  [6.1, 10.6],
];

export function cinemaSeatHeading(seat: number): number {
  if (seat >= ROW_SEAT_COUNT) return seat < ROW_SEAT_COUNT + 2 ? 0 : Math.PI;
  const [x, z] = CINEMA_SEATS[seat] ?? [0, 0];
  return getHeadingTo({ x, z }, CINEMA_ARC_CENTRE);
}

function cinemaSeatHeight(seat: number): number {
  const [x, z] = CINEMA_SEATS[seat] ?? [0, 0];
  return roundTo(cinemaFloorHeight(x, z) + (seat < ROW_SEAT_COUNT ? 0.5 : 0.48), 2);
}

/** Offsets ahead of the seat and to its right. The next row is too close for a full circle of spots. */
const EXIT_STEPS = [
  [0.9, 0],
  [-0.9, 0],
  [1.1, 0.5],
  [1.1, -0.5],
  [-0.9, 0.5],
  [-0.9, -0.5],
] as const;

const cinemaSeatExits = (x: number, z: number, heading: number): readonly FloorPoint[] =>
  EXIT_STEPS.map(([ahead, right]) => ({
    x: x + Math.sin(heading) * ahead + Math.cos(heading) * right,
    z: z + Math.cos(heading) * ahead - Math.sin(heading) * right,
  }));

export const CINEMA_LAYOUT: SeatLayout = {
  seats: CINEMA_SEATS,
  heading: cinemaSeatHeading,
  height: cinemaSeatHeight,
  exits: cinemaSeatExits,
  bounds: CINEMA_BOUNDS,
  ground: cinemaFloorHeight,
};

/** People arrive on the top level by the doors, looking at the rows and the screen. */
export const CINEMA_ENTRY_SPOTS = entryRows({ x: -1.6, z: [8.6, 10.2, 11.8], perRow: 6 });
