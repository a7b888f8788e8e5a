import { flattenPieces, type Piece, type Pieces } from '../shapes/pieces.ts';
import type { Row } from '../shapes/solids.ts';

const { max } = Math;

/** Position of each bone in metres: y up, feet at 0, facing +z, the character's own left at +x. */
export type Joints = Record<string, Row>;

/** A person or pet in its rest pose. */
export type Character = {
  readonly name: string;
  readonly joints: Joints;
  readonly pieces: readonly Piece[];
};
export const character = (name: string, joints: Joints, ...pieces: readonly Pieces[]): Character => ({
  name,
  joints,
  pieces: flattenPieces(pieces),
});

export function scaleToHeight(height: number, { name, joints, pieces }: Character): Character {
  const top = (piece: Piece) => {
    piece.geometry.computeBoundingBox();
    return piece.geometry.boundingBox?.max.y ?? 0;
  };
  const k = height / max(...pieces.map(top));
  for (const { geometry } of pieces) geometry.scale(k, k, k);
  return {
    name,
    joints: Object.fromEntries(Object.entries(joints).map(([bone, at]) => [bone, at.map(v => v * k)])),
    pieces,
  };
}

const SIDES = [
  ['left', 1],
  ['right', -1],
] as const;
/** Calls `make` for each side, with the prefix of its bones and the sign of its x coordinates. */
export const eachSide = <T>(make: (name: 'left' | 'right', side: 1 | -1) => T): T[] =>
  SIDES.map(([name, side]) => make(name, side));

export const getJoint = (joints: Joints, bone: string): [number, number, number] => {
  const at = joints[bone];
  if (!at) throw new Error(`No joint is called ${bone}.`);
  return [at[0] ?? 0, at[1] ?? 0, at[2] ?? 0];
};
