import type { Box3 } from 'three';
import type { DenWall } from '#contract/places/denLayout.ts';
import type { Obstacle } from '../movement/obstacles.ts';
import type { Seating } from './seating.ts';

/** The layout of the room on screen. It changes while people are in the room, for example when a den is edited. */
export type RoomPlan = {
  readonly seating: Seating;
  /** The outlines of everything that people can't walk through. */
  readonly obstacles: readonly Obstacle[];
  /** Half the width of a den, in metres. */
  readonly denHalf: number | undefined;
  /** The walls inside a den, which hide what is behind them. */
  readonly walls: readonly DenWall[] | undefined;
  /** Walls that the camera can't pass: the walls inside a den, including closed doors but not open ones. */
  readonly barriers: readonly DenWall[];
  /** The furniture of a den, for finding places where pets can rest. */
  readonly furniture: readonly Box3[];
};

/** Creates the plan of a room that contains only its seats. */
export const createEmptyPlan = (seating: Seating): RoomPlan => ({
  seating,
  obstacles: [],
  denHalf: undefined,
  walls: undefined,
  barriers: [],
  furniture: [],
});
