import type { Box3 } from 'three';
import type { DenWall } from '#contract/places/denLayout.ts';
import type { Obstacle } from '../movement/obstacles.ts';
import type { Seating } from './seating.ts';

/** What stands where in the room on screen. It is live: a den changes while people are in it. */
export type RoomPlan = {
  readonly seating: Seating;
  /** What people walk around. */
  readonly obstacles: readonly Obstacle[];
  /** Half a den's width. */
  readonly denHalf: number | undefined;
  /** The walls inside a den, which hide what is behind them. */
  readonly walls: readonly DenWall[] | undefined;
  /** The same walls with the doors that are closed, and no others: the camera cannot go through them. */
  readonly barriers: readonly DenWall[];
  /** A den's furniture, for its pets. */
  readonly furniture: readonly Box3[];
};

/** A room with nothing but its seats. */
export const emptyPlan = (seating: Seating): RoomPlan => ({
  seating,
  obstacles: [],
  denHalf: undefined,
  walls: undefined,
  barriers: [],
  furniture: [],
});
