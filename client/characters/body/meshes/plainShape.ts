import type { BufferGeometry } from 'three';

/** The data of a geometry in plain arrays. */
export type PlainShape = {
  readonly vertexCount: number;
  readonly position: Float32Array;
  readonly normal: Float32Array;
  readonly skinIndex: Uint16Array;
  readonly skinWeight: Float32Array;
  readonly shades: Float32Array | null;
  readonly index: Uint32Array;
  /** Triangles of the simplified mesh that casts the shadow. */
  readonly coarse: Uint32Array;
};

/** Cached, because many characters use the same geometries from files. */
const plainShapes = new WeakMap<BufferGeometry, PlainShape>();

/**
 * Returns the data of a geometry. `shadowCell` is the distance within which vertices are merged for the shadow, or 0
 * if the geometry casts none.
 */
export function getPlainShape(geometry: BufferGeometry, shadowCell: number): PlainShape {
  const known = plainShapes.get(geometry);
  if (known) return known;
  const { position, normal, skinIndex, skinWeight, color } = geometry.attributes;
  const vertexCount = position?.count ?? 0;
  const shape = {
    vertexCount,
    position: copyValues(position, new Float32Array(3 * vertexCount)),
    normal: copyValues(normal, new Float32Array(3 * vertexCount)),
    skinIndex: copyValues(skinIndex, new Uint16Array(4 * vertexCount)),
    skinWeight: copyValues(skinWeight, new Float32Array(4 * vertexCount)),
    shades: color ? copyValues(color, new Float32Array(3 * vertexCount)) : null,
    index: Uint32Array.from(geometry.index?.array ?? []),
  };
  const plain = { ...shape, coarse: shadowCell > 0 ? coarseTriangles(shape, shadowCell) : new Uint32Array() };
  plainShapes.set(geometry, plain);
  return plain;
}

type Values = BufferGeometry['attributes'][string] | undefined;

export function copyValues<List extends Float32Array | Uint16Array>(values: Values, into: List): List {
  const size = into.length / (values?.count || 1);
  for (let at = 0; at < (values?.count ?? 0); at += 1)
    for (let part = 0; part < size; part += 1) into[at * size + part] = values?.getComponent(at, part) ?? 0;
  return into;
}

/** Simplifies a mesh by merging vertices that are in the same cell of a grid and move with the same bone. */
function coarseTriangles(
  { vertexCount, position, skinIndex, index }: Omit<PlainShape, 'coarse'>,
  size: number,
): Uint32Array {
  const leaders = new Map<number, number>();
  const leaderIndexes = new Uint32Array(vertexCount);
  const cell = (at: number) => Math.round((position[at] ?? 0) / size) + 128;
  for (let at = 0; at < vertexCount; at += 1) {
    const place = (cell(3 * at) * 256 + cell(3 * at + 1)) * 256 + cell(3 * at + 2);
    const key = place * 256 + (skinIndex[4 * at] ?? 0);
    const leader = leaders.get(key) ?? at;
    if (leader === at) leaders.set(key, at);
    leaderIndexes[at] = leader;
  }
  const triangles: number[] = [];
  for (let at = 0; at < index.length; at += 3) {
    const a = leaderIndexes[index[at] ?? 0] ?? 0;
    const b = leaderIndexes[index[at + 1] ?? 0] ?? 0;
    const c = leaderIndexes[index[at + 2] ?? 0] ?? 0;
    if (a !== b && b !== c && c !== a) triangles.push(a, b, c);
  }
  return Uint32Array.from(triangles);
}
