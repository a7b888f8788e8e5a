/*
 * Builds a character by dressing a copy of a base model. `buildStudioCharacter` describes the
 * wearer in a `Fitting` and passes `tailor` to `prepareFittedAvatar`. `tailor` adds palms and
 * skirt hinges, moves the joints to the wanted proportions, makes one skeleton from them, and then
 * swaps the skinned meshes, except eyes and details, for cut shapes bound to that skeleton. The
 * shapes come from the cache behind `studioShapeSteps`, which `studioSteps` can fill in advance
 * with an equal fitting.
 */
import {
  DoubleSide,
  type Material,
  MeshStandardMaterial,
  Object3D,
  Skeleton,
  SkinnedMesh,
  Vector3,
} from 'three';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { getBones, getMaterials, getMeshes, getNodes } from '#scene/models.ts';
import { type AttachFrames, getHeadFrames, getTorsoFrame } from '../accessories/attachFrames.ts';
import type { Dress } from '../accessories/dress.ts';
import { type ModelCopy, prepareFittedAvatar } from '../avatars/fittedAvatar.ts';
import { findHumanoidNodes } from '../avatars/vrmRig.ts';
import { type BaseModels, getBaseModel } from '../body/baseModels.ts';
import type { CharacterBody } from '../body/characterBody.ts';
import { PALM_NAME } from '../body/motion/holding.ts';
import type { MotionStyles } from '../body/motion/motionStyles.ts';
import { setWorldPosition } from '../body/motion/turnBones.ts';
import {
  createSkirtHinge,
  type Fitting,
  getGarmentStyles,
  getStudioSlot,
  hairGrowth,
  SKIRT_BONES,
  type StudioSlot,
} from './garments.ts';
import { addJacketPattern } from './jacketPattern.ts';
import { getLandmarks, shapeStudioBody } from './studioBody.ts';
import { studioShapeSteps } from './studioShapes.ts';

/** The models that all clothes are cut from. */
export const STUDIO_BASES = { male: 'avatars/studio-male', female: 'avatars/studio-female' } as const;

/**
 * Returns where items are attached. These heads are all alike, except that taller bodies have larger
 * ones. Hats go over the hair.
 */
const createFrames = (scale: number, isFeminine: boolean): AttachFrames =>
  getHeadFrames({
    middle: 0.082 * scale,
    radius: 0.128 * scale,
    behind: 0.034 * scale,
    cover: 1.17 * hairGrowth(isFeminine),
    apart: 0.336,
    eyes: -0.17,
    back: getTorsoFrame({ radius: 0.175 * scale, high: 1.35, collar: 0.085 * scale }),
  });

/** Distance from the wrist to the palm. These hands are long, and hold things there. */
const PALM = 0.05;
function addPalm(hand: Object3D | undefined): void {
  if (!hand) return;
  const palm = new Object3D();
  palm.name = PALM_NAME;
  // `hand.position` is the offset from the parent joint, so the palm continues in the direction of
  // the forearm: an offset of (0.2, 0, 0) becomes (0.05, 0, 0).
  palm.position.copy(hand.position).setLength(PALM);
  hand.add(palm);
}

const getBases = (models: BaseModels) => ({
  male: getBaseModel(models, STUDIO_BASES.male),
  female: getBaseModel(models, STUDIO_BASES.female),
});

/**
 * Measures the landmarks on the base model, not on the copy being dressed, so `studioSteps` and
 * `buildStudioCharacter` get the same values.
 */
function createFitting(models: BaseModels, appearance: CharacterAppearance): Fitting {
  const { male, female } = getBases(models);
  const isFeminine = appearance.body === 'feminine';
  const base = isFeminine ? female : male;
  return {
    male: male.scene,
    female: female.scene,
    wearer: base.scene,
    isFeminine,
    body: getLandmarks(findHumanoidNodes(base, getNodes(base.scene), base.parser.associations)),
    styles: getGarmentStyles(appearance),
  };
}

/** Returns functions that do the slow part of building this character in advance, each too short to notice while typing. */
export const studioSteps = (models: BaseModels, appearance: CharacterAppearance): (() => unknown)[] =>
  studioShapeSteps(createFitting(models, appearance), appearance);

type StudioOptions = {
  readonly models: BaseModels;
  readonly appearance: CharacterAppearance;
  /**
   * How the character moves. Renamed to `motion` below, because `fitting.styles` names the
   * garments.
   */
  readonly styles: MotionStyles;
  readonly dress: Dress;
};

