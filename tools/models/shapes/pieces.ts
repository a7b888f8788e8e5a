import { BufferGeometry, Float32BufferAttribute } from 'three';
import type { Row } from './solids.ts';

/** A material of a character. The client finds it by its name. */
export type Paint = {
  readonly name: string;
  readonly color: string;
  readonly roughness: number;
  readonly opacity?: number;
  readonly glows?: boolean;
  /**
   * Brightness from 0 to 1. Darkens soles and cuffs without a second material, so that they follow the
   * colour that the wearer chooses.
   */
  readonly shade?: number;
};
export const paint = (name: string, color: string, more: Partial<Paint> = {}): Paint => ({
  name,
  color,
  roughness: 0.8,
  ...more,
});

/** A mesh of one colour that moves with a bone, or with a chain of bones joined by "+". */
export type Piece = {
  readonly paint: Paint;
  readonly geometry: BufferGeometry;
  bone: string;
  /** Distance to the surface that the piece covers. */
  readonly lift?: number;
};
export type Pieces = Piece | readonly Pieces[];

export const flattenPieces = (pieces: Pieces): Piece[] =>
  'geometry' in pieces ? [pieces] : pieces.flatMap(flattenPieces);

export const attachTo = (bone: string, ...pieces: readonly Pieces[]): Piece[] =>
  flattenPieces(pieces).map(piece => Object.assign(piece, { bone }));

/** Calls `make` for the left side of the body (1) and for the right side (-1). */
export const both = <T>(make: (side: 1 | -1) => T): [T, T] => [make(1), make(-1)];
/** Calls `make` with the points of the left side, then with their mirror image. */
export const onBothSides = <T>(points: readonly Row[], make: (points: readonly Row[]) => T): [T, T] =>
  both(side => make(points.map(([x = 0, ...more]) => [side * x, ...more])));
/** Calls `make` with five angles around a circle, for the petals of flowers and the points of stars. */
export const fiveAround = <T>(make: (angle: number) => T): T[] => [0, 1, 2, 3, 4].map(i => make(i * 1.2566));

export function piece(color: Paint, position: number[], normal: number[] | null, index: number[]): Piece {
  const geometry = new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(position, 3))
    .setIndex(index);
  if (normal) geometry.setAttribute('normal', new Float32BufferAttribute(normal, 3));
  else geometry.computeVertexNormals();
  return { paint: color, geometry, bone: '' };
}

/** Adds the triangles between a ring of vertices and the ring before it. */
export function addStrip(index: number[], ring: number, sides: number) {
  for (let s = 0; s < sides; s++) {
    const a = (ring - 1) * sides + s;
    const b = (ring - 1) * sides + ((s + 1) % sides);
    index.push(a, b, a + sides, b, b + sides, a + sides);
  }
}
