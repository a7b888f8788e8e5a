import type { DenWall } from '#contract/places/denLayout.ts';
import { wallLength } from '#rules/den/room/walls.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';

/** Maximum distance at which two walls count as joined. */
const JOINT = 0.06;
const TOUCH = 0.01;

/** A wall inside the room: its centre, direction and length. In its own coordinates, x runs along the wall. */
export type WallPlan = {
  readonly x: number;
  readonly z: number;
  readonly turn: number;
  readonly length: number;
  /** The ends towards −x and +x in the wall's coordinates. */
  readonly ends: readonly [FloorPoint, FloorPoint];
};

const isUpright = ({ x1, x2 }: DenWall) => x1 === x2;

export function planWall(wall: DenWall): WallPlan {
  const { x1, z1, x2, z2 } = wall;
  const [west, east] = [Math.min(x1, x2), Math.max(x1, x2)];
  const [north, south] = [Math.min(z1, z2), Math.max(z1, z2)];
  return {
    x: (x1 + x2) / 2,
    z: (z1 + z2) / 2,
    turn: isUpright(wall) ? Math.PI / 2 : 0,
    length: wallLength(wall),
    ends: [
      { x: west, z: south },
      { x: east, z: north },
    ],
  };
}

const isAtOuterWall = ({ x, z }: FloorPoint, half: number) =>
  Math.max(Math.abs(x), Math.abs(z)) >= half - TOUCH;

/** True if a solid wall runs through a point or ends there. */
function runsThrough(wall: DenWall, { x, z }: FloorPoint): boolean {
  const { ends, length } = planWall(wall);
  const [one, other] = ends;
  const [off, along] = isUpright(wall) ? [x - one.x, z - other.z] : [z - one.z, x - one.x];
  return wall.door !== true && Math.abs(off) <= JOINT && along >= -JOINT && along <= length + JOINT;
}

/** The end of a solid wall: at an outer wall, joined to another wall, or free in the room. */
type WallEnd = 'outer' | 'joined' | 'free';

export const getWallEnds = (walls: readonly DenWall[], index: number, half: number): readonly WallEnd[] => {
  const wall = walls[index];
  return (wall ? planWall(wall).ends : []).map(end => {
    if (isAtOuterWall(end, half)) return 'outer';
    return walls.some((other, at) => at !== index && runsThrough(other, end)) ? 'joined' : 'free';
  });
};

/**
 * Returns the side to which a sliding door opens: along a solid wall that continues its line, or
 * else away from an outer wall.
 */
export function getSlideSide(walls: readonly DenWall[], index: number, half: number): -1 | 1 {
  const door = walls[index];
  if (!door) return -1;
  const [left, right] = planWall(door).ends;
  const continuesAt = (end: FloorPoint) =>
    walls.some(
      wall =>
        wall.door !== true &&
        isUpright(wall) === isUpright(door) &&
        planWall(wall).ends.some(({ x, z }) => Math.hypot(x - end.x, z - end.z) <= TOUCH),
    );
  if (continuesAt(left)) return -1;
  return continuesAt(right) || isAtOuterWall(left, half) ? 1 : -1;
}
