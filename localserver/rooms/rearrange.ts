import type { RoomAvatar } from '#contract/loungeHub.ts';
import { findFreeEntrySpot } from '#rules/rooms/entrySpots.ts';
import type { Database } from '../database.ts';
import { type FloorPlan, getFloorPlan } from './floorPlan.ts';
import { getSnapshot, handleSeatChange, setTables } from './gameTables.ts';

/** Seats that moved by less than this are still the same seat. In metres. */
const SAME_PLACE = 0.3;

/** Returns the seat that someone sits on in the new layout. If it no longer exists, they stand. */
function getNewSeat({ layout }: FloorPlan, { seat, x, z, heading }: RoomAvatar) {
  if (seat === null) return { seat, heading };
  const now = layout.seats.findIndex(([seatX, seatZ]) => Math.hypot(seatX - x, seatZ - z) < SAME_PLACE);
  return now < 0 ? { seat: null, heading } : { seat: now, heading: layout.heading(now) };
}

/**
 * Called when a room's seats have changed. Sends everyone all avatars and game tables. With `isNewTheme`, nothing is where
 * it was, so people who are standing move to the entrance.
 */
export function rearrangeRoom(database: Database, roomId: string, isNewTheme: boolean) {
  const room = database.lounge.rooms.get(roomId);
  if (!room) return;
  const plan = getFloorPlan(database, roomId);
  const people = database.lounge.getPeople(roomId);
  const placed: RoomAvatar[] = [];
  for (const { visit } of people) {
    const avatar = { ...visit.avatar, ...getNewSeat(plan, visit.avatar) };
    const spot = isNewTheme && avatar.seat === null ? findFreeEntrySpot(plan.entrySpots, placed) : {};
    visit.avatar = { ...avatar, ...spot };
    placed.push(visit.avatar);
  }
  room.lastPlaces.clear();
  setTables(database, room);
  handleSeatChange(database, room);
  database.lounge.sendToRoom(roomId, 'RoomLayout', placed);
  database.lounge.sendToRoom(roomId, 'RoomTables', room.tables.map(getSnapshot));
}
