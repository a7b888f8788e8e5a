import type { DenItem, DenItemType, DenLayout, DenTvPlacement } from '#contract/places/denLayout.ts';
import { type FloorPoint, roundTo } from '../../rooms/floor.ts';
import { DEN_CATALOG } from '../furniture/catalog.ts';
import { localDateText } from '../furniture/figTree.ts';
import { denHalfSize, itemBound } from '../room/size.ts';
import { againstOuterWall, facingIn, wallAlongLimit } from './outerWalls.ts';
import { quarterTurns, turnedFootprint } from './quarterTurns.ts';
import { onFace, WALL_FACE_OFFSET, type WallFace, wallFaces } from './wallFaces.ts';

type Room = Pick<DenLayout, 'size' | 'walls'>;
/** A piece that was dropped at this point. `rot` is its rotation before that. */
type Drop = FloorPoint & { readonly type: DenItemType; readonly rot: number };

const clamp = (value: number, lowest: number, highest: number) => Math.min(highest, Math.max(lowest, value));

const onGrid = (value: number) => Math.round(value * 2) / 2 + 0;

/** Rounds a coordinate to the half-metre grid, and clamps it to the range from −`bound` to `bound`. */
export const snapCoordinate = (value: number, bound: number): number => clamp(onGrid(value), -bound, bound);

/**
 * True if a point is behind a wall, as seen from this side. Points up to 5 cm past the wall's centre
 * line still count as in front.
 */
const isBehind = (face: WallFace, across: number) => (across - face.plane) * face.sign < -0.05;

/** Moves a free-standing piece against a wall if it almost touches it. */
function leanOnWall(item: DenItem, drop: Drop, room: Room): DenItem {
  const [width, depth] = turnedFootprint(DEN_CATALOG[item.type], item.rot);
  let nearest = { gap: 0.35, target: 0, horizontal: false };
  for (const face of wallFaces(room.walls)) {
    const { along, across } = onFace(face, drop);
    const [extentAlong, extentAcross] = face.horizontal ? [width / 2, depth / 2] : [depth / 2, width / 2];
    if (along < face.min - extentAlong || along > face.max + extentAlong || isBehind(face, across)) continue;
    const target = face.plane + face.sign * (WALL_FACE_OFFSET + extentAcross);
    const gap = Math.abs(across - target);
    if (gap < nearest.gap) nearest = { gap, target, horizontal: face.horizontal };
  }
  if (nearest.gap === 0.35) return item;
  const bound = itemBound(item.type, denHalfSize(room));
  const across = clamp(roundTo(nearest.target, 3), -bound, bound);
  return nearest.horizontal ? { ...item, z: across } : { ...item, x: across };
}

/** Returns where a wall piece hangs on the nearest interior wall, or null if an outer wall is nearer. */
function onInteriorWall({ type, x, z }: Drop, room: Room): DenItem | null {
  const { w, d } = DEN_CATALOG[type];
  let distance = denHalfSize(room) - Math.max(Math.abs(x), Math.abs(z));
  let place: DenItem | null = null;
  for (const face of wallFaces(room.walls)) {
    const [first, last] = [face.min + w / 2 + 0.1, face.max - w / 2 - 0.1];
    const { along, across } = onFace(face, { x, z });
    if (first > last || along < face.min - 0.3 || along > face.max + 0.3 || isBehind(face, across)) continue;
    if (Math.abs(across - face.plane) >= distance) continue;
    distance = Math.abs(across - face.plane);
    const placed = {
      along: roundTo(clamp(onGrid(along), first, last), 3),
      across: roundTo(face.plane + face.sign * (WALL_FACE_OFFSET + d / 2), 3),
    };
    place = face.horizontal
      ? { type, x: placed.along, z: placed.across, rot: face.faceRot }
      : { type, x: placed.across, z: placed.along, rot: face.faceRot };
  }
  return place;
}

function onOuterWall(type: DenItemType | 'tv', { x, z }: FloorPoint, half: number): DenTvPlacement {
  const limit = wallAlongLimit(type, half);
  const place = { x: snapCoordinate(x, limit), z: snapCoordinate(z, limit), rot: facingIn(x, z) };
  return againstOuterWall(type, place, half);
}

/** Returns where a piece ends up when its owner drops it: on the grid, against a wall, or hanging on one. */
export function placeDenItem(room: Room, drop: Drop): DenItem {
  const { type, x, z, rot } = drop;
  const half = denHalfSize(room);
  if (DEN_CATALOG[type].wall)
    return onInteriorWall(drop, room) ?? { type, ...onOuterWall(type, { x, z }, half) };
  const bound = itemBound(type, half);
  const item: DenItem = {
    type,
    x: snapCoordinate(x, bound),
    z: snapCoordinate(z, bound),
    rot: quarterTurns(rot),
    ...(DEN_CATALOG[type].content === 'planted' && { planted: localDateText() }),
  };
  return leanOnWall(item, drop, room);
}

/** Returns where the TV ends up. It always hangs on an outer wall. */
export const placeDenTv = (room: Room, point: FloorPoint): DenTvPlacement =>
  onOuterWall('tv', point, denHalfSize(room));
