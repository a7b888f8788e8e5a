import type { DenItem, DenLayout, DenWall, QuarterTurns } from '#contract/places/denLayout.ts';
import { DEN_CATALOG } from '../furniture/catalog.ts';
import { isKnownItem } from '../furniture/itemFields.ts';

type Walls = DenLayout['walls'];

/** One side of a solid interior wall. */
export type WallFace = {
  /** Index of the wall in the den's list of walls. */
  readonly wall: number;
  /** Rotation of a piece that hangs here and faces the room. */
  readonly faceRot: QuarterTurns;
  /** True if the wall runs along x. */
  readonly horizontal: boolean;
  /** The coordinate that is the same along the whole wall: z for a horizontal wall, otherwise x. */
  readonly plane: number;
  /** 1 if this side faces towards larger values of that coordinate, otherwise -1. */
  readonly sign: -1 | 1;
  /** The ends of the wall along its length. */
  readonly min: number;
  readonly max: number;
};

/** Distance from the centre line of a wall to its face. */
export const WALL_FACE_OFFSET = 0.09;

function getFaces(wall: DenWall, index: number): readonly WallFace[] {
  const horizontal = wall.z1 === wall.z2;
  const ends = horizontal ? [wall.x1, wall.x2] : [wall.z1, wall.z2];
  const face = {
    wall: index,
    horizontal,
    plane: horizontal ? wall.z1 : wall.x1,
    min: Math.min(...ends),
    max: Math.max(...ends),
  };
  return [
    { ...face, faceRot: horizontal ? 2 : 3, sign: -1 },
    { ...face, faceRot: horizontal ? 0 : 1, sign: 1 },
  ];
}

/** Returns the sides of all interior walls where things can hang or lean. Doorways have none. */
export const wallFaces = (walls: Walls): readonly WallFace[] =>
  (walls ?? []).flatMap((wall, index) => (wall.door === true ? [] : getFaces(wall, index)));

export const onFace = (face: WallFace, { x, z }: { readonly x: number; readonly z: number }) =>
  face.horizontal ? { along: x, across: z } : { along: z, across: x };

/** Returns the index of the interior wall that a piece hangs on, or −1 if it doesn't hang on one. */
export function mountedWallIndex(item: DenItem, walls: Walls): number {
  if (!isKnownItem(item) || !DEN_CATALOG[item.type].wall) return -1;
  const { d } = DEN_CATALOG[item.type];
  const mounted = wallFaces(walls).find(face => {
    const { along, across } = onFace(face, item);
    return (
      face.faceRot === item.rot &&
      Math.abs(across - (face.plane + face.sign * (WALL_FACE_OFFSET + d / 2))) <= 0.02 &&
      along >= face.min - 0.01 &&
      along <= face.max + 0.01
    );
  });
  return mounted?.wall ?? -1;
}
