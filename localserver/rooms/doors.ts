/*
 * Tracks which doors of a room are closed and tells the people inside about changes. While the
 * room's own set is null, the floor plan's doors count as closed. The first SetDoor call turns
 * that default into a stored set, and closeDoors returns to the default.
 */
import type { ClosedDoors } from '#contract/loungeHub.ts';
import { flag, number } from '#rules/checks.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { getFloorPlan } from './floorPlan.ts';
import { getVisit, roomMethod } from './methods.ts';
import type { Room } from './room.ts';

/** Doors are closed until someone opens them. Doorways without a door aren't in the list. */
export const getClosedDoors = (database: Database, room: Room): ClosedDoors => [
  ...(room.closedDoors ?? getFloorPlan(database, room.id).doors),
];

/** Closes all doors, because the den's doors have changed. */
export function closeDoors(database: Database, roomId: string) {
  const room = database.lounge.rooms.get(roomId);
  if (!room) return;
  // Null makes the next line read the doors from the current floor plan, so wall indexes from the
  // old layout are dropped.
  room.closedDoors = null;
  database.lounge.sendToRoom(roomId, 'DoorsChanged', getClosedDoors(database, room));
}

export const doorMethods = {
  SetDoor: roomMethod([number, flag], (caller, wallIndex, closed) => {
    const { database } = caller;
    const { room } = getVisit(caller);
    if (!getFloorPlan(database, room.id).doors.has(wallIndex)) throw new Refusal(404, 'That door is gone.');
    // Works on a copy, because the list may come from the floor plan. With doors 2 and 5 and
    // nothing stored yet, opening 2 stores only 5.
    const doors = new Set(getClosedDoors(database, room));
    if (closed) doors.add(wallIndex);
    else doors.delete(wallIndex);
    room.closedDoors = doors;
    database.lounge.sendToRoom(room.id, 'DoorsChanged', [...doors]);
    return [...doors];
  }),

  Doors: roomMethod([], caller => getClosedDoors(caller.database, getVisit(caller).room)),
};
