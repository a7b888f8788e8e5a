import {
  type BufferGeometry,
  type Group,
  type Material,
  type Mesh,
  PlaneGeometry,
  TorusGeometry,
} from 'three';
import { createCache } from '#scene/cacheByKey.ts';
import { SIDES, type Triple } from '#scene/pieces.ts';
import type { RoomKit } from './roomKit.ts';

type Style = {
  readonly corner?: number;
  /** True if the part looks like cloth. A thin soft box with rounded edges becomes a cushion. */
  readonly soft?: boolean;
  readonly glow?: boolean;
  /** Rotation about x, y and z, in radians. */
  readonly turn?: Triple;
  readonly shadow?: boolean;
};

type Row<Shape extends string, Size> = readonly [
  shape: Shape,
  size: Size,
  at: Triple,
  paint: string | Material,
  style?: Style,
];

/**
 * A part of a piece of furniture: its shape, its size, the position of its centre, and its colour or material. Cylinders
 * stand upright, and rings and planes face the front.
 */
export type Part =
  | Row<'box', Triple>
  | Row<'cylinder', readonly [topRadius: number, footRadius: number, height: number]>
  | Row<'ellipsoid', Triple>
  | Row<'ring', readonly [radius: number, tube: number, arc?: number]>
  | Row<'plane', readonly [width: number, height: number]>
  /** A custom geometry, which the kit disposes. */
  | Row<'shape', BufferGeometry>;

/** Rotations that turn the end of a disc or rod to the front or to the side. */
export const FACING_FRONT: Triple = [Math.PI / 2, 0, 0];
export const LYING_ACROSS: Triple = [0, 0, Math.PI / 2];

/** Returns the number of radial segments of a ring's tube. Thin tubes look round with few segments. */
const ringSides = (tube: number) => (tube > 0.02 ? 8 : 5);
const ringSteps = (radius: number) => (radius > 0.2 ? 28 : 18);

/** Creates the same part at each of the four corners. */
export const repeatAtCorners = (make: (left: -1 | 1, front: -1 | 1) => Part): readonly Part[] =>
  SIDES.flatMap(left => SIDES.map(front => make(left, front)));

/** Returns a function that adds parts to a group. That function returns their meshes in the same order. */
export function createPartBuilder(kit: RoomKit) {
  const rings = createCache<string, TorusGeometry>();
  const planes = createCache<string, PlaneGeometry>();

  function createShape(part: Part, color: string, parent: Group): Mesh {
    const [shape, size, at, , { corner = 0, soft = false, glow = false } = {}] = part;
    switch (shape) {
      case 'box':
        return kit.box(size, at, color, corner, parent, soft, glow);
      case 'ellipsoid':
        return kit.ellipsoid(at, size, color, parent, soft, glow);
      case 'cylinder': {
        const made = kit.cylinder(...size, at, color, parent, glow);
        if (soft) made.material = kit.material(color, true);
        return made;
      }
      case 'ring': {
        const [radius, tube, arc = 2 * Math.PI] = size;
        const make = () =>
          kit.track(new TorusGeometry(radius, tube, ringSides(tube), ringSteps(radius), arc));
        return kit.mesh(
          rings.get([radius, tube, arc].join(), make),
          kit.material(color, soft, glow),
          at,
          parent,
        );
      }
      case 'plane': {
        const make = () => kit.track(new PlaneGeometry(...size));
        return kit.mesh(planes.get(size.join(), make), kit.material(color, soft, glow), at, parent);
      }
      case 'shape':
        return kit.mesh(kit.track(size), kit.material(color, soft, glow), at, parent);
    }
  }

  return (parent: Group, parts: readonly Part[]): Mesh[] =>
    parts.map(part => {
      const [, , , paint, style] = part;
      const isColor = typeof paint === 'string';
      const mesh = createShape(part, isColor ? paint : '#ffffff', parent);
      if (!isColor) mesh.material = paint;
      if (style?.turn) mesh.rotation.set(...style.turn);
      if (style?.shadow === false) mesh.castShadow = false;
      return mesh;
    });
}
