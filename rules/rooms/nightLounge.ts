import { entryRows } from './entrySpots.ts';
import { type FloorPoint, getHeadingTo, getPointsAround, toRadians } from './floor.ts';
import type { SeatLayout, SeatPoint } from './seatLayout.ts';

export const NIGHT_LOUNGE_SIDE_TABLE = { x: -5.6, z: 5.9 } as const;
export const NIGHT_LOUNGE_CARD_TABLE = { x: -5.7, z: -5.7, width: 1.65, height: 0.94 } as const;

/** The height of the platform under the poufs at the window. */
export const NIGHT_LOUNGE_PLATFORM_HEIGHT = 0.3;

/** The seats, in the order of their numbers. Each piece of furniture has its seats together. */
export const NIGHT_LOUNGE_SEATS: readonly SeatPoint[] = [
  // Four sofas around the coffee table.
  [-1.35, -3],
  [-0.05, -3],
  [-0.05, 3],
  [-1.35, 3],
  [-4, 0.65],
  [-4, -0.65],
  [2.6, -0.65],
  [2.6, 0.65],
  // Armchairs around the side table, then around the card table.
  [-7.3, 4.7],
  [-3.9, 4.7],
  [-7.3, 7.1],
  [-3.9, 7.1],
  [-5.7, -7.4],
  [-7.4, -5.7],
  [-4, -5.7],
  [-5.7, -4],
  // Poufs on the platform at the window.
  [8.4, -5],
  [8.4, -2.5],
  [8.4, 0],
  [8.4, 2.5],
  [8.4, 5],
  // The sofa that faces the TV.
  [-0.95, -7],
  [0, -7],
  [0.95, -7],
];

const SOFA_HEADINGS = [0, 0, Math.PI, Math.PI, Math.PI / 2, Math.PI / 2, -Math.PI / 2, -Math.PI / 2];

export function nightLoungeSeatHeading(seat: number): number {
  const [x, z] = NIGHT_LOUNGE_SEATS[seat] ?? [0, 0];
  if (seat < 8) return SOFA_HEADINGS[seat] ?? 0;
  if (seat < 12) return getHeadingTo({ x, z }, NIGHT_LOUNGE_SIDE_TABLE);
  if (seat < 16) return getHeadingTo({ x, z }, NIGHT_LOUNGE_CARD_TABLE);
  return seat < 21 ? -Math.PI / 2 : Math.PI;
}

const isAtWindow = (seat: number) => seat >= 16 && seat <= 20;

const nightLoungeSeatHeight = (seat: number): number => (isAtWindow(seat) ? 0.65 : 0.55);

const AHEAD_FIRST = [0, 60, -60, 90, -90].map(toRadians);
/** Directions for standing up at the card table, which is right in front of its armchairs. */
const SIDES_FIRST = [60, -60, 90, -90, 0].map(toRadians);

const nightLoungeSeatExits = (x: number, z: number, heading: number, seat: number): readonly FloorPoint[] =>
  getPointsAround({ x, z }, heading, 1.15, seat >= 12 && seat <= 15 ? SIDES_FIRST : AHEAD_FIRST);

export const NIGHT_LOUNGE_LAYOUT: SeatLayout = {
  seats: NIGHT_LOUNGE_SEATS,
  heading: nightLoungeSeatHeading,
  height: nightLoungeSeatHeight,
  exits: nightLoungeSeatExits,
  bounds: { x: 9.5, z: 9.5 },
  footing: seat => (isAtWindow(seat) ? NIGHT_LOUNGE_PLATFORM_HEIGHT : undefined),
};

/** People arrive on the open floor in the corner between the sofas and the window. */
export const NIGHT_LOUNGE_ENTRY_SPOTS = entryRows({ x: 2, z: [5.4, 7, 8.6], perRow: 6 });
