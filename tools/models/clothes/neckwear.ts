import { blade } from '../shapes/blade.ts';
import { clay } from '../shapes/clay.ts';
import { onBothSides, type Paint, type Piece } from '../shapes/pieces.ts';
import { blend, type Row, rope, type Solid } from '../shapes/solids.ts';

type Wrap = {
  readonly nape?: Row;
  readonly chin?: Row;
};
/**
 * Something worn around the neck, as a rope. `side` runs from front to back and is mirrored for the other side. With
 * `chin`, the rope closes under the chin.
 */
export function wrap(side: readonly Row[], { nape, chin }: Wrap): Solid {
  const other = side.map(([x = 0, ...more]) => [-x, ...more]).reverse();
  const round = [...side, ...(nape ? [nape] : []), ...other];
  return rope(chin ? [...round, chin, ...side.slice(0, 1)] : round);
}

/** A scarf. `end` is the path of its loose end. */
export const scarf = (color: Paint, round: Solid, end: readonly Row[], cell: number): Piece =>
  clay(color, blend(0.02, round, rope(end)), cell);

/** Creates both halves of a bow tie, from the points of the left half. */
export const bowTie = (color: Paint, points: readonly Row[], width: number): Piece[] =>
  onBothSides(points, half => blade(color, half, width, { thick: 0.4 }));

/** Creates two rounded leaves of cloth that lie on the shoulders, from the points of the left one. */
export const leafCollar = (color: Paint, points: readonly Row[], width: number): Piece[] =>
  onBothSides(points, half => blade(color, half, width, { face: [0, 0.5, 1], thick: 0.2 }));
