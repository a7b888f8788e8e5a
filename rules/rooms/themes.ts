import type { RoomTheme } from '#contract/places/servers.ts';
import { CAMPFIRE_ENTRY_SPOTS, CAMPFIRE_LAYOUT, CAMPFIRE_TABLES } from './campfire.ts';
import { CINEMA_ENTRY_SPOTS, CINEMA_LAYOUT } from './cinema.ts';
import type { EntrySpot } from './entrySpots.ts';
import { GAME_ROOM_ENTRY_SPOTS, GAME_ROOM_LAYOUT, GAME_ROOM_TABLES } from './gameRoom.ts';
import { LOUNGE_ENTRY_SPOTS } from './lounge.ts';
import { NIGHT_LOUNGE_ENTRY_SPOTS, NIGHT_LOUNGE_LAYOUT } from './nightLounge.ts';
import type { RoomTable } from './roomTable.ts';
import type { SeatLayout } from './seatLayout.ts';

/**
 * The seats of each theme. Undefined if the theme uses the lounge's seats, and for dens, where
 * they depend on the furniture.
 */
export const ROOM_LAYOUTS: Readonly<Record<RoomTheme, SeatLayout | undefined>> = {
  None: undefined,
  Lounge: undefined,
  NightLounge: NIGHT_LOUNGE_LAYOUT,
  GameRoom: GAME_ROOM_LAYOUT,
  Campfire: CAMPFIRE_LAYOUT,
  Cinema: CINEMA_LAYOUT,
  Den: undefined,
};

/** Spots where people arrive, one for each person. In dens, they depend on the furniture. */
export const ENTRY_SPOTS: Readonly<Record<Exclude<RoomTheme, 'Den'>, readonly EntrySpot[]>> = {
  None: LOUNGE_ENTRY_SPOTS,
  Lounge: LOUNGE_ENTRY_SPOTS,
  NightLounge: NIGHT_LOUNGE_ENTRY_SPOTS,
  GameRoom: GAME_ROOM_ENTRY_SPOTS,
  Campfire: CAMPFIRE_ENTRY_SPOTS,
  Cinema: CINEMA_ENTRY_SPOTS,
};

/** Returns the game tables of a theme. In dens, they depend on the furniture. */
export function tablesForTheme(theme: RoomTheme): readonly RoomTable[] {
  if (theme === 'GameRoom') return GAME_ROOM_TABLES;
  return theme === 'Campfire' ? CAMPFIRE_TABLES : [];
}
