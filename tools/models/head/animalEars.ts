/*
 * Models two ears as one solid, built from the left ear's tapering rope, then meshes it in the
 * outer paint and reuses it as the surface for the inner paint.
 */
import { clay } from '../shapes/clay.ts';
import { overlay } from '../shapes/cut.ts';
import type { Paint, Piece } from '../shapes/pieces.ts';
import { blend, type Row, rope, squeeze, twin } from '../shapes/solids.ts';

const { sin, cos } = Math;

type EarShape = {
  readonly at: Row;
  readonly long: number;
  readonly wide: number;
  /** How far the ears lean outwards, in radians. */
  readonly lean: number;
};
/** Creates pointed ears. `at` is the position of the left one. */
export function pointed(outer: Paint, inner: Paint, { at, long, wide, lean }: EarShape): Piece[] {
  const [x = 0, y = 0, z = 0] = at;
  // Here t runs along the ear from base (0) to tip (1), while forward and r are multiples of wide;
  // with lean 0 and long 0.2, t = 0.5 lies 0.1 above the base.
  const on = (t: number, forward: number, r: number) => [
    x + sin(lean) * long * t,
    y + cos(lean) * long * t,
    z + forward * wide,
    r * wide,
  ];
  const ear = twin(squeeze(0.5, z, blend(wide * 0.3, rope([on(0, 0, 1), on(0.5, 0, 0.62), on(1, 0, 0.2)]))));
  const inside = twin(rope([on(0.12, 0.5, 0.62), on(0.72, 0.3, 0.12)]));
  return [clay(outer, ear, wide / 7), overlay(inner, ear, inside, wide * 0.07, wide / 7)];
}
