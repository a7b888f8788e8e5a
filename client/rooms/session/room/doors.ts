import type { ClosedDoors } from '#contract/loungeHub.ts';
import { styledDoorWalls } from '#rules/den/room/walls.ts';
import { getCurrentDen } from '../../currentDen.ts';
import { hearRoom } from '../hearRoom.ts';
import type { JoinMethod, RoomDoors } from '../loungeSession.ts';
import type { RoomLink } from './link.ts';
import type { RoomState } from './state.ts';

/** A den's doors. They swing here at once, and the server has the last word. */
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
  hearRoom(hub, { DoorsChanged: receiveDoors });

  const resyncDoors = () => link.attempt(async () => receiveDoors(await hub.invoke('Doors')));

  return {
    async setDoor(wallIndex, closed) {
      if (joinMethod !== 'JoinDen' || !link.isUp()) return;
      const doors = new Set(room.doors ?? styledDoorWalls(getCurrentDen()));
      if (closed) doors.add(wallIndex);
      else doors.delete(wallIndex);
      receiveDoors([...doors]);
      const confirmed = await link.attempt(() => hub.invoke('SetDoor', wallIndex, closed));
      if (confirmed) receiveDoors(confirmed);
      else if (link.isUp()) await resyncDoors();
    },
  };
}
