import type { DenLayout, DenWindow, WallName } from '#contract/places/denLayout.ts';
import { isKeyOf } from '../../keys.ts';
import type { FloorPoint } from '../../rooms/floor.ts';
import { isAbsentOr, isRecord } from '../values.ts';
import { isOnGrid } from './walls.ts';

/** The outer walls, named after the compass points of the floor plan. */
export const WALL_NAMES: Readonly<Record<WallName, string>> = {
  S: 'South',
  N: 'North',
  E: 'East',
  W: 'West',
};

export const WINDOW_WIDTHS = [1.2, 2.2, 3.2] as const;
/** Minimum distance between a window and the corner. */
export const WINDOW_MARGIN = 0.5;
const WINDOW_GAP = 1.2;
export const MAX_WINDOWS = 12;

const DEFAULT_WINDOWS: readonly DenWindow[] = [
  { x: -3, w: 2.2 },
  { x: 3, w: 2.2 },
];

export type WindowInWall = { readonly x: number; readonly w: number; readonly wall: WallName };

/** Sorts windows by wall, and then by their position along the wall. */
export const sortWindows = (windows: readonly DenWindow[]): readonly WindowInWall[] =>
  windows
    .map(({ x, w, wall }) => ({ x, w, wall: wall ?? 'S' }))
    .sort((one, other) => (one.wall === other.wall ? one.x - other.x : one.wall < other.wall ? -1 : 1));

export const denWindows = (den: Pick<DenLayout, 'windows'>): readonly WindowInWall[] =>
  sortWindows(den.windows ?? DEFAULT_WINDOWS);

/** Returns the point on the floor plan that is `along` an outer wall and `depth` away from the middle of the room. */
export function wallToPlan(wall: WallName, along: number, depth: number): FloorPoint {
  switch (wall) {
    case 'S':
      return { x: along, z: depth };
    case 'N':
      return { x: -along, z: -depth };
    case 'E':
      return { x: depth, z: -along };
    case 'W':
      return { x: -depth, z: along };
  }
}

const isWindow = (value: unknown): value is DenWindow =>
  isRecord(value) &&
  WINDOW_WIDTHS.some(width => width === value.w) &&
  typeof value.x === 'number' &&
  isOnGrid(value.x) &&
  isAbsentOr(wall => isKeyOf(WALL_NAMES, wall), value.wall);

export function windowsInvalid(windows: unknown, half: number): boolean {
  if (!Array.isArray(windows) || windows.length > MAX_WINDOWS || !windows.every(isWindow)) return true;
  const sorted = sortWindows(windows);
  return sorted.some(({ x, w, wall }, index) => {
    if (Math.abs(x) + w / 2 > half - WINDOW_MARGIN + 1e-6) return true;
    const before = sorted[index - 1];
    return before?.wall === wall && x - w / 2 - (before.x + before.w / 2) < WINDOW_GAP - 1e-6;
  });
}
