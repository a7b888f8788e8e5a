import {
  Box3,
  BufferAttribute,
  BufferGeometry,
  type Mesh,
  MeshDepthMaterial,
  MeshStandardMaterial,
  type Object3D,
  SkinnedMesh,
  Sphere,
  Vector3,
} from 'three';
import { groupBy } from '#rules/groupBy.ts';
import { copyMaterial, getMaterials, getMeshes } from '#scene/models.ts';
import { copyValues, getPlainShape, type PlainShape } from './plainShape.ts';

/**
 * Cell size for simplifying the mesh that casts the shadow, as a fraction of the body's height. Vertices of the same bone
 * are merged within a cell.
 */
const SHADOW_CELL = 0.04;
/** No pose moves any part of a body further from its middle than this fraction of its height. */
const REACH = 0.85;

type Options = {
  /** Replaces the roughness of all materials. */
  readonly roughness?: number;
  /** The morph that closes the eyes, if the mesh has one. */
  readonly getClosingMorph?: (mesh: SkinnedMesh) => number | undefined;
  /** True for materials that can be recoloured later. They keep their own colour and name. */
  readonly isTinted?: (material: string) => boolean;
};

type Joined = {
  readonly meshes: readonly SkinnedMesh<BufferGeometry, MeshStandardMaterial>[];
  /** Bounding box of the model at rest, in the model's own units. */
  readonly box: Box3;
};

type Part = {
  readonly mesh: SkinnedMesh;
  readonly material: MeshStandardMaterial;
  readonly closing: number | undefined;
  readonly isTinted: boolean;
};

const isGlossy = ({ roughness }: MeshStandardMaterial) => roughness < 0.5;

/** Key for parts that can be drawn together: they differ only in their colours. */
const getDrawKey = ({ material, closing, isTinted }: Part): string =>
  [
    closing !== undefined,
    material.opacity,
    material.emissive.getHex(),
    material.side,
    isGlossy(material),
    isTinted && material.name,
    material.customProgramCacheKey(),
  ].join();

/** A mesh that casts its shadow with a simplified copy of its triangles, which are faster to draw. */
class BodyMesh extends SkinnedMesh<BufferGeometry, MeshStandardMaterial> {
  /**
   * Each body needs its own depth material. With the default one, which all shadows share, the renderer would switch
   * shaders between objects with and without bones.
   */
  override customDepthMaterial = new MeshDepthMaterial();

  override onBeforeShadow(...[, , , , { drawRange }]: Parameters<SkinnedMesh['onBeforeShadow']>): void {
    drawRange.start = drawRange.count;
    drawRange.count = Infinity;
  }
  override onAfterShadow(...[, , , , { drawRange }]: Parameters<SkinnedMesh['onAfterShadow']>): void {
    drawRange.count = drawRange.start;
    drawRange.start = 0;
  }
}

/** Does the slow part of joining a mesh in advance, for bodies of about this height. */
export function prepareToJoin({ geometry, morphTargetInfluences }: Mesh, height: number): void {
  getPlainShape(geometry, morphTargetInfluences ? 0 : SHADOW_CELL * height);
}

/**
 * Joins a body into as few meshes as possible, on one skeleton. Material colours become vertex colours. The original meshes
 * are removed from the model. The caller disposes the new ones, with their geometries and materials.
 */
