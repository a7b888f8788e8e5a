import { clay } from '../shapes/clay.ts';
import { cord } from '../shapes/cord.ts';
import { coat } from '../shapes/cut.ts';
import { egg } from '../shapes/eggs.ts';
import { barrel, reach } from '../shapes/lathe.ts';
import { both, type Paint, type Piece } from '../shapes/pieces.ts';
import { melt, type Row, rope, type Solid, slab, solid, twin } from '../shapes/solids.ts';

const { abs, max } = Math;

/** Rings of a pullover from its hem up, closed below with a soft turned hem. */
export function hemmed(rings: readonly Row[]): readonly Row[] {
  const [y = 0, w = 0, d = w, z = 0] = rings[0] ?? [];
  return [
    [y + 0.025, 0.001, 0.001, z],
    [y + 0.025, w - 0.03, d - 0.03, z],
    [y + 0.002, w - 0.012, d - 0.012, z],
    ...rings,
  ];
}
/** The same rings a little smaller: what is worn underneath. */
export const under = (rings: readonly Row[], by = 0.016): readonly Row[] =>
  rings.map(([y = 0, w = 0, d = w, ...center]) => [y, max(w - by, 0.001), max(d - by, 0.001), ...center]);

type Opening = {
  readonly from: number;
  readonly to: number;
  readonly wide: number;
  readonly neck?: number;
  readonly edge?: number;
};
/** What an open jacket shows: a panel down the front, wider at the neck, between two rolled edges. */
export function front(inner: Paint, edge: Paint, rings: readonly Row[], opening: Opening): Piece[] {
  const { from, to, wide, neck = wide * 1.6, edge: r = 0.009 } = opening;
  const widthAt = (y: number) => wide + (neck - wide) * max(0, (y - from) / (to - from) - 0.55) ** 1.3 * 2.8;
  // Not under the hem: on the lap of somebody who sits, that would hang down before it.
  const panel = solid([-neck * 1.2, from, 0.01, neck * 1.2, to, 9], (x, y, z) =>
    max(abs(x) - widthAt(y), from - y, -z),
  );
  const heights = [0, 0.2, 0.4, 0.55, 0.7, 0.85, 1].map(t => from + (to - from) * t);
  return [
    coat(inner, barrel(rings), panel, 0.003, 0.014),
    ...both(s =>
      cord(
        edge,
        heights.map(y => [s * widthAt(y), y, reach(rings, widthAt(y), y), r]),
        { sides: 10 },
      ),
    ),
  ];
}

/** A turned-down collar, open at the front. */
export const collar = (color: Paint, y: number, w: number, r = 0.034, drop = 0.1): Piece =>
  clay(
    color,
    twin(
      rope([
        [w * 0.25, y - drop, w + 0.045, r * 0.4],
        [w * 0.75, y - 0.03, w * 0.95, r * 0.95],
        [w * 1.05, y - 0.005, w * 0.25, r],
        [w * 0.85, y, -w * 0.65, r],
        [0, y, -w * 1.02, r],
      ]),
    ),
    r * 0.4,
  );

/** A button at [x, y] of a top, by its radius and thickness; `out` tells how far the cloth under it lies above the rings. */
export const button = (
  color: Paint,
  rings: readonly Row[],
  [x = 0, y = 0]: Row,
  [r = 0, thick = r]: Row,
  out = 0,
): Piece => egg(color, [x, y, reach(rings, x, y) + out], [r, r, thick]);

/** The pocket of a hoodie, wider below: its upper and its lower part by height, width and tallness. */
export const pouch = (soft: number, ...parts: readonly Row[]): Solid =>
  melt(soft, ...parts.map(([y = 0, w = 0, h = 0]) => slab(0, y, 0.2, w, h, 0.2, 0.03)));
