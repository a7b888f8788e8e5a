import { type Box3, MathUtils, Vector3 } from 'three';
import { shareInSight } from '../movement/wallBetween.ts';
import type { RoomPlan } from '../surroundings/roomPlan.ts';
import { distanceToEnd, type View } from './views.ts';

const OFF_THE_WALL = 0.18;
const NEAREST = 0.2;
/** How quickly the camera goes back to its distance when a wall is out of its way. */
const RETURNING = 6;

/** Keeps a camera in its room: at once when a wall comes between it and its target, and gently back to its distance. */
export function createCameraCollision({ position, target }: View, room: Pick<RoomPlan, 'barriers'>) {
  /** Walls bring the camera nearer to its target than it would be: so far, in place of so far. */
  let isPulledIn = false;
  let pulledTo = 0;
  let wanted = 0;
  const offset = new Vector3();
  return {
    get isPulledIn() {
      return isPulledIn;
    },
    /** The camera goes elsewhere. */
    drop(): void {
      isPulledIn = false;
    },
    /** Gives the camera its distance back, in the direction in which the user may have turned it meanwhile. */
    undo(): void {
      if (!isPulledIn) return;
      offset.subVectors(position, target).setLength(wanted);
      position.copy(target).add(offset);
    },
    /** `walls` are those around the room; null outdoors. */
    update(walls: Box3 | null, step: number): void {
      const was = isPulledIn ? pulledTo : Infinity;
      isPulledIn = false;
      if (!walls) return;
      offset.subVectors(position, target);
      wanted = offset.length();
      const share = shareInSight(room.barriers, target, position);
      const end = distanceToEnd(walls, target, offset.normalize());
      const reach = (share < 1 ? Math.min(end, share * wanted) : end) - OFF_THE_WALL;
      pulledTo = Math.min(
        Math.max(NEAREST, reach),
        was < wanted ? MathUtils.damp(was, wanted, RETURNING, step) : wanted,
      );
      if (pulledTo > wanted - 0.01) return;
      isPulledIn = true;
      position.copy(target).addScaledVector(offset, pulledTo);
    },
  };
}
