/*
 * Holds the set of closed doors in `room.doors` and lets the user open or close one. The server's
 * events, its answers and the user's own changes all pass through `receiveDoors`, which replaces
 * the set and raises `doorsVersion`.
 */
import type { ClosedDoors } from '#contract/loungeHub.ts';
import { styledDoorWalls } from '#rules/den/room/walls.ts';
import { getCurrentDen } from '../../currentDen.ts';
import type { JoinMethod, RoomDoors } from '../loungeSession.ts';
import { subscribeRoomEvents } from '../subscribeRoomEvents.ts';
import type { RoomLink } from './link.ts';
import type { RoomState } from './state.ts';

/** The doors of a den. A door moves immediately on this page, and the server then confirms or corrects it. */
export function createRoomDoors(
  link: RoomLink,
  room: RoomState,
  joinMethod: JoinMethod,
): Omit<RoomDoors, keyof RoomState> {
  const { hub } = link;

  function receiveDoors(doors: ClosedDoors) {
    if (link.isOver) return;
    room.doors = new Set(doors);
    room.doorsVersion += 1;
  }
  subscribeRoomEvents(hub, { DoorsChanged: receiveDoors });

  return {
    async setDoor(wallIndex, closed) {
      if (joinMethod !== 'JoinDen' || !link.isUp()) return;
      // A copy, so the current set stays untouched. Until a set has been received, the den's
      // styled doors are the starting point.
      const doors = new Set(room.doors ?? styledDoorWalls(getCurrentDen()));
      if (closed) doors.add(wallIndex);
      else doors.delete(wallIndex);
      receiveDoors([...doors]);
      let confirmed = await link.attempt(() => hub.invoke('SetDoor', wallIndex, closed));
      // Without an answer, the local change may be wrong, so the server's whole set is requested.
      // If that fails too, the local change stays.
      if (!confirmed && link.isUp()) confirmed = await link.attempt(() => hub.invoke('Doors'));
      if (confirmed) receiveDoors(confirmed);
    },
  };
}
