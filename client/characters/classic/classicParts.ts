/*
 * Assembles a classic character from the parts of several outfit files. The skeleton and the clips
 * come from the first outfit of the body, and each slot adds a part from its chosen outfit, bound
 * to that one skeleton and painted in the chosen colours. The pieces are then joined into fewer
 * meshes, which belong to the character and are freed with it. The steps that run in advance find
 * their parts in the same way as the assembly, so they prepare the same source meshes.
 */
import { Bone, MeshStandardMaterial, type Object3D, Skeleton, SkinnedMesh } from 'three';
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { CLASSIC_OUTFITS } from '#rules/appearance/bodies.ts';
import { cloneWithBones, getBones, getMeshes } from '#scene/models.ts';
import { type BaseModels, getBaseModel } from '../body/baseModels.ts';
import { USUAL_HEIGHT } from '../body/characterBody.ts';
import { joinMeshes, prepareToJoin } from '../body/meshes/joinMeshes.ts';

type ClassicModel = {
  readonly model: Object3D;
  readonly clips: GLTF['animations'];
  /**
   * Throws if the skeleton has no bone of this name, so callers needn't check the result.
   */
  readonly bone: (name: string) => Bone;
  /** Height of the highest point, in metres. */
  readonly height: number;
  readonly dispose: () => void;
};

/**
 * Ties the ending of a part's node name to the settings for its outfit and colour. For example,
 * the node ending in `_Legs` comes from the outfit at index `bottom`, and is painted in
 * `bottomColor`.
 */
const SLOTS = [
  { part: 'Head', outfit: 'head', color: 'hairColor' },
  { part: 'Body', outfit: 'top', color: 'topColor' },
  { part: 'Legs', outfit: 'bottom', color: 'bottomColor' },
  { part: 'Feet', outfit: 'shoes', color: 'shoeColor' },
] as const;
type Slot = (typeof SLOTS)[number];

/** Materials with these names get a darker shade of the chosen colour. */
const SHADES: readonly string[] = ['Skin_Darker', 'Red_Dark'];
/**
 * Applied to linear colour values under three's default colour management, so white becomes
 * #eaeaea and not 82% of its hex value.
 */
const SHADE = 0.82;

function getArmature(model: Object3D): Object3D {
  const armature = model.getObjectByName('CharacterArmature');
  if (!armature) throw new Error('Missing CharacterArmature.');
  return armature;
}

/** Returns what someone wears in a slot, unchanged from its file. */
function findPart(models: BaseModels, appearance: CharacterAppearance, { part, outfit: slot }: Slot) {
  const outfits = CLASSIC_OUTFITS[appearance.body];
  // An index without an outfit falls back to the first one.
  const outfit = outfits[appearance[slot]] ?? outfits[0];
  const source = getArmature(getBaseModel(models, outfit.file).scene).children.find(child =>
    child.name.endsWith(`_${part}`),
  );
  if (!source) throw new Error(`Missing character part: ${outfit.file}_${part}`);
  return { outfit, source };
}

/** Returns functions that do the slow part of assembling a character in advance, each too short to notice. */
export const classicSteps = (models: BaseModels, appearance: CharacterAppearance): (() => unknown)[] =>
  SLOTS.flatMap(slot => getMeshes(findPart(models, appearance, slot).source)).map(
    mesh => () => prepareToJoin(mesh, USUAL_HEIGHT),
  );

/** Assembles a character: the skeleton of the body's first outfit, with the chosen parts and colours. */
export function assembleClassic(models: BaseModels, appearance: CharacterAppearance): ClassicModel {
  const base = getBaseModel(models, CLASSIC_OUTFITS[appearance.body][0].file);
  const model = cloneWithBones(base.scene);
  const armature = getArmature(model);
  // Removes the parts of the first outfit and leaves the bones, which the chosen parts are bound
  // to below.
  armature.remove(...armature.children.filter(child => !(child instanceof Bone)));

  const bones = new Map(getBones(model).map(node => [node.name, node]));
  const bone = (name: string) => {
    const found = bones.get(name);
    if (!found) throw new Error(`Missing character bone: ${name}`);
    return found;
  };

  let skeleton: Skeleton | undefined;
  for (const slot of SLOTS) {
    const { part, color } = slot;
    const { outfit, source } = findPart(models, appearance, slot);
    // The clone still shares its geometry and materials with the loaded model, so they must be
    // replaced here and never changed.
    const piece = source.clone();
    const paint = createPainter({
      skin: appearance.skinColor,
      chosen: appearance[color],
      takesChosen:
        part === 'Head' ? name => outfit.hairMaterials.some(hair => hair === name) : createFirstNameCheck(),
    });
    for (const mesh of getMeshes(piece)) {
      if (mesh instanceof SkinnedMesh) {
        // The part's skeleton refers to the bones of its own file. Find the bones with the same
        // names in this character.
        const own = mesh.skeleton.bones.map(({ name }) => bone(name));
        skeleton ??= new Skeleton(own, mesh.skeleton.boneInverses);
        // Vertices refer to bones by their index in the skeleton. With another order, they would
        // follow the wrong bones.
        if (own.some((node, at) => node !== skeleton?.bones[at]))
          throw new Error(`The bones of ${outfit.file} stand in another order.`);
        // Without the second argument, `bind` would recalculate the inverse matrices of the shared
        // skeleton from its current pose.
        mesh.bind(skeleton, mesh.bindMatrix);
      }
      if (mesh.material instanceof MeshStandardMaterial) mesh.material = paint(mesh.material);
      mesh.receiveShadow = true;
    }
    armature.add(piece);
  }
  const { meshes, box } = joinMeshes(armature, {
    roughness: 0.86,
    // Names the first morph target, which is also the one that blinking moves on the finished
    // character.
    getClosingMorph: mesh => (mesh.morphTargetInfluences ? 0 : undefined),
  });
  const dispose = () => {
    skeleton?.dispose();
    for (const { geometry, material } of meshes) {
      geometry.dispose();
      material.dispose();
    }
  };
  return { model, clips: base.animations, bone, height: box.max.y, dispose };
}

/**
 * Returns a function that remembers the first name it receives, and returns true for that name only. The first material of
 * a garment is its main cloth.
 */
function createFirstNameCheck(): (name: string) => boolean {
  // Kept per garment, since each slot gets its own function. The names Cloth, Sole, Cloth give
  // true, false, true.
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

const createPainter =
  ({ skin, chosen, takesChosen }: Paints) =>
  (shared: MeshStandardMaterial): MeshStandardMaterial => {
    const own = shared.clone();
    // Skin is tested first, so `takesChosen` never receives a skin material, and a garment's first
    // name is that of its first other material. With null, the material keeps the colour from its
    // file.
    const color = own.name.startsWith('Skin') ? skin : takesChosen(own.name) ? chosen : null;
    if (color) own.color.set(color).multiplyScalar(SHADES.includes(own.name) ? SHADE : 1);
    return own;
  };
