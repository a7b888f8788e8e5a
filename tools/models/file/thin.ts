import { MeshoptSimplifier } from 'meshoptimizer';
import { Box3, Vector3 } from 'three';
import type { ModelSurface } from './model.ts';

await MeshoptSimplifier.ready;

/** How many numbers each list of a surface contains for each vertex. */
const SIZES = { positions: 3, normals: 3, joints: 4, weights: 4, closing: 3, shades: 1 } as const;
const NAMES = Object.keys(SIZES) as (keyof typeof SIZES)[];

/** Returns a surface with only the given vertices, in this order. */
function picked(surface: ModelSurface, corners: readonly number[], index: readonly number[]): ModelSurface {
  const lists = NAMES.flatMap(name => {
    const values = surface[name];
    const size = SIZES[name];
    return values ? [[name, corners.flatMap(at => values.slice(at * size, (at + 1) * size))]] : [];
  });
  return { ...surface, ...Object.fromEntries(lists), index };
}

/** Merges identical vertices. Pieces have them along invisible seams. */
function welded(surface: ModelSurface): ModelSurface {
  const known = new Map<string, number>();
  const corners: number[] = [];
  const now = Array.from({ length: surface.positions.length / 3 }, (_, at) => {
    const key = NAMES.flatMap(name => {
      const size = SIZES[name];
      return surface[name]?.slice(at * size, (at + 1) * size).map(value => Math.round(value * 1e5)) ?? [];
    }).join();
    const same = known.get(key) ?? corners.length;
    if (same === corners.length) {
      known.set(key, same);
      corners.push(at);
    }
    return same;
  });
  return picked(
    surface,
    corners,
    surface.index.map(corner => now[corner] ?? 0),
  );
}

export type Thinning = {
  /** How far the surface may move, in metres. */
  readonly error: number;
  /** Heights where clothes are cut. Vertices at these heights are kept, and so are open edges. */
  readonly edges?: readonly number[];
};

/** Maximum error as a fraction of a piece's thickness, so that thin pieces keep their shape. */
const DELICATE = 0.04;
/** How much lighting and bending count compared with the shape. */
const LIGHT = 0.25;
const BEND = 0.35;

/** Maximum error as a fraction of the distance to the surface below, so that pieces don't sink into what they cover. */
const COVER = 0.35;

/** Removes vertices where a surface is nearly flat, evenly lit and moved by one bone. */
export function thinned(
  thick: ModelSurface,
  { error, edges, lift = Infinity }: Thinning & { readonly lift?: number | undefined },
): ModelSurface {
  if (thick.index.length === 0) return thick;
  const surface = welded(thick);
  const { positions, normals, joints, weights, shades, index } = surface;
  const bones = [...new Set(joints.filter((_, i) => weights[i]))];
  const corners = positions.length / 3;
  const more = 4 + bones.length;
  const extras = new Float32Array(corners * more);
  for (let at = 0; at < corners; at += 1) {
    extras.set(normals.slice(3 * at, 3 * at + 3), at * more);
    extras[at * more + 3] = shades?.[at] ?? 1;
    for (let i = 4 * at; i < 4 * at + 4; i += 1) {
      const bone = bones.indexOf(joints[i] ?? 0);
      if (weights[i]) extras[at * more + 4 + bone] = weights[i] ?? 0;
    }
  }
  const places = new Float32Array(positions);
  const size = MeshoptSimplifier.getScale(places, 3);
  const thickness = Math.min(...new Box3().setFromArray(positions).getSize(new Vector3()).toArray());
  const isKept = Uint8Array.from({ length: corners }, (_, at) =>
    edges?.some(height => Math.abs((positions[3 * at + 1] ?? 0) - height) < 1e-5) ? 1 : 0,
  );
  const [left] = MeshoptSimplifier.simplifyWithAttributes(
    new Uint32Array(index),
    places,
    3,
    extras,
    more,
    [LIGHT, LIGHT, LIGHT, 1, ...bones.map(() => BEND)],
    isKept,
    0,
    Math.min(error, DELICATE * thickness, COVER * lift) / size,
    edges ? ['LockBorder'] : [],
  );
  const used = [...new Set(left)];
  const place = new Map(used.map((corner, at) => [corner, at]));
  return picked(
    surface,
    used,
    Array.from(left, corner => place.get(corner) ?? 0),
  );
}
