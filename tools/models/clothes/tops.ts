import { clay } from '../shapes/clay.ts';
import { cord } from '../shapes/cord.ts';
import { overlay } from '../shapes/cut.ts';
import { egg } from '../shapes/eggs.ts';
import { barrel, reach } from '../shapes/lathe.ts';
import { both, type Paint, type Piece } from '../shapes/pieces.ts';
import { blend, type Row, rope, type Solid, slab, solid, twin } from '../shapes/solids.ts';

const { abs, max } = Math;

/** Adds a soft, turned-in hem below the rings of a top. Rings are listed from the bottom up. */
export function addHem(rings: readonly Row[]): readonly Row[] {
  const [y = 0, w = 0, d = w, z = 0] = rings[0] ?? [];
  return [
    [y + 0.025, 0.001, 0.001, z],
    [y + 0.025, w - 0.03, d - 0.03, z],
    [y + 0.002, w - 0.012, d - 0.012, z],
    ...rings,
  ];
}
/** Makes rings narrower, for what is worn underneath. A negative `by` makes them wider. */
export const shrinkRings = (rings: readonly Row[], by: number): readonly Row[] =>
  rings.map(([y = 0, w = 0, d = w, ...center]) => [y, max(w - by, 0.001), max(d - by, 0.001), ...center]);

type Opening = {
  readonly from: number;
  readonly to: number;
  readonly wide: number;
  readonly neck?: number;
  readonly edge?: number;
};
/** Creates the front of an open jacket: a panel of the clothes underneath, wider at the neck, between two rolled edges. */
export function jacketFront(inner: Paint, edge: Paint, rings: readonly Row[], opening: Opening): Piece[] {
  const { from, to, wide, neck = wide * 1.6, edge: r = 0.009 } = opening;
  const widthAt = (y: number) => wide + (neck - wide) * max(0, (y - from) / (to - from) - 0.55) ** 1.3 * 2.8;
  // Leaves out the underside of the hem. There, the panel would hang down in front of someone who is sitting.
  const panel = solid([-neck * 1.2, from, 0.01, neck * 1.2, to, 9], (x, y, z) =>
    max(abs(x) - widthAt(y), from - y, -z),
  );
  const heights = [0, 0.2, 0.4, 0.55, 0.7, 0.85, 1].map(t => from + (to - from) * t);
  return [
    overlay(inner, barrel(rings), panel, 0.003, 0.014),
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

/**
 * A button at [x, y] of a top, from its radius and thickness. `out` is the distance from the rings to
 * the cloth under the button.
 */
export const button = (
  color: Paint,
  rings: readonly Row[],
  [x = 0, y = 0]: Row,
  [r = 0, thick = r]: Row,
  out = 0,
): Piece => egg(color, [x, y, reach(rings, x, y) + out], [r, r, thick]);

/** The front pocket of a hoodie, wider at the bottom. Its upper and lower parts are [y, width, height]. */
export const hoodiePocket = (soft: number, ...parts: readonly Row[]): Solid =>
  blend(soft, ...parts.map(([y = 0, w = 0, h = 0]) => slab(0, y, 0.2, w, h, 0.2, 0.03)));