export function buildStudioCharacter({
  models,
  appearance,
  styles: motion,
  dress,
}: StudioOptions): CharacterBody {
  const { male, female } = getBases(models);
  const fitting = createFitting(models, appearance);
  const { styles, isFeminine, body } = fitting;
  // Set by `tailor`, and read by `dress` for its scale.
  let fitted: Object3D | null = null;

  function tailor({ model, bones }: ModelCopy): void {
    fitted = model;
    for (const side of ['left', 'right']) addPalm(bones.get(`${side}Hand`));
    // Copied, because hinges are added to it. They must follow the model's own bones, in the order
    // of `SKIRT_BONES`: `studioShapeSteps` lists the bone names that way, and skin indices are
    // positions in this list.
    const skeletonBones = [...(getSkinnedMeshes(model)[0]?.skeleton.bones ?? [])];
    if (styles.bottom === 'Skirt')
      for (const hinge of SKIRT_BONES) {
        const thigh = bones.get(hinge.side === 'L' ? 'leftUpperLeg' : 'rightUpperLeg');
        if (!thigh?.parent) throw new Error(`Anime skirt is missing its ${hinge.side} thigh anchor.`);
        const bone = createSkirtHinge(hinge, thigh, body);
        // Added beside the thigh, not under it, so the hinge doesn't inherit the thigh's rotation.
        thigh.parent.add(bone);
        skeletonBones.push(bone);
      }
    // Must come before `new Skeleton`, which takes the joints' current positions as the rest pose.
    // The cut geometries are bent by the same function, so joints and cloth stay together.
    shapeBones(model, at => shapeStudioBody(at, body, appearance));
    const skeleton = new Skeleton(skeletonBones);

    const createMaterial = (source: Material, slot: StudioSlot) => {
      const material = slotMaterial(source, slot, appearance);
      if (slot === 'top' && styles.top === 'Jacket') addJacketPattern(material, body.hips);
      return material;
    };
    // Keep the face. All other meshes are replaced by geometries that were cut to fit.
    for (const mesh of getSkinnedMeshes(model)) {
      const slot = getStudioSlot(mesh);
      const [source] = getMaterials(mesh);
      mesh.skeleton.dispose();
      if (source && (slot === 'eyes' || slot === 'detail')) {
        mesh.material = createMaterial(source, slot);
        mesh.bind(skeleton, mesh.matrixWorld);
      } else mesh.removeFromParent();
    }
    // Geometries may be shared with other characters through the cache, so only the materials are
    // made for each character.
    for (const { slot, source, geometry } of studioShapeSteps(fitting, appearance).flatMap(make => make())) {
      const [material] = getMaterials(source);
      if (!material) continue;
      const mesh = new SkinnedMesh(geometry, createMaterial(material, slot));
      model.add(mesh);
      // Without a matrix, `bind` first updates the world matrix of the new mesh, which hasn't been
      // computed yet.
      mesh.bind(skeleton);
    }
  }

  return prepareFittedAvatar({
    file: isFeminine ? female : male,
    height: appearance.height / 100,
    tailor,
    styles: motion,
    dress: worn => dress({ ...worn, frames: createFrames(fitted?.scale.x ?? 1, isFeminine) }),
  });
}

const getSkinnedMeshes = (model: Object3D): SkinnedMesh[] =>
  getMeshes(model).flatMap(mesh => (mesh instanceof SkinnedMesh ? [mesh] : []));

/** Moves each joint to the position that `shape` returns. */
function shapeBones(model: Object3D, shape: (at: Vector3) => Vector3): void {
  model.updateMatrixWorld(true);
  // All targets are computed before any joint moves, because moving a joint carries its children
  // along, and they would then be shaped from a shifted position.
  const places = getBones(model).map(bone => ({ bone, place: shape(bone.getWorldPosition(new Vector3())) }));
  for (const { bone, place } of places) setWorldPosition(bone, place);
  // `new Skeleton` reads these matrices.
  model.updateMatrixWorld(true);
}

/**
 * Clones the material, so that colouring one character leaves the base model and others unchanged.
 * Details and materials of other types keep their own colours.
 */
function slotMaterial(source: Material, slot: StudioSlot, appearance: CharacterAppearance): Material {
  const material = source.clone();
  if (slot === 'detail' || !(material instanceof MeshStandardMaterial)) return material;
  const colors = {
    skin: appearance.skinColor,
    hair: appearance.hairColor,
    eyes: appearance.eyeColor,
    top: appearance.topColor,
    bottom: appearance.bottomColor,
    shoes: appearance.shoeColor,
  };
  material.color.set(colors[slot]);
  if (slot === 'skin') material.color.multiplyScalar(1.08);
  // The inside of sleeves, hems and boots is visible.
  if (slot === 'top' || slot === 'bottom' || slot === 'shoes') material.side = DoubleSide;
  return material;
}
