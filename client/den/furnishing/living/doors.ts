import type { Group } from 'three';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import type { InteriorDoor } from '../shell/door.ts';
import type { WallPlan } from '../shell/wallPlan.ts';

const SWING_SECONDS = 0.37;

/** Returns the direction in which a door swings away from the person opening it. */
function swingAway({ x, z, turn }: WallPlan, from: FloorPoint): -1 | 1 {
  const side = (from.x - x) * Math.sin(turn) + (from.z - z) * Math.cos(turn);
  return side > 0 ? -1 : 1;
}

const eased = (open: number) => open * open * (3 - 2 * open);

type Options = {
  readonly doors: readonly InteriorDoor[];
  readonly colliders: Group;
  /** With reduced motion, doors switch between open and closed without moving. */
  readonly isStill: boolean;
};

/** Opens and closes the doors of a den. All doors start closed. */
export function createDoorMotion({ doors, colliders, isStill }: Options) {
  const states = doors.map(door => ({ door, open: 0, target: 0, direction: 1 as -1 | 1 }));
  for (const { blocker } of doors) if (blocker) colliders.add(blocker);

  return {
    /** Returns true if a doorway became free or blocked. People can walk through as soon as the door starts to open. */
    set(closed: ReadonlySet<number>, animate: boolean, from: FloorPoint | null): boolean {
      let isChanged = false;
      for (const state of states) {
        const { door, target } = state;
        state.target = closed.has(door.index) ? 0 : 1;
        if (from && state.target > target) state.direction = swingAway(door.plan, from);
        if (!animate || isStill) {
          state.open = state.target;
          door.pose(state.open, state.direction);
        }
        if (!door.blocker || (door.blocker.parent === colliders) === (state.target === 0)) continue;
        if (state.target === 0) colliders.add(door.blocker);
        else colliders.remove(door.blocker);
        isChanged = true;
      }
      return isChanged;
    },
    update(step: number): void {
      for (const state of states) {
        const { door, open, target } = state;
        if (open === target) continue;
        const way = step / SWING_SECONDS;
        state.open = target > open ? Math.min(target, open + way) : Math.max(target, open - way);
        door.pose(eased(state.open), state.direction);
      }
    },
  };
}
