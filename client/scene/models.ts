import { Bone, type Material, Mesh, type Object3D, type Skeleton, SkinnedMesh, Texture } from 'three';
import { type GLTF, GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { clone } from 'three/addons/utils/SkeletonUtils.js';
import { within } from '#core/async.ts';

/** Long enough for a slow phone. After it, something else is shown. */
const LOAD_MS = 60_000;

/** A model that ships with the page; `path` is the one below `lounge/`, without its ending. */
export const loadModel = (path: string): Promise<GLTF> =>
  within(LOAD_MS, new GLTFLoader().loadAsync(`./lounge/${path}.glb`));

/** In an order that a model shares with its copies. */
export function nodesIn(root: Object3D): Object3D[] {
  const nodes: Object3D[] = [];
  root.traverse(node => nodes.push(node));
  return nodes;
}

export const meshesIn = (root: Object3D): Mesh[] => nodesIn(root).filter(node => node instanceof Mesh);
export const bonesIn = (root: Object3D): Bone[] => nodesIn(root).filter(node => node instanceof Bone);

export const materialsOf = (mesh: Mesh): readonly Material[] => [mesh.material].flat();

/** A copy with whatever was added to the shader: copies leave that behind. */
export function copyMaterial<Kind extends Material>(material: Kind): Kind {
  const copy = material.clone();
  copy.onBeforeCompile = material.onBeforeCompile;
  copy.customProgramCacheKey = material.customProgramCacheKey;
  return copy;
}

/** A copy with bones of its own, all of whose meshes follow the same ones. */
export function cloneWithBones(model: Object3D): Object3D {
  const copy = clone(model);
  let skeleton: Skeleton | undefined;
  for (const mesh of meshesIn(copy)) {
    if (!(mesh instanceof SkinnedMesh)) continue;
    skeleton ??= mesh.skeleton;
    mesh.skeleton = skeleton;
  }
  return copy;
}

/** Gives a model its own copies of materials, where `copyOf` makes one. The caller disposes them. */
export function ownMaterials(model: Object3D, copyOf: (material: Material) => Material | null): Material[] {
  const meshes = meshesIn(model);
  const copies = new Map(
    [...new Set(meshes.flatMap(materialsOf))].flatMap(material => {
      const copy = copyOf(material);
      return copy ? [[material, copy]] : [];
    }),
  );
  const ownOf = (material: Material) => copies.get(material) ?? material;
  for (const mesh of meshes)
    mesh.material = Array.isArray(mesh.material) ? mesh.material.map(ownOf) : ownOf(mesh.material);
  return [...copies.values()];
}

/** Frees everything that models hold on the graphics card. */
export function disposeModels(roots: readonly Object3D[]): void {
  const held = new Set<{ dispose(): void }>();
  for (const mesh of roots.flatMap(meshesIn)) {
    held.add(mesh.geometry);
    if (mesh instanceof SkinnedMesh) held.add(mesh.skeleton);
    for (const material of materialsOf(mesh)) {
      held.add(material);
      for (const value of Object.values(material)) if (value instanceof Texture) held.add(value);
    }
  }
  for (const thing of held) thing.dispose();
}
