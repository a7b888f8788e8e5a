import { BufferAttribute, BufferGeometry, type Color, Matrix3, Matrix4, type Mesh, Vector3 } from 'three';

const countVertices = ({ geometry }: Mesh) => geometry.getAttribute('position')?.count ?? 0;
const getIndexCount = (mesh: Mesh) => mesh.geometry.index?.count ?? countVertices(mesh);

type SurfaceOptions = {
  /** Returns new texture coordinates for a mesh. By default, the mesh keeps its own. */
  readonly uvsOf?: ((mesh: Mesh) => Float32Array) | undefined;
  /** Returns the colour of a mesh, which becomes its vertex colour. This allows merging meshes of different colours. */
  readonly colorOf?: ((mesh: Mesh) => Color) | undefined;
};

/**
 * Merges meshes at their current positions into one geometry, relative to `frame`. Returns null if
 * there is nothing to merge.
 */
export function mergeMeshes(
  meshes: readonly Mesh[],
  frame: Matrix4,
  { uvsOf, colorOf }: SurfaceOptions = {},
): BufferGeometry | null {
  const corners = meshes.reduce((sum, mesh) => sum + countVertices(mesh), 0);
  if (corners === 0) return null;
  const positions = new Float32Array(3 * corners);
  const normals = new Float32Array(3 * corners);
  const uvs = new Float32Array(2 * corners);
  // Meshes without vertex colours become white.
  const isColored = colorOf !== undefined || meshes.some(mesh => mesh.geometry.hasAttribute('color'));
  const colors = isColored ? new Float32Array(3 * corners).fill(1) : null;
  const index = new Uint32Array(meshes.reduce((sum, mesh) => sum + getIndexCount(mesh), 0));

  const toFrame = frame.clone().invert();
  const matrix = new Matrix4();
  const turn = new Matrix3();
  const at = new Vector3();
  let first = 0;
  let filled = 0;
  for (const mesh of meshes) {
    const { geometry } = mesh;
    const count = countVertices(mesh);
    const { position, normal, uv, color } = geometry.attributes;
    const own = colorOf?.(mesh);
    matrix.multiplyMatrices(toFrame, mesh.matrixWorld);
    turn.getNormalMatrix(matrix);
    for (let corner = 0; corner < count; corner++) {
      const to = first + corner;
      if (position)
        at.fromBufferAttribute(position, corner)
          .applyMatrix4(matrix)
          .toArray(positions, 3 * to);
      if (normal)
        at.fromBufferAttribute(normal, corner)
          .applyNormalMatrix(turn)
          .toArray(normals, 3 * to);
      if (uv && !uvsOf) {
        uvs[2 * to] = uv.getX(corner);
        uvs[2 * to + 1] = uv.getY(corner);
      }
      if (own && colors) own.toArray(colors, 3 * to);
      else if (color && colors) at.fromBufferAttribute(color, corner).toArray(colors, 3 * to);
    }
    if (uvsOf) uvs.set(uvsOf(mesh), 2 * first);
    // Mirroring reverses the winding order of the triangles, so read the indices backwards.
    const last = matrix.determinant() < 0 ? getIndexCount(mesh) - 1 : 0;
    for (let entry = 0; entry < getIndexCount(mesh); entry++) {
      const from = last ? last - entry : entry;
      index[filled + entry] = first + (geometry.index?.getX(from) ?? from);
    }
    first += count;
    filled += getIndexCount(mesh);
  }
  const merged = new BufferGeometry();
  merged.setAttribute('position', new BufferAttribute(positions, 3));
  merged.setAttribute('normal', new BufferAttribute(normals, 3));
  merged.setAttribute('uv', new BufferAttribute(uvs, 2));
  if (colors) merged.setAttribute('color', new BufferAttribute(colors, 3));
  return merged.setIndex(new BufferAttribute(index, 1));
}
