import {
  type BufferGeometry,
  CatmullRomCurve3,
  ExtrudeGeometry,
  RingGeometry,
  Shape,
  SphereGeometry,
  TorusGeometry,
  TubeGeometry,
  Vector3,
} from 'three';
import { RoundedBoxGeometry } from 'three/addons/geometries/RoundedBoxGeometry.js';
import { lathe, type Profile } from '#scene/lathe.ts';
import type { Triple } from '#scene/pieces.ts';
import { type Patch, patchEdge } from './press.ts';

/** Creates a geometry that only one item uses. Called only when that item is needed. */
type Make = () => BufferGeometry;

export const turned =
  (profile: Profile): Make =>
  () =>
    lathe(profile);

/** Bends a shape along z. The bend grows with the height and with the distance to the side. */
export const bent =
  (make: Make, { up = 0, aside = 0 }: { readonly up?: number; readonly aside?: number }): Make =>
  () => {
    const shape = make();
    const positions = shape.getAttribute('position');
    for (let at = 0; at < positions.count; at += 1) {
      const height = Math.max(0, positions.getY(at));
      positions.setZ(at, positions.getZ(at) + up * height ** 2 + aside * positions.getX(at) ** 2);
    }
    shape.computeVertexNormals();
    return shape;
  };

/** A horizontal torus. `tall` scales its height. */
export const hoop =
  (radius: number, tube: number, tall = 1): Make =>
  () =>
    new TorusGeometry(radius, tube, 10, 40).rotateX(Math.PI / 2).scale(1, tall, 1);

export const slab =
  (width: number, height: number, depth: number, edge: number): Make =>
  () =>
    new RoundedBoxGeometry(width, height, depth, 3, Math.min(edge, width / 2, height / 2, depth / 2) * 0.99);

/** A cord through points, with round ends. `thickness` can vary from its start (0) to its end (1). */
export const cord =
  (points: readonly Triple[], thickness: number | ((along: number) => number), sides = 10): Make =>
  () => {
    const steps = 6 * (points.length - 1) + 2;
    const path = new CatmullRomCurve3(points.map(point => new Vector3(...point)));
    const tube = new TubeGeometry(path, steps, 1, sides);
    const positions = tube.getAttribute('position');
    const at = new Vector3();
    const middle = new Vector3();
    const length = path.getLength();
    for (let ring = 0; ring <= steps; ring += 1) {
      const along = ring / steps;
      const thick = typeof thickness === 'number' ? thickness : thickness(along);
      const fromEnd = (Math.min(along, 1 - along) * length) / thick;
      const round = fromEnd >= 1 ? 1 : Math.sqrt(1 - (1 - fromEnd) ** 2);
      path.getPointAt(along, middle);
      for (let side = 0; side <= sides; side += 1) {
        const index = ring * (sides + 1) + side;
        at.fromBufferAttribute(positions, index)
          .sub(middle)
          .multiplyScalar(thick * round)
          .add(middle);
        positions.setXYZ(index, at.x, at.y, at.z);
      }
    }
    tube.computeVertexNormals();
    return tube;
  };

/** Extrudes an outline with bevelled edges, like a shape cut out of a soft sheet. */
export const cut =
  (draw: (outline: Shape) => void, thick: number): Make =>
  () => {
    const outline = new Shape();
    draw(outline);
    return new ExtrudeGeometry(outline, {
      depth: thick * 0.2,
      bevelThickness: thick * 0.4,
      bevelSize: thick * 0.4,
      bevelSegments: 3,
      curveSegments: 12,
    }).translate(0, 0, -thick * 0.1);
  };

/** A flower in one piece, open towards +z. */
export const blossom =
  (petals = 5): Make =>
  () => {
    const round = new SphereGeometry(1, petals * 6, 8).rotateX(Math.PI / 2);
    const positions = round.getAttribute('position');
    for (let at = 0; at < positions.count; at += 1) {
      const [x, y] = [positions.getX(at), positions.getY(at)];
      const wave = 0.74 + 0.26 * Math.abs(Math.cos((Math.atan2(y, x) * petals) / 2));
      positions.setXYZ(at, x * wave, y * wave, positions.getZ(at) * 0.4);
    }
    round.computeVertexNormals();
    return round;
  };

/** A soft cloth over a patch of a sphere with radius 1. Its edge is on the sphere, its middle `thick` above it. */
export const cloth =
  ({ wide, low, high }: Patch, thick: number): Make =>
  () => {
    const disc = new RingGeometry(0.001, 1, 48, 9);
    const positions = disc.getAttribute('position');
    for (let at = 0; at < positions.count; at += 1) {
      const [x, y] = [positions.getX(at), positions.getY(at)];
      const out = Math.hypot(x, y);
      const square = out / patchEdge(x, y);
      const yaw = x * square * wide;
      const pitch = (low + high) / 2 + (y * square * (high - low)) / 2;
      const radius = 0.985 + (thick + 0.015) * (1 - out ** 8);
      positions.setXYZ(
        at,
        Math.sin(yaw) * Math.cos(pitch) * radius,
        Math.sin(pitch) * radius,
        Math.cos(yaw) * Math.cos(pitch) * radius,
      );
    }
    disc.computeVertexNormals();
    return disc;
  };
