import { Euler, Quaternion, Vector3 } from 'three';
import { mirrorList, type Piece, type Triple } from '#scene/pieces.ts';

/**
 * The shapes that accessories are built from. +y is up, +z the front. The unit depends on the item: for hats, it
 * is the radius of the head.
 */

export type ShapeName = 'sphere' | 'bead' | 'hemi' | 'cone' | 'cyl' | 'torus' | 'ring' | 'box' | 'arc';

/** `main` is the colour that the user chose. */
type Paint = 'main' | keyof typeof ACCESSORY_PAINTS;

export const ACCESSORY_PAINTS = {
  white: '#fbf7f2',
  dark: '#2d2a33',
  gold: '#f2c14e',
  pink: '#ff9fbf',
  leaf: '#6fbf6a',
  skin: '#f4c7a8',
} as const;

export type AccessoryPieces = readonly Piece<ShapeName, Paint>[];

/** Repeats pieces on the left (-1) and on the right (1). */
export const mirror: (pieces: (side: -1 | 1) => AccessoryPieces) => AccessoryPieces = mirrorList;

export const repeat = <Result>(count: number, make: (index: number) => Result): readonly Result[] =>
  Array.from({ length: count }, (_, index) => make(index));

export type PiecePosition = {
  readonly at: Triple;
  readonly turn: Triple;
};

/** Moves pieces to their position. They are modelled upright, around their own centre. */
export function positionPieces({ at, turn }: PiecePosition, pieces: AccessoryPieces): AccessoryPieces {
  const rotation = new Quaternion().setFromEuler(new Euler(...turn));
  return pieces.map(([shape, paint, place, size = [1, 1, 1], own = [0, 0, 0]]) => {
    const { x, y, z } = new Vector3(...place).applyQuaternion(rotation).add(new Vector3(...at));
    const whole = new Euler().setFromQuaternion(
      new Quaternion().setFromEuler(new Euler(...own)).premultiply(rotation),
    );
    return [shape, paint, [x, y, z], size, [whole.x, whole.y, whole.z]];
  });
}
