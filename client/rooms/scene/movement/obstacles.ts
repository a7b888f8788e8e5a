import { type Mesh, Vector3 } from 'three';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import type { SeatPoint } from '#rules/rooms/seatLayout.ts';

/** The outline of an obstacle on the floor: a rotated rectangle with rounded corners. */
export type Obstacle = FloorPoint & {
  readonly cos: number;
  readonly sin: number;
  readonly halfWidth: number;
  readonly halfDepth: number;
  readonly radius: number;
};

/**
 * People step over obstacles lower than STEP, and walk under those that start above HEAD. Both are heights
 * above the ground in metres.
 */
const STEP = 0.25;
const HEAD = 1.7;
const SEAT_RADIUS = 0.5;
/**
 * Maximum number of times that a position is corrected. One correction isn't enough in a corner, where two obstacles
 * push in different directions.
 */
const PUSHES = 3;

/** Returns the outline of an upright box on the floor. Null if the box doesn't block anyone. */
export function toObstacle(box: Mesh, ground: (x: number, z: number) => number = () => 0): Obstacle | null {
  box.updateWorldMatrix(true, false);
  box.geometry.computeBoundingBox();
  const { boundingBox } = box.geometry;
  if (!boundingBox) return null;
  const middle = boundingBox.getCenter(new Vector3()).applyMatrix4(box.matrixWorld);
  const size = boundingBox.getSize(new Vector3()).multiply(new Vector3().setFromMatrixScale(box.matrixWorld));
  const isOverhead = middle.y - size.y / 2 >= ground(middle.x, middle.z) + HEAD;
  if (isOverhead || middle.y + size.y / 2 <= STEP) return null;
  const across = new Vector3().setFromMatrixColumn(box.matrixWorld, 0).setY(0).normalize();
  return {
    x: middle.x,
    z: middle.z,
    cos: across.x,
    sin: across.z,
    halfWidth: size.x / 2,
    halfDepth: size.z / 2,
    radius: 0,
  };
}

export const createSeatObstacle = ([x, z]: SeatPoint): Obstacle => ({
  x,
  z,
  cos: 1,
  sin: 0,
  halfWidth: 0,
  halfDepth: 0,
  radius: SEAT_RADIUS,
});

type Mutable = { x: number; z: number };

/** Moves a person out of an obstacle by the shortest way. Returns true if they touched it. */
function pushOut(obstacle: Obstacle, at: Mutable, radius: number): boolean {
  const { cos, sin, halfWidth, halfDepth } = obstacle;
  const dx = at.x - obstacle.x;
  const dz = at.z - obstacle.z;
  const u = dx * cos + dz * sin;
  const v = dz * cos - dx * sin;
  const outU = Math.abs(u) - halfWidth;
  const outV = Math.abs(v) - halfDepth;
  const reach = radius + obstacle.radius;
  if (outU >= reach || outV >= reach) return false;
  let pushU = 0;
  let pushV = 0;
  if (outU > 0 && outV > 0) {
    const distance = Math.hypot(outU, outV);
    if (distance >= reach) return false;
    pushU = (outU / distance) * (reach - distance);
    pushV = (outV / distance) * (reach - distance);
  } else if (outU > outV) pushU = reach - outU;
  else pushV = reach - outV;
  if (u < 0) pushU = -pushU;
  if (v < 0) pushV = -pushV;
  at.x += pushU * cos - pushV * sin;
  at.z += pushU * sin + pushV * cos;
  return true;
}

/** Moves a person out of all obstacles. This makes people slide along walls. */
export function keepOut(obstacles: readonly Obstacle[], at: Mutable, radius: number): void {
  for (let push = 0; push < PUSHES; push += 1) {
    let isClear = true;
    for (const obstacle of obstacles) if (pushOut(obstacle, at, radius)) isClear = false;
    if (isClear) return;
  }
}

/** True if a person at this point would touch an obstacle. */
export const isBlocked = (obstacles: readonly Obstacle[], { x, z }: FloorPoint, radius: number): boolean =>
  obstacles.some(obstacle => pushOut(obstacle, { x, z }, radius));
