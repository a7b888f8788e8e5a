import { entryRows } from './entrySpots.ts';
import { type FloorPoint, getPointsAround } from './floor.ts';
import { type RoomTable, TABLE_HEADINGS } from './roomTable.ts';
import type { SeatLayout, SeatPoint } from './seatLayout.ts';

/** The seats, in the order of their numbers. */
export const GAME_ROOM_SEATS: readonly SeatPoint[] = [
  // Two sofas that face the TV. The second one is on the stage.
  [-0.82, -5.4],
  [0, -5.4],
  [0.82, -5.4],
  [-0.82, -2.85],
  [0, -2.85],
  [0.82, -2.85],
  // Four armchairs and two stools at each of the tables.
  [5.2, -2.95],
  [5.2, 0.55],
  [3.45, -1.2],
  [6.95, -1.2],
  [6.6, -2.6],
  [3.8, 0.2],
  [5.2, 2.65],
  [5.2, 6.15],
  [3.45, 4.4],
  [6.95, 4.4],
  [6.6, 3],
  [3.8, 5.8],
  // The stools of the snack bar.
  [10.3, -8.4],
  [10.3, -7.2],
  [10.3, -6],
  // A sofa for two, an armchair, the desk's chair, a bean bag and a stool.
  [-8.41, 8.3],
  [-7.59, 8.3],
  [-10.5, 5.9],
  [-1.5, 8.5],
  [-10.6, -6.2],
  [-8.1, -7.1],
];

const GAME_ROOM_BOUNDS = { x: 11.5, z: 9.5 } as const;
export const GAME_ROOM_TABLE_CENTRES = [
  { x: 5.2, z: -1.2 },
  { x: 5.2, z: 4.4 },
] as const;
export const GAME_ROOM_TABLE_SIZE = 1.7;
/** The raised platform under the second sofa. */
export const GAME_ROOM_STAGE = { x: 0, z: -2.8, width: 3.6, depth: 1.7, height: 0.3 } as const;

const SINGLE_SEAT_HEADINGS = [Math.PI, Math.PI, Math.PI / 2, 0, 2.18, -Math.PI / 2];

export function gameRoomSeatHeading(seat: number): number {
  if (seat < 6) return Math.PI;
  if (seat < 18) return TABLE_HEADINGS[seat % 6] ?? 0;
  return seat < 21 ? Math.PI / 2 : (SINGLE_SEAT_HEADINGS[seat - 21] ?? 0);
}

const isOnStage = (seat: number) => seat >= 3 && seat <= 5;

function gameRoomSeatHeight(seat: number): number {
  if (isOnStage(seat)) return 0.55 + GAME_ROOM_STAGE.height;
  return seat === 25 ? 0.42 : 0.55;
}

const EXIT_TURNS = [0, 1 / 3, -1 / 3, 1 / 2, -1 / 2, 2 / 3, -2 / 3].map(turn => turn * Math.PI);

const gameRoomSeatExits = (x: number, z: number, heading: number): readonly FloorPoint[] =>
  getPointsAround({ x, z }, heading, 1.15, EXIT_TURNS);

export const GAME_ROOM_LAYOUT: SeatLayout = {
  seats: GAME_ROOM_SEATS,
  heading: gameRoomSeatHeading,
  height: gameRoomSeatHeight,
  exits: gameRoomSeatExits,
  bounds: GAME_ROOM_BOUNDS,
  footing: seat => (isOnStage(seat) ? GAME_ROOM_STAGE.height : undefined),
};

export const GAME_ROOM_TABLES: readonly RoomTable[] = GAME_ROOM_TABLE_CENTRES.map((centre, table) => ({
  centre,
  size: GAME_ROOM_TABLE_SIZE,
  feltY: 0.855,
  armchairs: [6, 7, 8, 9].map(seat => seat + 6 * table),
  stools: [10, 11].map(seat => seat + 6 * table),
  roomSeats: GAME_ROOM_SEATS,
}));

/** People arrive on the open floor in the middle, west of the game tables. */
export const GAME_ROOM_ENTRY_SPOTS = entryRows({ x: -2.2, z: [0.6, 2.2, 3.8], perRow: 6 });
