import type { DenLayout } from '#contract/places/denLayout.ts';
import { styledDoorWalls } from '#rules/den/room/walls.ts';
import { denSeats } from '#rules/den/seats/denSeats.ts';
import type { Database } from '../database.ts';
import { closeDoors } from '../rooms/doors.ts';
import { rearrangeRoom } from '../rooms/rearrange.ts';
import { denOf } from './den.ts';

/** Furnishes a den anew, and lets everybody who is in it see that. */
export function changeLayout(database: Database, ownerId: string, layout: DenLayout) {
  const den = denOf(database, ownerId);
  const before = den.layout;
  den.layout = layout;
  database.lounge.tellRoom(ownerId, 'DenChanged', layout);
  const differs = (partOf: (den: DenLayout) => unknown) =>
    JSON.stringify(partOf(before)) !== JSON.stringify(partOf(layout));
  // Both interrupt people: they lose the seat they were about to take, and the doors they had opened.
  if (differs(denSeats)) rearrangeRoom(database, ownerId, false);
  if (differs(one => [...styledDoorWalls(one)].map(index => [index, one.walls?.[index]])))
    closeDoors(database, ownerId);
}
