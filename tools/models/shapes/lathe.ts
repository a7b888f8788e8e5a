import { cord } from './cord.ts';
import { addStrip, type Paint, type Piece, piece } from './pieces.ts';
import { numberAt, type Row, type Solid, smooth, solid } from './solids.ts';

const { PI, cos, hypot, max, min, sin } = Math;

/** Smooths rings [y, half width, half depth, z, x] into the profile of a round body. */
export const profile = (rings: readonly Row[], steps = 5): number[][] =>
  smooth(
    rings.map(([y = 0, w = 0, d = w, z = 0, x = 0]) => [y, w, d, z, x]),
    steps,
  );

/** Returns the ring of a profile at a height. */
export function ringAt(rows: readonly Row[], y: number): number[] {
  let i = rows.length - 1;
  while (i > 1 && !(numberAt(rows[i - 1] ?? [], 0) <= y)) i--;
  const [a, b] = [rows[i - 1] ?? [], rows[i] ?? []];
  const t = max(0, min(1, (y - numberAt(a, 0)) / (numberAt(b, 0) - numberAt(a, 0) || 1)));
  return a.map((v, k) => v + (numberAt(b, k) - v) * t);
}

/** Converts rings to a solid, to put an overlay on it or blend it with others. */
export function barrel(rings: readonly Row[]): Solid {
  const rows = profile(rings);
  const column = (k: number) => rows.map(row => numberAt(row, k));
  const [bottom, top, w, d] = [min(...column(0)), max(...column(0)), max(...column(1)), max(...column(2))];
  return solid([-w, bottom, min(...column(3)) - d, w, top, max(...column(3)) + d], (x, y, z) => {
    const [, rw = 1, rd = 1, cz = 0, cx = 0] = ringAt(rows, y);
    return max((hypot((x - cx) / rw, (z - cz) / rd) - 1) * min(rw, rd), bottom - y, y - top);
  });
}

type LoftOptions = {
  readonly steps?: number;
  readonly sides?: number;
  /** Folds that ripple the lower part: [count, depth, fraction of the height]. */
  readonly folds?: readonly [number, number, number];
};
/** Round cloth through rings [y, half width, half depth, z, x], from bottom to top. */
export function loft(color: Paint, rings: readonly Row[], options: LoftOptions = {}): Piece {
  const { folds, steps = 4 } = options;
  const sides = options.sides ?? (folds ? folds[0] * 8 : 36);
  const position: number[] = [];
  const index: number[] = [];
  const rows = profile(rings, steps);
  rows.forEach(([y = 0, w = 0, d = 0, z = 0, x = 0], i) => {
    for (let s = 0; s < sides; s++) {
      const a = (s / sides) * 2 * PI;
      const fold = folds ? 1 + folds[1] * cos(a * folds[0]) * max(0, 1 - i / rows.length / folds[2]) : 1;
      position.push(x + sin(a) * max(w, 0) * fold, y, z + cos(a) * max(d, 0) * fold);
    }
    if (i) addStrip(index, i, sides);
  });
  return piece(color, position, null, index);
}

/** A stripe around a body of rings, between two heights. */
export function stripe(color: Paint, rings: readonly Row[], y0: number, y1: number, thick = 0.004): Piece {
  const rows = profile(rings);
  const ring = (y: number, out: number) => {
    const [, w = 0, d = 0, z = 0, x = 0] = ringAt(rows, y);
    return [y, w + out, d + out, z, x];
  };
  const middle = [1, 2, 3].map(i => ring(y0 + ((y1 - y0) * i) / 4, thick));
  const band = [
    ring(y0, -thick),
    ring(y0 + thick / 2, thick),
    ...middle,
    ring(y1 - thick / 2, thick),
    ring(y1, -thick),
  ];
  return { ...loft(color, band, { steps: 1 }), lift: thick };
}

type HoopOptions = {
  readonly x?: number;
  readonly z?: number;
  readonly tall?: number;
  readonly tilt?: number;
  readonly sides?: number;
};
/** A soft ring around a body, from its height, half width, half depth and thickness: collars, cuffs, belts, brims. */
export function hoop(
  color: Paint,
  y: number,
  w: number,
  d: number,
  thick: number,
  options: HoopOptions = {},
): Piece {
  const { x = 0, z = 0, tall = 1, tilt = 0, sides = 40 } = options;
  const n = 12;
  const rings = Array.from({ length: n + 1 }, (_, i) => {
    const a = PI + (i / n) * 2 * PI;
    return [sin(a) * thick * tall, w + cos(a) * thick, d + cos(a) * thick];
  });
  const made = loft(color, rings, { steps: 1, sides });
  made.geometry.rotateX(tilt).translate(x, y, z);
  return made;
}

/** Returns how far forward a body of rings reaches at (x, y), to place buttons on it. */
export function reach(rings: readonly Row[], x: number, y: number): number {
  const f = barrel(rings);
  let z = 0.5;
  while (f(x, y, z) > 0.0005 && z > 0) z -= f(x, y, z) * 0.7;
  return z;
}
/**
 * A cord on the surface of a body of rings, through points [x, y, radius]: seams, straps, chains. With `side`
 * -1, it runs along the back.
 */
export const seam = (color: Paint, rings: readonly Row[], points: readonly Row[], side: 1 | -1 = 1): Piece =>
  cord(
    color,
    points.map(([x = 0, y = 0, r = 0]) => [x, y, side * reach(rings, x, y), r]),
  );
