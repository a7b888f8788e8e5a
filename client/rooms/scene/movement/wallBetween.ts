import type { DenWall } from '#contract/places/denLayout.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';

function crosses({ x1, z1, x2, z2 }: DenWall, from: FloorPoint, to: FloorPoint): boolean {
  const wallX = x2 - x1;
  const wallZ = z2 - z1;
  const wayX = to.x - from.x;
  const wayZ = to.z - from.z;
  const turn = wayX * wallZ - wayZ * wallX;
  if (Math.abs(turn) < 1e-9) return false;
  const along = ((x1 - from.x) * wallZ - (z1 - from.z) * wallX) / turn;
  const onWall = ((x1 - from.x) * wayZ - (z1 - from.z) * wayX) / turn;
  return along > 0 && along < 1 && onWall >= 0 && onWall <= 1;
}

/** Whether one of a den's walls stands between two points. One sees through doorways. */
export function isWallBetween(
  walls: readonly DenWall[] | null | undefined,
  from: FloorPoint,
  to: FloorPoint,
): boolean {
  if (walls) for (const wall of walls) if (!wall.door && crosses(wall, from, to)) return true;
  return false;
}
