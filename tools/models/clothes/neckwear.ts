import { blade } from '../shapes/blade.ts';
import { clay } from '../shapes/clay.ts';
import { onBothSides, type Paint, type Piece } from '../shapes/pieces.ts';
import { melt, type Row, rope, type Solid } from '../shapes/solids.ts';

type Wrap = {
  readonly nape?: Row;
  readonly chin?: Row;
};
/** What lies round the neck: through the points of one side from front to back, those of the other, and closed under the chin. */
export function wrap(side: readonly Row[], { nape, chin }: Wrap): Solid {
  const other = side.map(([x = 0, ...more]) => [-x, ...more]).reverse();
  const round = [...side, ...(nape ? [nape] : []), ...other];
  return rope(chin ? [...round, chin, ...side.slice(0, 1)] : round);
}

/** A scarf with one end hanging down. */
export const scarf = (color: Paint, round: Solid, end: readonly Row[], cell: number): Piece =>
  clay(color, melt(0.02, round, rope(end)), cell);

/** Both halves of a bow tie, through the points of the left one. */
export const bowTie = (color: Paint, points: readonly Row[], width: number): Piece[] =>
  onBothSides(points, half => blade(color, half, width, { thick: 0.4 }));

/** Two rounded leaves of cloth that lie on the shoulders. */
export const leafCollar = (color: Paint, points: readonly Row[], width: number): Piece[] =>
  onBothSides(points, half => blade(color, half, width, { face: [0, 0.5, 1], thick: 0.2 }));
