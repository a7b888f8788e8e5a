import type { DenLayout, DenWall } from '#contract/places/denLayout.ts';
import { snapCoordinate } from '#rules/den/placement/placeDenItem.ts';
import { mountedWallIndex } from '#rules/den/placement/wallFaces.ts';
import { denHalfSize } from '#rules/den/room/size.ts';
import { MAX_WALLS, maxDoorLength, minWallLength, wallLength } from '#rules/den/room/walls.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import type { EditResult } from './edit.ts';

export type WallTool = 'wall' | 'door';

/** Replaces the interior walls. Removes the things on walls that were deleted or became doorways. */
export function setWalls(den: DenLayout, walls: readonly DenWall[]): DenLayout {
  const items = den.items.filter(
    item => mountedWallIndex(item, den.walls) < 0 || mountedWallIndex(item, walls) >= 0,
  );
  return {
    ...den,
    walls: walls.length > 0 ? walls : null,
    items: items.length < den.items.length ? items : den.items,
  };
}

export const changeWall = (den: DenLayout, index: number, change: Partial<DenWall>): EditResult => ({
  den: setWalls(
    den,
    (den.walls ?? []).map((wall, position) => (position === index ? { ...wall, ...change } : wall)),
  ),
});

export const deleteWall = (den: DenLayout, index: number): EditResult => ({
  den: setWalls(den, (den.walls ?? []).toSpliced(index, 1)),
  selection: null,
});

export const snapToGrid = (den: DenLayout, { x, z }: FloorPoint): FloorPoint => {
  const half = denHalfSize(den);
  return { x: snapCoordinate(x, half), z: snapCoordinate(z, half) };
};

/**
 * Returns where a wall ends when the user draws it towards `point`: walls run along one axis, and
 * doorways have a maximum length.
 */
export function constrainWallEnd(
  den: DenLayout,
  start: FloorPoint,
  point: FloorPoint,
  tool: WallTool,
): FloorPoint {
  const longest = tool === 'door' ? maxDoorLength : 2 * denHalfSize(den);
  const [dx, dz] = [point.x - start.x, point.z - start.z];
  const step = (distance: number) => Math.sign(distance) * Math.min(Math.abs(distance), longest);
  return Math.abs(dx) >= Math.abs(dz)
    ? { x: start.x + step(dx), z: start.z }
    : { x: start.x, z: start.z + step(dz) };
}

/** Returns the parts of a solid wall that remain beside a doorway on the same line: two at most. */
function getPartsBesideDoorway(wall: DenWall, doorway: DenWall): readonly DenWall[] {
  const isHorizontal = doorway.z1 === doorway.z2;
  const isOnLine = isHorizontal
    ? wall.z1 === wall.z2 && wall.z1 === doorway.z1
    : wall.x1 === wall.x2 && wall.x1 === doorway.x1;
  if (wall.door === true || !isOnLine) return [wall];
  const span = (one: DenWall) => {
    const ends = isHorizontal ? [one.x1, one.x2] : [one.z1, one.z2];
    return [Math.min(...ends), Math.max(...ends)] as const;
  };
  const [first, last] = span(wall);
  const [from, to] = span(doorway);
  if (to <= first || from >= last) return [wall];
  const pieces = [
    [first, from],
    [to, last],
  ] as const;
  return pieces
    .filter(([start, end]) => end - start >= minWallLength)
    .map(([start, end]) =>
      isHorizontal ? { ...wall, x1: start, x2: end } : { ...wall, z1: start, z2: end },
    );
}

/** Adds a wall, or a doorway that opens the walls along its line. Returns null if the two ends are too close together. */
export function drawWall(den: DenLayout, start: FloorPoint, end: FloorPoint, tool: WallTool): EditResult {
  const drawn = { x1: start.x, z1: start.z, x2: end.x, z2: end.z };
  if (wallLength(drawn) < minWallLength) return null;
  const walls = den.walls ?? [];
  const next =
    tool === 'door'
      ? [...walls.flatMap(wall => getPartsBesideDoorway(wall, drawn)), { ...drawn, door: true }]
      : [...walls, drawn];
  if (next.length > MAX_WALLS) return { notice: `A room holds up to ${MAX_WALLS} walls.` };
  return { den: setWalls(den, next) };
}
