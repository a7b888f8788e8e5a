import { Matrix4, Quaternion, Vector3 } from 'three';
import { clay } from '../shapes/clay.ts';
import type { Paint, Piece } from '../shapes/pieces.ts';
import { ball, behind, blend, grow, intersect, type Row, rope, type Solid, solid } from '../shapes/solids.ts';
import { type Head, onHead } from './skull.ts';

const { abs, min, hypot, sin, cos } = Math;

type CapShape = {
  readonly thick?: number;
  readonly front?: number;
  readonly nape?: number;
};
/** A close cap of hair, above a line from the forehead (`front`) down to the nape. Both heights are in head radii. */
export const hairCap = (head: Head, { thick = 0.07, front = 0.42, nape = -0.62 }: CapShape = {}): Solid =>
  intersect(
    0.05 * head.R,
    grow(thick * head.R, head.solid),
    behind([0, -2, front - nape], [0, head.y + ((front + nape) / 2) * head.R, head.z]),
  );

type Comb = {
  readonly n?: number;
  readonly deep?: number;
  readonly yaw?: number;
  readonly pitch?: number;
  readonly turn?: number;
};
/** Adds comb lines that run down from the crown, so that a smooth solid looks like hair. */
export function addCombLines(
  around: { readonly R: number; readonly x?: number; readonly y: number; readonly z: number },
  f: Solid,
  { n = 15, deep = 0.022, yaw = 0, pitch = 1.3, turn = 0 }: Comb = {},
): Solid {
  const { R, x: cx = 0, y: cy, z: cz } = around;
  const crown = new Vector3(sin(yaw) * cos(pitch), sin(pitch), cos(yaw) * cos(pitch));
  const upright = new Quaternion().setFromUnitVectors(crown, new Vector3(0, 1, 0));
  const [e0, , e2, , e4, , e6, , e8, , e10] = new Matrix4().makeRotationFromQuaternion(upright).elements;
  return solid(f.box, (x, y, z) => {
    const d = f(x, y, z);
    if (abs(d) > R * 0.2) return d;
    const [px, py, pz] = [x - cx, y - cy, z - cz];
    const [a, c] = [e0 * px + e4 * py + e8 * pz, e2 * px + e6 * py + e10 * pz];
    const out = min(1, hypot(a, c) / R / 0.7);
    // The furrows are rounded, because large facets would cut sharp ones into steps.
    return d + R * deep * out * cos(((Math.atan2(a, c) + turn * out) * n) / 2) ** 6 * 1.6;
  });
}
/** Creates hair as one mesh, without the parts that the head hides. */
export const hairMesh = (color: Paint, head: Head, hair: Solid, cell = head.R / 19): Piece =>
  clay(color, hair, cell, (x, y, z) => head.solid(x, y, z) < -0.03 * head.R);
/** A bun, combed in one direction. */
export const bun = (color: Paint, [x = 0, y = 0, z = 0]: Row, r: number, comb: Comb = {}): Piece =>
  clay(
    color,
    addCombLines({ R: r, x, y, z }, ball(x, y, z, r), { n: 9, deep: 0.07, pitch: 1.5, turn: 0.9, ...comb }),
    r / 8,
  );
const PUFF_TUFTS = 26;
/** A ball of curls. */
export const puff = (color: Paint, [x = 0, y = 0, z = 0]: Row, r: number): Piece => {
  const tufts = Array.from({ length: PUFF_TUFTS }, (_, i) => {
    const pitch = Math.asin(1 - (2 * (i + 0.5)) / PUFF_TUFTS);
    const yaw = i * GOLDEN_ANGLE;
    const out = r * 0.74;
    return ball(
      x + cos(pitch) * sin(yaw) * out,
      y + sin(pitch) * out,
      z + cos(pitch) * cos(yaw) * out,
      r * 0.36,
    );
  });
  return clay(color, blend(r * 0.08, ball(x, y, z, r * 0.82), ...tufts), r / 8);
};
/** Golden angle in radians. Turning by this angle each time spreads things evenly. */
export const GOLDEN_ANGLE = 2.39996;
type Curls = {
  readonly n: number;
  readonly r: number;
  readonly front: number;
  readonly nape?: number;
  readonly out?: number;
};
/** Curls spread over the area of the hair cap. */
export const curls = (head: Head, { n, r, front, nape = -0.5, out = 1.02 }: Curls): Solid[] =>
  Array.from({ length: n }, (_, i) => {
    const p = onHead(head, i * GOLDEN_ANGLE + 1, Math.asin(1 - (1.75 * (i + 0.5)) / n), out);
    const line = (front + nape) / 2 + (((front - nape) / 2) * (p[2] - head.z)) / head.R;
    return (p[1] - head.y) / head.R > line ? [ball(...p, head.R * r * (0.9 + 0.2 * sin(i * 7)))] : [];
  }).flat();
/**
 * A lock of hair on the head, through points [yaw, pitch, distance from the middle, radius]. The
 * last two are in head radii.
 */
export const lock = (head: Head, ...points: readonly Row[]): Solid =>
  rope(points.map(([yaw = 0, pitch = 0, out = 1, r = 0]) => [...onHead(head, yaw, pitch, out), r * head.R]));
