import { QuadraticBezierCurve3, Vector3 } from 'three';
import { addStrip, type Paint, type Piece, piece } from './pieces.ts';
import type { Row } from './solids.ts';

const { PI, cos, max, sin } = Math;

type BladeOptions = {
  /** Direction that the upper side faces. */
  readonly face?: Row;
  readonly thick?: number;
  readonly cup?: number;
  /** Where the blade is widest, from 0 at its start to 1 at its end. */
  readonly fat?: number;
};
/**
 * A leaf, feather, fin or ear: a thin blade that bends through three points. `width` is half the width at its widest point.
 */
export function blade(
  color: Paint,
  through: readonly Row[],
  width: number,
  options: BladeOptions = {},
): Piece {
  const { face = [0, 0, 1], thick = 0.12, cup = 0.15, fat = 0.45 } = options;
  const [a, b, c] = through.map(([x, y, z]) => new Vector3(x, y, z));
  const bend = new QuadraticBezierCurve3(a, b, c);
  bend.v1.multiplyScalar(2).addScaledVector(bend.v0, -0.5).addScaledVector(bend.v2, -0.5);
  const up = new Vector3(...face);
  const [rings, sides] = [16, 16];
  const position: number[] = [];
  const index: number[] = [];
  for (let i = 0; i <= rings; i++) {
    const t = i / rings;
    const direction = bend.getTangent(t);
    const side = new Vector3().crossVectors(up, direction).normalize();
    const out = new Vector3().crossVectors(direction, side);
    const w = width * max(0.02, sin(PI * t ** (Math.log(0.5) / Math.log(fat)))) ** 0.75;
    for (let s = 0; s < sides; s++) {
      const across = cos((s / sides) * 2 * PI);
      const p = bend.getPoint(t).addScaledVector(side, w * across);
      p.addScaledVector(out, w * cup * across * across + sin((s / sides) * 2 * PI) * w * thick);
      position.push(...p.toArray());
    }
    if (i) addStrip(index, i, sides);
  }
  return piece(color, position, null, index);
}
