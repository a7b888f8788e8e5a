import type { DenItem, DenLayout, DenWall, QuarterTurns } from '#contract/places/denLayout.ts';
import { DEN_CATALOG } from '../furniture/catalog.ts';
import { isKnownItem } from '../furniture/itemFields.ts';

type Walls = DenLayout['walls'];

/** One side of a solid interior wall. */
export type WallFace = {
  /** The wall's position in the den. */
  readonly wall: number;
  /** How a piece is turned that hangs here and looks into the room. */
  readonly faceRot: QuarterTurns;
  /** The wall runs along x. */
  readonly horizontal: boolean;
  /** The coordinate that the whole wall shares: z of a horizontal one, else x. */
  readonly plane: number;
  /** Towards which end of that coordinate the side looks. */
  readonly sign: -1 | 1;
  /** The wall's ends along its length. */
  readonly min: number;
  readonly max: number;
};

/** From a wall's centre line to its face. */
export const WALL_FACE_OFFSET = 0.09;

function facesOf(wall: DenWall, index: number): readonly WallFace[] {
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

/** Where things can hang or lean inside the room. Doorways have no faces. */
export const wallFaces = (walls: Walls): readonly WallFace[] =>
  (walls ?? []).flatMap((wall, index) => (wall.door === true ? [] : facesOf(wall, index)));

/** The coordinates of a point along a face and across it. */
export const onFace = (face: WallFace, { x, z }: { readonly x: number; readonly z: number }) =>
  face.horizontal ? { along: x, across: z } : { along: z, across: x };

/** The interior wall on which a piece hangs, as its position in the den; −1 for any other piece. */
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
