import { BufferAttribute, type BufferGeometry, Matrix4, type Mesh } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';

/** What merged shapes have: numbers for each corner, and what stands in where a shape has none. */
const ATTRIBUTES = { position: [3, 0], normal: [3, 0], uv: [2, 0], color: [3, 1] } as const;

/** The same attributes and an index for every shape: nothing else can be merged. */
function likeAll(geometry: BufferGeometry, isColored: boolean): BufferGeometry {
  const { count } = geometry.getAttribute('position');
  for (const name of Object.keys(geometry.attributes))
    if (!(name in ATTRIBUTES) || (name === 'color' && !isColored)) geometry.deleteAttribute(name);
  for (const [name, [size, usual]] of Object.entries(ATTRIBUTES))
    if (!geometry.hasAttribute(name) && (name !== 'color' || isColored))
      geometry.setAttribute(name, new BufferAttribute(new Float32Array(count * size).fill(usual), size));
  geometry.morphAttributes = {};
  if (!geometry.index) geometry.setIndex(Array.from({ length: count }, (_, at) => at));
  return geometry;
}

/** One geometry of meshes as they stand in the world, seen from `frame`; null if they cannot be merged. */
export function mergeMeshes(meshes: readonly Mesh[], frame = new Matrix4()): BufferGeometry | null {
  const toFrame = frame.clone().invert();
  const isColored = meshes.some(mesh => mesh.geometry.hasAttribute('color'));
  const copies = meshes.map(mesh => {
    const copy = likeAll(mesh.geometry.clone(), isColored);
    const matrix = toFrame.clone().multiply(mesh.matrixWorld);
    // A mirrored shape shows its inside unless its triangles run the other way.
    if (matrix.determinant() < 0) copy.index?.array.reverse();
    return copy.applyMatrix4(matrix);
  });
  try {
    return copies.length > 0 ? mergeGeometries(copies) : null;
  } finally {
    for (const copy of copies) copy.dispose();
  }
}

/** Meshes by what they have in common. */
export function groupMeshes<Key>(meshes: readonly Mesh[], keyOf: (mesh: Mesh) => Key): Map<Key, Mesh[]> {
  const groups = new Map<Key, Mesh[]>();
  for (const mesh of meshes) {
    const key = keyOf(mesh);
    const group = groups.get(key) ?? [];
    groups.set(key, group);
    group.push(mesh);
  }
  return groups;
}
