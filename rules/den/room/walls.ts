import type { DenLayout, DenWall, DoorStyle } from '#contract/places/denLayout.ts';
import { isKeyOf } from '../../keys.ts';
import { isAbsentOr, isFlag, isRecord, isSixDigitColor, isWithin } from '../values.ts';

/** Maximum number of interior walls and doorways. */
export const MAX_WALLS = 80;
export const minWallLength = 0.5;
export const maxDoorLength = 2.5;

export const DOOR_STYLES: Readonly<Record<DoorStyle, string>> = {
  open: 'Open doorway',
  wood: 'Wooden door',
  glass: 'Glass door',
  double: 'Double doors',
  sliding: 'Sliding door',
  curtain: 'Curtain',
};

export const DOOR_COLORS: Readonly<Record<Exclude<DoorStyle, 'open'>, string>> = {
  wood: '#8a5f3c',
  double: '#8a5f3c',
  sliding: '#8a5f3c',
  glass: '#252a31',
  curtain: '#efe1c6',
};

export const wallLength = ({ x1, z1, x2, z2 }: DenWall): number => Math.abs(x2 - x1) + Math.abs(z2 - z1);

/** True for a doorway with a door or a curtain, which opens and closes. */
export const isStyledDoor = (wall: DenWall): boolean =>
  wall.door === true && (wall.style ?? 'open') !== 'open';

/**
 * Returns the indexes of a den's doors in its list of walls. This is also the set of closed doors at the start, because
 * all doors start out closed.
 */
export const styledDoorWalls = (den: Pick<DenLayout, 'walls'>): ReadonlySet<number> =>
  new Set((den.walls ?? []).flatMap((wall, index) => (isStyledDoor(wall) ? [index] : [])));

/** True if a number is on the half-metre grid. Allows for rounding errors. */
export const isOnGrid = (value: number): boolean => Math.abs(value * 2 - Math.round(value * 2)) <= 1e-6;

export function wallInvalid(wall: unknown, half: number): boolean {
  if (!isRecord(wall)) return true;
  const isEnd = (value: unknown): value is number =>
    isWithin(value, -half - 1e-6, half + 1e-6) && isOnGrid(value);
  const { x1, z1, x2, z2, door, style, color, doorColor } = wall;
  if (!isEnd(x1) || !isEnd(z1) || !isEnd(x2) || !isEnd(z2)) return true;
  if ((x1 === x2) === (z1 === z2)) return true;
  const isDoorway = door === true;
  const length = wallLength({ x1, z1, x2, z2 });
  if (!isWithin(length, minWallLength, isDoorway ? maxDoorLength : 2 * half)) return true;
  const hasDoor = isDoorway && isKeyOf(DOOR_COLORS, style);
  return !(
    isAbsentOr(isFlag, door) &&
    isAbsentOr(isSixDigitColor, color) &&
    isAbsentOr(value => isDoorway && isKeyOf(DOOR_STYLES, value), style) &&
    isAbsentOr(value => hasDoor && isSixDigitColor(value), doorColor)
  );
}
