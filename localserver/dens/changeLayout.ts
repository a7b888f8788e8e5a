import type { DenLayout } from '#contract/places/denLayout.ts';
import { styledDoorWalls } from '#rules/den/room/walls.ts';
import { denSeats } from '#rules/den/seats/denSeats.ts';
import type { Database } from '../database.ts';
import { closeDoors } from '../rooms/doors.ts';
import { rearrangeRoom } from '../rooms/rearrange.ts';
import { getDen } from './den.ts';

/** Saves a new layout and shows it to everyone in the den. */
export function changeLayout(database: Database, ownerId: string, layout: DenLayout) {
  const den = getDen(database, ownerId);
  const before = den.layout;
  den.layout = layout;
  database.lounge.sendToRoom(ownerId, 'DenChanged', layout);
  const differs = (partOf: (den: DenLayout) => unknown) =>
    JSON.stringify(partOf(before)) !== JSON.stringify(partOf(layout));
  // Only do this if seats or doors have changed, because people lose the seat they were about to take, and
  // doors they opened close again.
  if (differs(denSeats)) rearrangeRoom(database, ownerId, false);
  if (differs(one => [...styledDoorWalls(one)].map(index => [index, one.walls?.[index]])))
    closeDoors(database, ownerId);
}
