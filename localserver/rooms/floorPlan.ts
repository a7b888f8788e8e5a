/*
 * Works out where people can sit, play, enter and close doors in a room, from nothing but its id.
 * The id of an account means a den, whose plan comes from its own layout; other ids are looked up
 * as channels, whose plan comes from their theme. Plans are built again with each call, so a
 * caller that compares old and new must keep the old one, as setTables does with tablePlaces.
 */
import { styledDoorWalls } from '#rules/den/room/walls.ts';
import { denEntrySpots } from '#rules/den/seats/denEntrySpots.ts';
import { denSeatLayout } from '#rules/den/seats/denSeatLayout.ts';
import { denGameTables } from '#rules/den/seats/denSeats.ts';
import type { EntrySpot } from '#rules/rooms/entrySpots.ts';
import { getHeadingTo } from '#rules/rooms/floor.ts';
import { LOUNGE_SEAT_RING } from '#rules/rooms/lounge.ts';
import type { RoomTable } from '#rules/rooms/roomTable.ts';
import type { SeatLayout } from '#rules/rooms/seatLayout.ts';
import { ENTRY_SPOTS, ROOM_LAYOUTS, tablesForTheme } from '#rules/rooms/themes.ts';
import type { Database } from '../database.ts';
import { getDen } from '../dens/den.ts';
import { findChannel } from '../places/membership.ts';

export type FloorPlan = {
  readonly layout: Pick<SeatLayout, 'seats' | 'heading'>;
  readonly tables: readonly RoomTable[];
  readonly entrySpots: readonly EntrySpot[];
  /** Indexes of the interior walls with a door that can be closed. Only dens have them. */
  readonly doors: ReadonlySet<number>;
};

/** The armchairs face the middle, and the sofa faces the TV. */
const LOUNGE_RING: FloorPlan['layout'] = {
  seats: LOUNGE_SEAT_RING,
  // Seats 0 to 11 turn towards the origin, and from 12 on the heading is a fixed half turn. An
  // unknown seat is treated as if it were at the origin.
  heading(seat) {
    const [x, z] = LOUNGE_SEAT_RING[seat] ?? [0, 0];
    return seat < 12 ? getHeadingTo({ x, z }, { x: 0, z: 0 }) : Math.PI;
  },
};

export function getFloorPlan(database: Database, roomId: string): FloorPlan {
  if (database.accounts.has(roomId)) {
    const { layout: den } = getDen(database, roomId);
    return {
      layout: denSeatLayout(den),
      tables: denGameTables(den),
      entrySpots: denEntrySpots(den),
      doors: styledDoorWalls(den),
    };
  }
  // A channel that isn't found counts as 'None' and still gets a plan. Turning people away from
  // such rooms is the task of checkAccess.
  const theme = findChannel(database, roomId)?.channel.roomTheme ?? 'None';
  return {
    layout: ROOM_LAYOUTS[theme] ?? LOUNGE_RING,
    tables: tablesForTheme(theme),
    entrySpots: ENTRY_SPOTS[theme === 'Den' ? 'Lounge' : theme],
    doors: new Set(),
  };
}
