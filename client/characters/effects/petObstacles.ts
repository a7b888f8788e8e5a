import type { Vector3, Vector3Like } from 'three';

type Box = {
  readonly min: Vector3Like;
  readonly max: Vector3Like;
};

/** Pets step over anything lower, such as rugs. */
const LOW = 0.15;
const DISTANCE = 0.3;

let obstacles: readonly Box[] = [];

/** Sets what all pets on this page walk around, in world coordinates. Replaces earlier obstacles. */
export function setPetObstacles(boxes: readonly Box[]): void {
  obstacles = [...boxes];
}

/** Moves a point out of every obstacle, to the nearest edge. */
export function moveOutOfObstacles(point: Vector3): void {
  for (const { min, max } of obstacles) {
    if (max.y < LOW || point.y > max.y) continue;
    const west = point.x - (min.x - DISTANCE);
    const east = max.x + DISTANCE - point.x;
    const north = point.z - (min.z - DISTANCE);
    const south = max.z + DISTANCE - point.z;
    const least = Math.min(west, east, north, south);
    if (least <= 0) continue;
    if (least === west) point.x -= west;
    else if (least === east) point.x += east;
    else if (least === north) point.z -= north;
    else point.z += south;
  }
}
