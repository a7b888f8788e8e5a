import { Vector3 } from 'three';
import { addStrip, type Paint, type Piece, piece } from './pieces.ts';
import { curve, type Row } from './solids.ts';

const { PI, cos, max, min, sin } = Math;

type CordOptions = {
  readonly sides?: number;
  readonly steps?: number;
  /** Height of the tube as a fraction of its width. */
  readonly flat?: number;
  /** Cuts the last end off square instead of rounding it. */
  readonly blunt?: boolean;
  /** Makes the ends slightly smaller, so that they hide inside the next tube. */
  readonly tuck?: boolean;
};
/**
 * Rings that close an end: distance beyond the last point and width, both relative to the tube's radius, then how far the
 * normal points along and across the tube. For round ends, the normal has the same two numbers as the position.
 */
const ROUND = [
  [0.38, 0.92],
  [0.7, 0.71],
  [0.92, 0.39],
  [1, 0.04],
] as const;
const BLUNT = [
  [0.07, 0.96, 0.5, 0.87],
  [0.11, 0.84, 0.96, 0.3],
  [0.11, 0.04, 1, 0],
] as const;

/** A tube with round ends through points [x, y, z, radius]. */
export function cord(color: Paint, points: readonly Row[], options: CordOptions = {}): Piece {
  const { steps = 5, flat = 1, blunt, tuck } = options;
  const sides = options.sides ?? 20;
  const [first = [], second = []] = points;
  const interpolate = (t: number) => first.map((a, i) => a + ((second[i] ?? 0) - a) * t);
  const path = points.length > 2 ? curve(points, steps) : [0, 0.04, 0.96, 1].map(interpolate);
  const last = path.length - 1;
  const positionAt = (i: number) => {
    const [x = 0, y = 0, z = 0] = path[max(0, min(last, i))] ?? [];
    return new Vector3(x, y, z);
  };
  const radiusAt = (i: number) => path[max(0, min(last, i))]?.[3] ?? 0;

  const size = tuck ? 0.98 : 1;
  const end = ROUND.map(([out, wide]) => [out * size, wide * size, out, wide] as const);
  // For each ring: the index of its point, its distance beyond that point, its width, and how far the normal points
  // along and across the tube.
  const rings: (readonly [number, number, number, number, number])[] = [
    ...end.map(([out, wide, along, across]) => [0, -out, wide, -along, across] as const).reverse(),
    ...path.map((_, i) => {
      const length = positionAt(i - 1).distanceTo(positionAt(i + 1)) || 1;
      return [i, 0, 1, (radiusAt(i - 1) - radiusAt(i + 1)) / length, 1] as const;
    }),
    ...(blunt ? BLUNT : end).map(([out, wide, along, across]) => [last, out, wide, along, across] as const),
  ];
  const position: number[] = [];
  const normal: number[] = [];
  const index: number[] = [];
  const side = new Vector3(0, 0, 1).cross(positionAt(1).sub(positionAt(0)).normalize());
  if (side.length() < 0.1) side.set(1, 0, 0);
  const up = new Vector3();
  rings.forEach(([i, out, wide, along, across], k) => {
    const direction = positionAt(i + 1)
      .sub(positionAt(i - 1))
      .normalize();
    const r = radiusAt(i);
    up.crossVectors(direction, side.addScaledVector(direction, -side.dot(direction)).normalize());
    for (let s = 0; s < sides; s++) {
      const x = cos((s / sides) * 2 * PI);
      const y = sin((s / sides) * 2 * PI);
      const p = positionAt(i)
        .addScaledVector(direction, out * r)
        .addScaledVector(side, x * r * wide)
        .addScaledVector(up, y * r * wide * flat);
      const n = direction
        .clone()
        .multiplyScalar(along)
        .addScaledVector(side, x * across);
      n.addScaledVector(up, (y * across) / flat).normalize();
      position.push(...p.toArray());
      normal.push(...n.toArray());
    }
    if (k) addStrip(index, k, sides);
  });
  return piece(color, position, normal, index);
}
