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
  /** The user's changes to doors that the server hasn't announced yet. */
  const moved = new Set<{ readonly wallIndex: number; readonly closed: boolean }>();
  subscribeRoomEvents(hub, {
    DoorsChanged(doors) {
      receiveDoors(doors);
      for (const move of moved) if (doors.includes(move.wallIndex) === move.closed) moved.delete(move);
    },
  });

  const resyncDoors = () =>
    link.attempt(async () => {
      const { doorsVersion } = room;
      const doors = await hub.invoke('Doors');
      if (doorsVersion === room.doorsVersion) receiveDoors(doors);
    });

  return {
    async setDoor(wallIndex, closed) {
      if (joinMethod !== 'JoinDen' || !link.isUp()) return;
      const doors = new Set(room.doors ?? styledDoorWalls(getCurrentDen()));
      if (closed) doors.add(wallIndex);
      else doors.delete(wallIndex);
      receiveDoors([...doors]);
      const move = { wallIndex, closed };
      moved.add(move);
      const confirmed = await link.attempt(() => hub.invoke('SetDoor', wallIndex, closed));
      // If an event has arrived in the meantime, it may be newer than the response.
      const isAnnounced = !moved.delete(move);
      if (confirmed && !isAnnounced) receiveDoors(confirmed);
      else if (!confirmed && link.isUp()) await resyncDoors();
    },
  };
}