export function joinMeshes(model: Object3D, { roughness, getClosingMorph, isTinted }: Options): Joined {
  const parts = getMeshes(model).flatMap((mesh): Part[] => {
    const [material] = getMaterials(mesh);
    if (!(mesh instanceof SkinnedMesh && material instanceof MeshStandardMaterial)) return [];
    material.roughness = roughness ?? material.roughness;
    return [
      { mesh, material, closing: getClosingMorph?.(mesh), isTinted: isTinted?.(material.name) ?? false },
    ];
  });
  const box = new Box3();
  for (const { mesh } of parts) {
    if (!mesh.geometry.boundingBox) mesh.geometry.computeBoundingBox();
    box.union(mesh.geometry.boundingBox ?? box);
  }
  const height = box.max.y - box.min.y;
  const reach = new Sphere(box.getCenter(new Vector3()), REACH * height);
  const skeleton = parts[0]?.mesh.skeleton;
  const meshes = [...groupBy(parts, getDrawKey).values()].map(group => {
    const [{ mesh: like, material, closing, isTinted }] = group;
    // No shadows from eyes, cheeks and bells: they would fall on the surface right behind them.
    const castsShadow = closing === undefined && !material.transparent && !isGlossy(material);
    const joined = new BodyMesh(
      joinGeometries(group, castsShadow ? SHADOW_CELL * height : 0),
      copyMaterial(material),
    );
    if (!isTinted) joined.material.color.set('#ffffff');
    joined.material.vertexColors = true;
    joined.name = like.name;
    joined.boundingSphere = reach;
    joined.receiveShadow = like.receiveShadow;
    joined.castShadow = castsShadow;
    like.parent?.add(joined);
    joined.bind(skeleton ?? like.skeleton, like.bindMatrix);
    for (const { mesh } of group) mesh.removeFromParent();
    return joined;
  });
  return { meshes, box };
}

/** Joins the geometries of parts. The simplified triangles for the shadow come last, and only the shadow draws them. */
function joinGeometries(parts: readonly Part[], shadowCell: number): BufferGeometry {
  const shaped = parts.map(part => ({ ...part, shape: getPlainShape(part.mesh.geometry, shadowCell) }));
  const sum = (count: (shape: PlainShape) => number) =>
    shaped.reduce((total, { shape }) => total + count(shape), 0);
  const vertexCount = sum(shape => shape.vertexCount);
  const fine = sum(({ index }) => index.length);
  const position = new Float32Array(3 * vertexCount);
  const normal = new Float32Array(3 * vertexCount);
  const color = new Float32Array(3 * vertexCount);
  const skinIndex = new Uint16Array(4 * vertexCount);
  const skinWeight = new Float32Array(4 * vertexCount);
  const closed = new Float32Array(parts[0]?.closing === undefined ? 0 : 3 * vertexCount);
  const index = new Uint32Array(fine + sum(({ coarse }) => coarse.length));
  let from = 0;
  let fromFine = 0;
  let fromCoarse = fine;
  const addTriangles = (triangles: Uint32Array, at: number) => {
    for (let corner = 0; corner < triangles.length; corner += 1)
      index[at + corner] = from + (triangles[corner] ?? 0);
    return at + triangles.length;
  };
  for (const { mesh, material, closing, isTinted, shape } of shaped) {
    position.set(shape.position, 3 * from);
    normal.set(shape.normal, 3 * from);
    skinIndex.set(shape.skinIndex, 4 * from);
    skinWeight.set(shape.skinWeight, 4 * from);
    if (closing !== undefined)
      closed.set(
        copyValues(
          mesh.geometry.morphAttributes.position?.[closing],
          new Float32Array(3 * shape.vertexCount),
        ),
        3 * from,
      );
    const shades = material.vertexColors ? shape.shades : null;
    const rgb = isTinted ? [1, 1, 1] : material.color.toArray();
    for (let channel = 0; channel < 3 * shape.vertexCount; channel += 1)
      color[3 * from + channel] = (rgb[channel % 3] ?? 0) * (shades?.[channel] ?? 1);
    fromFine = addTriangles(shape.index, fromFine);
    fromCoarse = addTriangles(shape.coarse, fromCoarse);
    from += shape.vertexCount;
  }
  const geometry = new BufferGeometry()
    .setAttribute('position', new BufferAttribute(position, 3))
    .setAttribute('normal', new BufferAttribute(normal, 3))
    .setAttribute('color', new BufferAttribute(color, 3))
    .setAttribute('skinIndex', new BufferAttribute(skinIndex, 4))
    .setAttribute('skinWeight', new BufferAttribute(skinWeight, 4))
    .setIndex(new BufferAttribute(index, 1));
  geometry.setDrawRange(0, fine);
  if (closed.length > 0) {
    geometry.morphAttributes.position = [new BufferAttribute(closed, 3)];
    geometry.morphTargetsRelative = true;
  }
  return geometry;
}
