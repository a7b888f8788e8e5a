import {
  BufferAttribute,
  type BufferGeometry,
  Color,
  Euler,
  type Material,
  Matrix4,
  Mesh,
  Quaternion,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { createCache } from './cacheByKey.ts';

export type Triple = readonly [x: number, y: number, z: number];

/** A simple shape, or one made for the occasion, in one paint: where it is, how large along each axis, and how it is turned. */
export type Piece<Shape extends string, Paint extends string> = readonly [
  shape: Shape | (() => BufferGeometry),
  paint: Paint,
  at: Triple,
  size?: Triple,
  turn?: Triple,
];

export const SIDES = [-1, 1] as const;

/** The same on the left (-1) and on the right (1). */
export const bothSides = <Result>(make: (side: -1 | 1) => readonly Result[]): Result[] => SIDES.flatMap(make);

/** Nobody sees the corners of balls that are smaller than this: they become beads, which have fewer. */
export const withBeads = <Shape extends string, Paint extends string>(
  pieces: readonly Piece<Shape, Paint>[],
  below: number,
): Piece<Shape | 'bead', Paint>[] =>
  pieces.map(piece => {
    const [shape, paint, at, size = [1, 1, 1], ...turn] = piece;
    return shape === 'sphere' && Math.max(...size) < below ? ['bead', paint, at, size, ...turn] : piece;
  });

/** Gives every corner of a shape one colour. */
export function colored(shape: BufferGeometry, color: Color): BufferGeometry {
  const corners = new Float32Array(3 * (shape.attributes.position?.count ?? 0));
  for (let at = 0; at < corners.length; at += 3) color.toArray(corners, at);
  return shape.setAttribute('color', new BufferAttribute(corners, 3));
}

function merge(parts: BufferGeometry[]): BufferGeometry {
  const isIndexed = parts.every(part => part.index);
  const alike = isIndexed ? parts : parts.map(part => (part.index ? part.toNonIndexed() : part));
  for (const part of alike) part.clearGroups();
  const whole = mergeGeometries(alike);
  for (const part of new Set([...parts, ...alike])) part.dispose();
  return whole;
}

/** Makes things out of simple shapes, one mesh for each paint. What has been made once is shared from then on. */
export function createPieceBuilder<Shape extends string>(
  shapes: Readonly<Record<Shape, () => BufferGeometry>>,
) {
  const units = createCache<Shape, BufferGeometry>();
  const merged = createCache<string, BufferGeometry>();

  function unshared(shape: Shape | (() => BufferGeometry)): BufferGeometry {
    return typeof shape === 'function' ? shape() : units.get(shape, shapes[shape]).clone();
  }
  function placed([shape, , at, size = [1, 1, 1], turn = [0, 0, 0]]: Piece<Shape, string>): BufferGeometry {
    const rotation = new Quaternion().setFromEuler(new Euler(...turn));
    return unshared(shape).applyMatrix4(
      new Matrix4().compose(new Vector3(...at), rotation, new Vector3(...size)),
    );
  }

  return {
    /** `key` names the thing: the same key always stands for the same pieces. */
    build<Paint extends string>(
      key: string,
      pieces: readonly Piece<Shape, Paint>[],
      materialOf: (paint: Paint) => Material,
    ): Mesh[] {
      return [...new Set(pieces.map(([, paint]) => paint))].map(paint => {
        const geometry = merged.get(`${key}:${paint}`, () =>
          merge(pieces.filter(piece => piece[1] === paint).map(placed)),
        );
        const mesh = new Mesh(geometry, materialOf(paint));
        mesh.castShadow = true;
        return mesh;
      });
    },
    /**
     * The same as one mesh for each material: paints become colours of the corners, which the materials must show. These
     * shapes are the caller's own, who disposes them.
     */
    buildColored<Paint extends string>(
      key: string,
      pieces: readonly Piece<Shape, Paint>[],
      lookOf: (paint: Paint) => { readonly color: Color; readonly material: Material },
    ): Mesh[] {
      const paints = [...new Set(pieces.map(([, paint]) => paint))];
      const looks = paints.map(lookOf);
      return [...new Set(looks.map(({ material }) => material))].map((material, at) => {
        const numbered = merged.get(`${key}:${at}`, () => {
          const own = pieces.filter(([, paint]) => looks[paints.indexOf(paint)]?.material === material);
          // In place of its colour, each corner has the number of its paint.
          return merge(
            own.map(piece => colored(placed(piece), new Color().setScalar(paints.indexOf(piece[1])))),
          );
        });
        const geometry = numbered.clone();
        const { array = [] } = geometry.attributes.color ?? {};
        for (let corner = 0; corner < array.length; corner += 3)
          looks[array[corner] ?? 0]?.color.toArray(array, corner);
        const mesh = new Mesh(geometry, material);
        mesh.castShadow = true;
        return mesh;
      });
    },
    dispose(): void {
      units.dispose();
      merged.dispose();
    },
  };
}
