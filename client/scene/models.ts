import { Bone, type Material, Mesh, type Object3D, type Skeleton, SkinnedMesh, Texture } from 'three';
import { type GLTF, GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { clone } from 'three/addons/utils/SkeletonUtils.js';
import { withTimeout } from '#core/async.ts';

/** Timeout for loading a model, long enough for a slow phone. After that, a fallback is shown. */
const LOAD_MS = 60_000;

/** Loads a model that ships with the page. `path` is relative to `lounge/`, without the extension. */
export const loadModel = (path: string): Promise<GLTF> =>
  withTimeout(LOAD_MS, new GLTFLoader().loadAsync(`./lounge/${path}.glb`));

/** Returns a model and all its descendants. Copies of a model have the same order. */
export function getNodes(root: Object3D): Object3D[] {
  const nodes: Object3D[] = [];
  root.traverse(node => nodes.push(node));
  return nodes;
}

export const getMeshes = (root: Object3D): Mesh[] => getNodes(root).filter(node => node instanceof Mesh);
export const getBones = (root: Object3D): Bone[] => getNodes(root).filter(node => node instanceof Bone);

export const getMaterials = (mesh: Mesh): readonly Material[] => [mesh.material].flat();

/** Copies a material, including the changes to its shader, which `clone` leaves out. */
export function copyMaterial<Kind extends Material>(material: Kind): Kind {
  const copy = material.clone();
  copy.onBeforeCompile = material.onBeforeCompile;
  copy.customProgramCacheKey = material.customProgramCacheKey;
  return copy;
}

/** Copies a model together with its skeleton, which all meshes of the copy share. */
export function cloneWithBones(model: Object3D): Object3D {
  const copy = clone(model);
  let skeleton: Skeleton | undefined;
  for (const mesh of getMeshes(copy)) {
    if (!(mesh instanceof SkinnedMesh)) continue;
    skeleton ??= mesh.skeleton;
    mesh.skeleton = skeleton;
  }
  return copy;
}

/**
 * Replaces a model's materials with the copies that `copyOf` returns. Materials for which it returns null stay. The
 * caller disposes the copies.
 */
export function ownMaterials(model: Object3D, copyOf: (material: Material) => Material | null): Material[] {
  const meshes = getMeshes(model);
  const copies = new Map(
    [...new Set(meshes.flatMap(getMaterials))].flatMap(material => {
      const copy = copyOf(material);
      return copy ? [[material, copy]] : [];
    }),
  );
  const getCopy = (material: Material) => copies.get(material) ?? material;
  for (const mesh of meshes)
    mesh.material = Array.isArray(mesh.material) ? mesh.material.map(getCopy) : getCopy(mesh.material);
  return [...copies.values()];
}

export function disposeModels(roots: readonly Object3D[]): void {
  const held = new Set<{ dispose(): void }>();
  for (const mesh of roots.flatMap(getMeshes)) {
    held.add(mesh.geometry);
    if (mesh instanceof SkinnedMesh) held.add(mesh.skeleton);
    for (const material of getMaterials(mesh)) {
      held.add(material);
      for (const value of Object.values(material)) if (value instanceof Texture) held.add(value);
    }
  }
  for (const thing of held) thing.dispose();
}
