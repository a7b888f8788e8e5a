import { cord } from '../shapes/cord.ts';
import { dot, egg, type SurfacePoint } from '../shapes/eggs.ts';
import { both, type Paint, type Piece, paint } from '../shapes/pieces.ts';
import { ball, type Solid } from '../shapes/solids.ts';

const { hypot, sin, cos } = Math;

type Point = [number, number, number];

/**
 * A big, round head. `R` is its radius in metres, `y` and `z` are the position of its middle. Everything on the head
 * is measured in head radii.
 */
export type Head = {
  readonly solid: Solid;
  readonly R: number;
  readonly y: number;
  readonly z: number;
  readonly radii: Point;
};
type HeadShape = {
  readonly z?: number;
  readonly wide?: number;
  readonly tall?: number;
  readonly deep?: number;
};
export function skull(
  y: number,
  R: number,
  { z = 0, wide = 1.04, tall = 0.96, deep = 0.98 }: HeadShape = {},
): Head {
  const radii: Point = [R * wide, R * tall, R * deep];
  return { solid: ball(0, y, z, ...radii), R, y, z, radii };
}

/** Returns a point on the head, from two angles. `out` is its distance from the middle, where 1 is the surface. */
export const onHead = (head: Head, yaw: number, pitch: number, out = 1): Point => [
  sin(yaw) * cos(pitch) * head.radii[0] * out,
  head.y + sin(pitch) * head.radii[1] * out,
  head.z + cos(yaw) * cos(pitch) * head.radii[2] * out,
];

/** Finds a point on the face as seen from the front, on the head or on the surface that covers it. */
export function onFace(head: Head, x: number, y: number, f = head.solid): SurfacePoint {
  const p: Point = [x * head.R, head.y + y * head.R, head.z + head.R * 2.2];
  const e = head.R * 0.01;
  for (let step = 0; step < 90; step++) {
    const d = f(...p);
    if (d < 1e-4) break;
    p[2] -= d * 0.8;
  }
  const [px, py, pz] = p;
  const [nx, ny, nz] = [
    f(px + e, py, pz) - f(px - e, py, pz),
    f(px, py + e, pz) - f(px, py - e, pz),
    f(px, py, pz + e) - f(px, py, pz - e),
  ];
  const length = hypot(nx, ny, nz);
  return { p, n: [nx / length, ny / length, nz / length] };
}

/** Moves a point along its normal. */
export const moveOut = ({ p, n }: SurfacePoint, by: number): SurfacePoint => ({
  p: [p[0] + n[0] * by, p[1] + n[1] * by, p[2] + n[2] * by],
  n,
});

export const skinTone = (color: string, name = 'Skin') => paint(name, color, { roughness: 0.62 });
export const neck = (head: Head, skin: Paint): Piece => {
  const chin = head.y - head.radii[1];
  return cord(skin, [
    [0, chin - 0.05, 0, head.R * 0.22],
    [0, chin + 0.05, 0, head.R * 0.22],
  ]);
};
export const bareHead = (head: Head, skin: Paint): Piece =>
  egg(skin, [0, head.y, head.z], head.radii, [], 40);
export const headWithNeck = (head: Head, skin: Paint): Piece[] => [bareHead(head, skin), neck(head, skin)];
export const ears = (head: Head, skin: Paint): Piece[] =>
  both(s =>
    dot(
      skin,
      { p: [s * head.R * 1.02, head.y - 0.06 * head.R, head.z], n: [s, 0, 0.25] },
      0.136 * head.R,
      0.17 * head.R,
      0.085 * head.R,
    ),
  );
