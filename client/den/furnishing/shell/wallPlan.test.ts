/*
 * Checks, in a room with a half size of 6, how wall ends are classified and which way sliding
 * doors open.
 */
import { expect, test } from 'vitest';
import type { DenWall } from '#contract/places/denLayout.ts';
import { getSlideSide, getWallEnds } from './wallPlan.ts';

/**
 * Leaves `door` out entirely for solid walls.
 */
const wall = (x1: number, z1: number, x2: number, z2: number, door = false): DenWall => ({
  x1,
  z1,
  x2,
  z2,
  ...(door && { door }),
});

test('detects whether a wall ends at an outer wall, at another wall or free in the room', () => {
  const walls = [wall(0, -6, 0, 2), wall(0, 0, 3, 0), wall(0, 2, 0, 4, true), wall(3, 0, 5, 0)];
  // The wall's southern end only touches a doorway. Its northern end is at the outer wall.
  expect(getWallEnds(walls, 0, 6)).toEqual(['free', 'outer']);
  // One end meets the middle of the first wall, the other the end of the last wall. Both count as
  // joined.
  expect(getWallEnds(walls, 1, 6)).toEqual(['joined', 'joined']);
  expect(getWallEnds(walls, 3, 6)).toEqual(['joined', 'free']);
});

// The door comes first in the list, so its index is 0. For a door along z, -1 means south.
test.each<[string, DenWall, DenWall[], -1 | 1]>([
  ['along the wall on its left', wall(0, 0, 2, 0, true), [wall(-3, 0, 0, 0), wall(2, 0, 4, 0)], -1],
  ['along the wall on its right', wall(0, 0, 2, 0, true), [wall(2, 0, 4, 0)], 1],
  ['away from the outer wall', wall(-6, 0, -4, 0, true), [], 1],
  ['not along a wall that turns away', wall(0, 0, 2, 0, true), [wall(2, 0, 2, 4)], -1],
  ['to the south, along the wall there', wall(0, 0, 0, 2, true), [wall(0, 2, 0, 4)], -1],
])('a sliding door opens %s', (_, door, others, side) => {
  expect(getSlideSide([door, ...others], 0, 6)).toBe(side);
});
