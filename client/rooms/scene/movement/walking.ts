import { clampTo, type FloorBounds, getShortestTurn } from '#rules/rooms/floor.ts';
import { keepOut, type Obstacle } from './obstacles.ts';

const BODY_RADIUS = 0.25;

const DIRECTIONS = {
  left: ['KeyA', 'ArrowLeft'],
  right: ['KeyD', 'ArrowRight'],
  ahead: ['KeyW', 'ArrowUp'],
  back: ['KeyS', 'ArrowDown'],
} as const;
export const MOVEMENT_KEYS: ReadonlySet<string> = new Set(Object.values(DIRECTIONS).flat());

const isHeld = (keys: ReadonlySet<string>, [letter, arrow]: readonly [string, string]): number =>
  keys.has(letter) || keys.has(arrow) ? 1 : 0;

/** Returns the direction of the pressed keys, relative to the camera; null if there is none. */
export function getWalkHeading(keys: ReadonlySet<string>, cameraHeading: number): number | null {
  const aside = isHeld(keys, DIRECTIONS.right) - isHeld(keys, DIRECTIONS.left);
  const ahead = isHeld(keys, DIRECTIONS.ahead) - isHeld(keys, DIRECTIONS.back);
  if (aside === 0 && ahead === 0) return null;
  return getShortestTurn(cameraHeading - Math.atan2(aside, ahead));
}

type Walker = { x: number; z: number; heading: number };
type Floor = { readonly obstacles: readonly Obstacle[]; readonly bounds: FloorBounds };

/**
 * Moves the walker one step along their heading, as far as the obstacles allow. Returns the distance covered, in metres.
 */
export function takeStep(walker: Walker, metres: number, { obstacles, bounds }: Floor): number {
  const { x, z, heading } = walker;
  walker.x += Math.sin(heading) * metres;
  walker.z += Math.cos(heading) * metres;
  keepOut(obstacles, walker, BODY_RADIUS);
  walker.x = clampTo(walker.x, bounds.x);
  walker.z = clampTo(walker.z, bounds.z);
  return Math.hypot(walker.x - x, walker.z - z);
}
