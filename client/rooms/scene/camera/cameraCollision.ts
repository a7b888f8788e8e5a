import { type Box3, MathUtils, Vector3 } from 'three';
import { getVisibleShare } from '../movement/wallBetween.ts';
import type { RoomPlan } from '../surroundings/roomPlan.ts';
import { distanceToEnd, type View } from './views.ts';

const OFF_THE_WALL = 0.18;
const NEAREST = 0.2;
/** How quickly the camera returns to its distance when a wall no longer blocks the view. */
const RETURNING = 6;

/**
 * Keeps a camera inside its room. When a wall comes between the camera and its target, the camera moves closer immediately.
 * Afterwards, it returns slowly.
 */
export function createCameraCollision({ position, target }: View, room: Pick<RoomPlan, 'barriers'>) {
  /** True while walls keep the camera closer to its target than intended. */
  let isPulledIn = false;
  let currentDistance = 0;
  let intendedDistance = 0;
  const offset = new Vector3();
  return {
    get isPulledIn() {
      return isPulledIn;
    },
    /** Call this when the camera jumps to another view. */
    drop(): void {
      isPulledIn = false;
    },
    /** Restores the camera's intended distance, and keeps the direction to which the user may have turned it. */
    undo(): void {
      if (!isPulledIn) return;
      offset.subVectors(position, target).setLength(intendedDistance);
      position.copy(target).add(offset);
    },
    /** `walls` are the walls around the room; null outdoors. */
    update(walls: Box3 | null, step: number): void {
      const was = isPulledIn ? currentDistance : Infinity;
      isPulledIn = false;
      if (!walls) return;
      offset.subVectors(position, target);
      intendedDistance = offset.length();
      const share = getVisibleShare(room.barriers, target, position);
      const end = distanceToEnd(walls, target, offset.normalize());
      const reach = (share < 1 ? Math.min(end, share * intendedDistance) : end) - OFF_THE_WALL;
      currentDistance = Math.min(
        Math.max(NEAREST, reach),
        was < intendedDistance ? MathUtils.damp(was, intendedDistance, RETURNING, step) : intendedDistance,
      );
      if (currentDistance > intendedDistance - 0.01) return;
      isPulledIn = true;
      position.copy(target).addScaledVector(offset, currentDistance);
    },
  };
}
