import type { DenWall } from '#contract/places/denLayout.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';

type Walls = readonly DenWall[] | null | undefined;

/**
 * Returns the part of the line between two points that is in front of a wall, from 0 to 1. Returns 1 if the
 * line doesn't cross the wall.
 */
function shareBefore({ x1, z1, x2, z2 }: DenWall, from: FloorPoint, to: FloorPoint): number {
  const wallX = x2 - x1;
  const wallZ = z2 - z1;
  const wayX = to.x - from.x;
  const wayZ = to.z - from.z;
  const turn = wayX * wallZ - wayZ * wallX;
  if (Math.abs(turn) < 1e-9) return 1;
  const along = ((x1 - from.x) * wallZ - (z1 - from.z) * wallX) / turn;
  const onWall = ((x1 - from.x) * wayZ - (z1 - from.z) * wayX) / turn;
  return along > 0 && along < 1 && onWall >= 0 && onWall <= 1 ? along : 1;
}

/** Returns how much of the line between two points is free of a den's walls, from 0 to 1. Doorways don't block the view. */
export function getVisibleShare(walls: Walls, from: FloorPoint, to: FloorPoint): number {
  let share = 1;
  if (walls) for (const wall of walls) if (!wall.door) share = Math.min(share, shareBefore(wall, from, to));
  return share;
}

export const isWallBetween = (walls: Walls, from: FloorPoint, to: FloorPoint): boolean =>
  getVisibleShare(walls, from, to) < 1;
