import { MeshoptSimplifier } from 'meshoptimizer';
import { Box3, Vector3 } from 'three';
import type { ModelSurface } from './model.ts';

await MeshoptSimplifier.ready;

/** Number of components per vertex in each list of a surface. */
const SIZES = { positions: 3, normals: 3, joints: 4, weights: 4, blinkOffsets: 3, shades: 1 } as const;
const NAMES = Object.keys(SIZES) as (keyof typeof SIZES)[];

/** Returns a surface with only the given vertices, in this order. */
function pickVertices(
  surface: ModelSurface,
  vertices: readonly number[],
  index: readonly number[],
): ModelSurface {
  const lists = NAMES.flatMap(name => {
    const values = surface[name];
    const size = SIZES[name];
    return values ? [[name, vertices.flatMap(at => values.slice(at * size, (at + 1) * size))]] : [];
  });
  return { ...surface, ...Object.fromEntries(lists), index };
}

/** Merges identical vertices. Pieces have them along invisible seams. */
function mergeVertices(surface: ModelSurface): ModelSurface {
  const known = new Map<string, number>();
  const vertices: number[] = [];
  const newNumbers = Array.from({ length: surface.positions.length / 3 }, (_, at) => {
    const key = NAMES.flatMap(name => {
      const size = SIZES[name];
      return surface[name]?.slice(at * size, (at + 1) * size).map(value => Math.round(value * 1e5)) ?? [];
    }).join();
    const vertexNumber = known.get(key) ?? vertices.length;
    if (vertexNumber === vertices.length) {
      known.set(key, vertexNumber);
      vertices.push(at);
    }
    return vertexNumber;
  });
  return pickVertices(
    surface,
    vertices,
    surface.index.map(vertex => newNumbers[vertex] ?? 0),
  );
}

export type SimplifyOptions = {
  /** Maximum distance that the surface may move, in metres. */
  readonly error: number;
  /** Heights where clothes are cut. Vertices at these heights are kept, and so are open edges. */
  readonly edges?: readonly number[];
};

/** Maximum error as a fraction of a piece's thickness, so that thin pieces keep their shape. */
const MAX_ERROR_BY_THICKNESS = 0.04;
/** How much errors in lighting and bending count, compared with errors in the shape. */
const LIGHT_WEIGHT = 0.25;
const BEND_WEIGHT = 0.35;

/** Maximum error as a fraction of the distance to the surface below, so that pieces don't sink into what they cover. */
const MAX_ERROR_BY_LIFT = 0.35;

/** Removes vertices where a surface is nearly flat, evenly lit and moved by one bone. */
export function simplifySurface(
  original: ModelSurface,
  { error, edges, lift = Infinity }: SimplifyOptions & { readonly lift?: number | undefined },
): ModelSurface {
  if (original.index.length === 0) return original;
  const surface = mergeVertices(original);
  const { positions, normals, joints, weights, shades, index } = surface;
  const bones = [...new Set(joints.filter((_, i) => weights[i]))];
  const vertexCount = positions.length / 3;
  const extrasPerVertex = 4 + bones.length;
  const extras = new Float32Array(vertexCount * extrasPerVertex);
  for (let at = 0; at < vertexCount; at += 1) {
    extras.set(normals.slice(3 * at, 3 * at + 3), at * extrasPerVertex);
    extras[at * extrasPerVertex + 3] = shades?.[at] ?? 1;
    for (let i = 4 * at; i < 4 * at + 4; i += 1) {
      const bone = bones.indexOf(joints[i] ?? 0);
      if (weights[i]) extras[at * extrasPerVertex + 4 + bone] = weights[i] ?? 0;
    }
  }
  const coordinates = new Float32Array(positions);
  const size = MeshoptSimplifier.getScale(coordinates, 3);
  const thickness = Math.min(...new Box3().setFromArray(positions).getSize(new Vector3()).toArray());
  const isLocked = Uint8Array.from({ length: vertexCount }, (_, at) =>
    edges?.some(height => Math.abs((positions[3 * at + 1] ?? 0) - height) < 1e-5) ? 1 : 0,
  );
  const [simplified] = MeshoptSimplifier.simplifyWithAttributes(
    new Uint32Array(index),
    coordinates,
    3,
    extras,
    extrasPerVertex,
    [LIGHT_WEIGHT, LIGHT_WEIGHT, LIGHT_WEIGHT, 1, ...bones.map(() => BEND_WEIGHT)],
    isLocked,
    0,
    Math.min(error, MAX_ERROR_BY_THICKNESS * thickness, MAX_ERROR_BY_LIFT * lift) / size,
    edges ? ['LockBorder'] : [],
  );
  const used = [...new Set(simplified)];
  const newNumbers = new Map(used.map((vertex, at) => [vertex, at]));
  return pickVertices(
    surface,
    used,
    Array.from(simplified, vertex => newNumbers.get(vertex) ?? 0),
  );
}
