import { Bone, type Material, MeshStandardMaterial, type Object3D, Skeleton, SkinnedMesh } from 'three';
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js';
import { clone as cloneSkinned } from 'three/addons/utils/SkeletonUtils.js';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { CLASSIC_OUTFITS } from '#rules/appearance/bodies.ts';
import { bonesIn, meshesIn } from '#scene/models.ts';

export type ClassicModels = ReadonlyMap<string, GLTF>;

type ClassicFigure = {
  readonly model: Object3D;
  readonly clips: GLTF['animations'];
  readonly bone: (name: string) => Bone;
  readonly dispose: () => void;
};

const SLOTS = [
  { part: 'Head', outfit: 'head', color: 'hairColor' },
  { part: 'Body', outfit: 'top', color: 'topColor' },
  { part: 'Legs', outfit: 'bottom', color: 'bottomColor' },
  { part: 'Feet', outfit: 'shoes', color: 'shoeColor' },
] as const;

/** Materials of these names are a shade of the colour that was chosen. */
const SHADES: readonly string[] = ['Skin_Darker', 'Red_Dark'];
const SHADE = 0.82;

function armatureOf(model: Object3D): Object3D {
  const armature = model.getObjectByName('CharacterArmature');
  if (!armature) throw new Error('Missing CharacterArmature.');
  return armature;
}

/** Puts a figure together: the skeleton of the body's first outfit, with parts and colours as chosen. */
export function assembleClassic(models: ClassicModels, appearance: CharacterAppearance): ClassicFigure {
  const outfits = CLASSIC_OUTFITS[appearance.body];
  const modelOf = (file: string) => {
    const model = models.get(file);
    if (!model) throw new Error(`Missing character model: ${file}`);
    return model;
  };
  const base = modelOf(outfits[0].file);
  const model = cloneSkinned(base.scene);
  const armature = armatureOf(model);
  armature.remove(...armature.children.filter(child => !(child instanceof Bone)));

  const bones = new Map(bonesIn(model).map(node => [node.name, node]));
  const bone = (name: string) => {
    const found = bones.get(name);
    if (!found) throw new Error(`Missing character bone: ${name}`);
    return found;
  };

  const owned: (Material | Skeleton)[] = [];
  for (const { part, outfit: slot, color } of SLOTS) {
    const outfit = outfits[appearance[slot]] ?? outfits[0];
    const source = armatureOf(modelOf(outfit.file).scene).children.find(child =>
      child.name.endsWith(`_${part}`),
    );
    if (!source) throw new Error(`Missing character part: ${outfit.file}_${part}`);
    const piece = source.clone();

    const skeletons = new Map<Skeleton, Skeleton>();
    const ownSkeleton = (shared: Skeleton) => {
      const inverses = shared.boneInverses.map(inverse => inverse.clone());
      const own = new Skeleton(
        shared.bones.map(({ name }) => bone(name)),
        inverses,
      );
      owned.push(own);
      skeletons.set(shared, own);
      return own;
    };
    const paint = painter({
      skin: appearance.skinColor,
      chosen: appearance[color],
      takesChosen: part === 'Head' ? name => outfit.hairMaterials.some(hair => hair === name) : firstName(),
    });
    for (const mesh of meshesIn(piece)) {
      if (mesh instanceof SkinnedMesh)
        mesh.bind(skeletons.get(mesh.skeleton) ?? ownSkeleton(mesh.skeleton), mesh.bindMatrix);
      if (mesh.material instanceof MeshStandardMaterial) {
        mesh.material = paint(mesh.material);
        owned.push(mesh.material);
      }
      mesh.castShadow = true;
      mesh.receiveShadow = true;
      // Its bounds are those of the pose it was modelled in.
      mesh.frustumCulled = false;
    }
    armature.add(piece);
  }
  const dispose = () => {
    for (const thing of owned) thing.dispose();
  };
  return { model, clips: base.animations, bone, dispose };
}

/** True for the first name asked about, which is a garment's main cloth, and again for that name. */
function firstName(): (name: string) => boolean {
  let first: string | undefined;
  return name => {
    first ??= name;
    return name === first;
  };
}

type Paints = {
  readonly skin: string;
  readonly chosen: string;
  readonly takesChosen: (material: string) => boolean;
};

const painter =
  ({ skin, chosen, takesChosen }: Paints) =>
  (shared: MeshStandardMaterial): MeshStandardMaterial => {
    const own = shared.clone();
    const color = own.name.startsWith('Skin') ? skin : takesChosen(own.name) ? chosen : null;
    if (color) own.color.set(color).multiplyScalar(SHADES.includes(own.name) ? SHADE : 1);
    own.roughness = 0.86;
    own.metalness = 0;
    return own;
  };
