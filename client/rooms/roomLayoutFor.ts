import type { RoomTheme } from '#contract/places/servers.ts';
import { denSeatLayout } from '#rules/den/seats/denSeatLayout.ts';
import type { SeatLayout } from '#rules/rooms/seatLayout.ts';
import { ROOM_LAYOUTS } from '#rules/rooms/themes.ts';
import { getCurrentDen } from './currentDen.ts';

/** Returns the seats of a theme, or of the den on screen. Undefined for rooms that use the lounge's ring of seats. */
export const roomLayoutFor = (theme: RoomTheme): SeatLayout | undefined =>
  theme === 'Den' ? denSeatLayout(getCurrentDen()) : ROOM_LAYOUTS[theme];
