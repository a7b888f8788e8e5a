import type { RoomTheme } from '#contract/places/servers.ts';
import { denSeatLayout } from '#rules/den/seats/denSeatLayout.ts';
import type { SeatLayout } from '#rules/rooms/seatLayout.ts';
import { ROOM_LAYOUTS } from '#rules/rooms/themes.ts';
import { getCurrentDen } from './currentDen.ts';

/**
 * Returns the seats of a room with this theme; for dens, those of the den on screen. Undefined for rooms where people
 * sit in the lounge's circle.
 */
export const roomLayoutFor = (theme: RoomTheme): SeatLayout | undefined =>
  theme === 'Den' ? denSeatLayout(getCurrentDen()) : ROOM_LAYOUTS[theme];
