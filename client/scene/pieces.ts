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

/**
 * A shape with its paint, its position, its size along each axis, and its rotation. `shape` is the name of a common shape,
 * or a function that creates one.
 */
export type Piece<Shape extends string, Paint extends string> = readonly [
  shape: Shape | (() => BufferGeometry),
  paint: Paint,
  at: Triple,
  size?: Triple,
  turn?: Triple,
];

export const SIDES = [-1, 1] as const;

/** Calls `make` for the left side (-1) and for the right side (1), and combines the results. */
export const mirrorList = <Result>(make: (side: -1 | 1) => readonly Result[]): Result[] =>
  SIDES.flatMap(make);

/** Replaces spheres below this size with `bead`, which has fewer vertices. Nobody sees the difference. */
export const withBeads = <Shape extends string, Paint extends string>(
  pieces: readonly Piece<Shape, Paint>[],
  below: number,
): Piece<Shape | 'bead', Paint>[] =>
  pieces.map(piece => {
    const [shape, paint, at, size = [1, 1, 1], ...turn] = piece;
    return shape === 'sphere' && Math.max(...size) < below ? ['bead', paint, at, size, ...turn] : piece;
  });

export function setColor(shape: BufferGeometry, color: Color): BufferGeometry {
  const colors = new Float32Array(3 * (shape.attributes.position?.count ?? 0));
  for (let at = 0; at < colors.length; at += 3) color.toArray(colors, at);
  return shape.setAttribute('color', new BufferAttribute(colors, 3));
}

function merge(parts: BufferGeometry[]): BufferGeometry {
  const isIndexed = parts.every(part => part.index);
  const alike = isIndexed ? parts : parts.map(part => (part.index ? part.toNonIndexed() : part));
  for (const part of alike) part.clearGroups();
  const whole = mergeGeometries(alike);
  for (const part of new Set([...parts, ...alike])) part.dispose();
  return whole;
}

/**
 * Builds things from simple shapes, with one mesh for each paint. The geometries are shared by everyone
 * who builds the same thing.
 */
export function createPieceBuilder<Shape extends string>(
  shapes: Readonly<Record<Shape, () => BufferGeometry>>,
) {
  const units = createCache<Shape, BufferGeometry>();
  const merged = createCache<string, BufferGeometry>();

  function createShape(shape: Shape | (() => BufferGeometry)): BufferGeometry {
    return typeof shape === 'function' ? shape() : units.get(shape, shapes[shape]).clone();
  }
  function createPiece([shape, , at, size = [1, 1, 1], turn = [0, 0, 0]]: Piece<
    Shape,
    string
  >): BufferGeometry {
    const rotation = new Quaternion().setFromEuler(new Euler(...turn));
    return createShape(shape).applyMatrix4(
      new Matrix4().compose(new Vector3(...at), rotation, new Vector3(...size)),
    );
  }

  return {
    /** `key` identifies the geometries, so always use the same key with the same pieces. */
    build<Paint extends string>(
      key: string,
      pieces: readonly Piece<Shape, Paint>[],
      materialOf: (paint: Paint) => Material,
    ): Mesh[] {
      return [...new Set(pieces.map(([, paint]) => paint))].map(paint => {
        const geometry = merged.get(`${key}:${paint}`, () =>
          merge(pieces.filter(piece => piece[1] === paint).map(createPiece)),
        );
        const mesh = new Mesh(geometry, materialOf(paint));
        mesh.castShadow = true;
        return mesh;
      });
    },
    /**
     * Like `build`, but with one mesh for each material. Paints become vertex colours, so the materials need
     * `vertexColors`. The caller disposes the geometries.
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
          // Stores the index of the paint in each vertex. It is replaced by the colour later.
          return merge(
            own.map(piece => setColor(createPiece(piece), new Color().setScalar(paints.indexOf(piece[1])))),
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
