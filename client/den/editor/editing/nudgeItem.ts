import type { DenItem, DenLayout } from '#contract/places/denLayout.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import { wallAlongLimit } from '#rules/den/placement/outerWalls.ts';
import { turnedFootprint } from '#rules/den/placement/quarterTurns.ts';
import { mountedWallIndex, wallFaces } from '#rules/den/placement/wallFaces.ts';
import { denHalfSize, innerBound } from '#rules/den/room/size.ts';
import { roundTo } from '#rules/rooms/floor.ts';
import type { EditResult } from './edit.ts';
import { updateItem } from './itemEdits.ts';

type NudgeAxis = 'along' | 'height' | 'x' | 'z';

const STEP = 0.05;

/** Clamps a value and rounds it to a millimetre, so that equal steps up and down end where they started. */
const clamp = (value: number, lowest: number, highest: number) =>
  roundTo(Math.min(highest, Math.max(lowest, value)), 3);

/** Moves a piece along its wall. 1 is to the right of someone who faces the wall, -1 to the left. */
function nudgeAlongWall(den: DenLayout, item: DenItem, direction: 1 | -1): DenItem {
  const limit = wallAlongLimit(item.type, denHalfSize(den));
  const wall = mountedWallIndex(item, den.walls);
  const face = wallFaces(den.walls).find(one => one.wall === wall && one.faceRot === item.rot);
  const margin = DEN_CATALOG[item.type].w / 2 + 0.05;
  const [lowest, highest] = face ? [face.min + margin, face.max - margin] : [-limit, limit];
  const step = (item.rot === 0 || item.rot === 3 ? STEP : -STEP) * direction;
  return item.rot % 2 === 1
    ? { ...item, z: clamp(item.z + step, lowest, highest) }
    : { ...item, x: clamp(item.x + step, lowest, highest) };
}

/** Returns null if the step would move the piece further out of the room. */
function nudgeOnFloor(den: DenLayout, item: DenItem, axis: 'x' | 'z', direction: 1 | -1): DenItem | null {
  const [width, depth] = turnedFootprint(DEN_CATALOG[item.type], item.rot);
  const half = denHalfSize(den);
  const limit = Math.min(innerBound(half), half - 0.15 - (axis === 'x' ? width : depth) / 2);
  const next = item[axis] + STEP * direction;
  if (Math.abs(next) > limit && Math.abs(next) > Math.abs(item[axis])) return null;
  return { ...item, [axis]: clamp(next, -innerBound(half), innerBound(half)) };
}

function getNudgedItem(den: DenLayout, item: DenItem, axis: NudgeAxis, direction: 1 | -1): DenItem | null {
  if (axis === 'along') return nudgeAlongWall(den, item, direction);
  if (axis !== 'height') return nudgeOnFloor(den, item, axis, direction);
  const { heightRange } = DEN_CATALOG[item.type];
  if (!heightRange) return null;
  return { ...item, heightOffset: clamp((item.heightOffset ?? 0) + STEP * direction, ...heightRange) };
}

export type NudgeDirection = 'left' | 'right' | 'up' | 'down';

/** The axis and the sign of each direction, for pieces on a wall and for pieces on the floor. */
const DIRECTIONS: Readonly<
  Record<NudgeDirection, readonly [hung: NudgeAxis, standing: NudgeAxis, hungBy: 1 | -1, by: 1 | -1]>
> = {
  left: ['along', 'x', -1, -1],
  right: ['along', 'x', 1, 1],
  up: ['height', 'z', 1, -1],
  down: ['height', 'z', -1, 1],
};

/**
 * Moves a piece by five centimetres. Directions are as seen by someone who faces the piece's wall or, for pieces on
 * the floor, as on the plan.
 */
export function nudgeTowards(den: DenLayout, index: number, direction: NudgeDirection): EditResult {
  const item = den.items[index];
  if (!item) return null;
  const [hung, standing, hungBy, by] = DIRECTIONS[direction];
  return DEN_CATALOG[item.type].heightRange
    ? nudgeItem(den, index, hung, hungBy)
    : nudgeItem(den, index, standing, by);
}

/** Moves a piece by five centimetres along an axis. */
export function nudgeItem(den: DenLayout, index: number, axis: NudgeAxis, direction: 1 | -1): EditResult {
  const item = den.items[index];
  const moved = item && getNudgedItem(den, item, axis, direction);
  const isAtItsLimit =
    moved?.x === item?.x && moved?.z === item?.z && moved?.heightOffset === item?.heightOffset;
  return moved && !isAtItsLimit ? updateItem(den, index, moved) : null;
}
