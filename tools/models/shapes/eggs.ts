import { Quaternion, SphereGeometry, Vector3 } from 'three';
import type { Paint, Piece } from './pieces.ts';
import type { Row } from './solids.ts';

const { round } = Math;

/** An ellipsoid, from its centre, radii and tilt. */
export function egg(color: Paint, center: Row, radii: Row, tilt: Row = [], fine = 28): Piece {
  const [x = 0, y = 0, z = 0] = center;
  const [rx = 1, ry = rx, rz = rx] = radii;
  const [a = 0, b = 0, c = 0] = tilt;
  const geometry = new SphereGeometry(1, fine, round(fine * 0.7)).scale(rx, ry, rz);
  geometry.rotateX(a).rotateY(b).rotateZ(c).translate(x, y, z);
  return { paint: color, geometry, bone: '' };
}

/** A point on a surface (`p`) and its normal (`n`). */
export type SurfacePoint = {
  readonly p: readonly [number, number, number];
  readonly n: readonly [number, number, number];
};

/** Something flat and round on a surface, from half its width, half its height and its thickness. */
export function dot(color: Paint, { p, n }: SurfacePoint, w: number, h: number, d: number): Piece {
  const turn = new Quaternion().setFromUnitVectors(new Vector3(0, 0, 1), new Vector3(...n).normalize());
  const geometry = new SphereGeometry(1, 20, 14).scale(w, h, d);
  geometry.applyQuaternion(turn).translate(...p);
  return { paint: color, geometry, bone: '' };
}
