import {
  type BufferGeometry,
  CatmullRomCurve3,
  ExtrudeGeometry,
  Shape,
  ShapeGeometry,
  TorusGeometry,
  TubeGeometry,
  Vector3,
} from 'three';
import { lathe } from '#scene/lathe.ts';
import type { Triple } from '#scene/pieces.ts';

/** Creates a disc or short rod around the y axis, with soft edges, for knobs, caps and buttons. */
export function puck(radius: number, height: number, segments = 20): BufferGeometry {
  const soft = 0.3 * Math.min(radius, height / 2);
  const half = height / 2;
  return lathe(
    [
      [0, -half],
      [radius - soft, -half],
      [radius, soft - half],
      [radius, half - soft],
      [radius - soft, half],
      [0, half],
    ],
    segments,
  );
}

/** Creates a torus that faces the front, with enough segments to look round from nearby. */
export const hoop = (radius: number, thickness: number): BufferGeometry =>
  new TorusGeometry(radius, thickness, 8, 40);

export const tube = (
  points: readonly Triple[],
  radius: number,
  [along, around]: readonly [along: number, around: number],
): BufferGeometry =>
  new TubeGeometry(new CatmullRomCurve3(points.map(point => new Vector3(...point))), along, radius, around);

/** Creates the outline of a door with a round top, with its origin at the middle of its foot. */
function archShape(halfWidth: number, shoulder: number): Shape {
  const arch = new Shape();
  arch.moveTo(-halfWidth, 0);
  arch.lineTo(halfWidth, 0);
  arch.lineTo(halfWidth, shoulder);
  arch.absarc(0, shoulder, halfWidth, 0, Math.PI, false);
  arch.closePath();
  return arch;
}

/** Creates a slab with a round top, centred on z. */
export function arch([width, height, depth]: Triple, bevel = 0.02): BufferGeometry {
  const thickness = depth - 2 * bevel;
  const slab = new ExtrudeGeometry(archShape(width / 2 - bevel, height - width / 2), {
    depth: thickness,
    bevelThickness: bevel,
    bevelSize: bevel,
    bevelSegments: 3,
    curveSegments: 24,
  });
  return slab.translate(0, 0, -thickness / 2);
}

/** Creates the flat front of a slab from `arch`, filled by a texture. */
export function archFace(width: number, height: number): BufferGeometry {
  const radius = width / 2;
  const face = new ShapeGeometry(archShape(radius, height - radius), 24);
  const places = face.getAttribute('position');
  const uvs = face.getAttribute('uv');
  for (let at = 0; at < places.count; at++)
    uvs.setXY(at, (places.getX(at) + radius) / width, places.getY(at) / height);
  return face;
}
