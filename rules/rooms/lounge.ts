import { entryRows } from './entrySpots.ts';
import type { SeatPoint } from './seatLayout.ts';

/**
 * The lounge's seats: twelve armchairs in a circle, and a sofa that faces the TV. Rooms without a layout
 * of their own also use them.
 */
export const LOUNGE_SEAT_RING: readonly SeatPoint[] = [
  [-5.2, 0],
  [-4.5, -2.6],
  [-2.6, -4.5],
  [0, -5.2],
  [2.6, -4.5],
  [4.5, -2.6],
  [5.2, 0],
  [4.5, 2.6],
  [2.6, 4.5],
  [0, 5.2],
  [-2.6, 4.5],
  [-4.5, 2.6],
  [-0.86, -8.5],
  [0, -8.5],
  [0.86, -8.5],
];

/** People arrive between the armchairs and the wall with the server's banner. */
export const LOUNGE_ENTRY_SPOTS = entryRows({ x: 0, z: [7.8, 9.4], perRow: 8 });
