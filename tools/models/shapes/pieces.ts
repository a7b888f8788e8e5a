import { BufferGeometry, Float32BufferAttribute } from 'three';
import type { Row } from './solids.ts';

/** A colour of a figure, under the name that the client finds it by. */
export type Paint = {
  readonly name: string;
  readonly color: string;
  readonly roughness: number;
  readonly opacity?: number;
  readonly glows?: boolean;
  /** Darkens a piece without another material: soles and cuffs of clothes whose colour the wearer chooses. */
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
  /** How far it lies above what it covers. */
  readonly lift?: number;
};
export type Pieces = Piece | readonly Pieces[];

export const all = (pieces: Pieces): Piece[] => ('geometry' in pieces ? [pieces] : pieces.flatMap(all));

/** Says which bone moves the pieces. */
export const tag = (bone: string, ...pieces: readonly Pieces[]): Piece[] =>
  all(pieces).map(piece => Object.assign(piece, { bone }));

/** One for the left side of the body (1) and one for the right (-1). */
export const both = <T>(make: (side: 1 | -1) => T): [T, T] => [make(1), make(-1)];
/** The same from the points of the left one: their first number changes its sign on the right. */
export const onBothSides = <T>(points: readonly Row[], make: (points: readonly Row[]) => T): [T, T] =>
  both(side => make(points.map(([x = 0, ...more]) => [side * x, ...more])));
/** Petals of a flower and points of a star, by the angle of each. */
export const fiveAround = <T>(make: (angle: number) => T): T[] => [0, 1, 2, 3, 4].map(i => make(i * 1.2566));

export function piece(color: Paint, position: number[], normal: number[] | null, index: number[]): Piece {
  const geometry = new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(position, 3))
    .setIndex(index);
  if (normal) geometry.setAttribute('normal', new Float32BufferAttribute(normal, 3));
  else geometry.computeVertexNormals();
  return { paint: color, geometry, bone: '' };
}

/** Rings of corners, one after the other, as a closed strip. */
export function weave(index: number[], ring: number, sides: number) {
  for (let s = 0; s < sides; s++) {
    const a = (ring - 1) * sides + s;
    const b = (ring - 1) * sides + ((s + 1) % sides);
    index.push(a, b, a + sides, b, b + sides, a + sides);
  }
}
