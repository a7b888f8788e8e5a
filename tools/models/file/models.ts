import { Quaternion } from 'three';
import type { Character } from '../body/character.ts';
import { classicClips, getLimbRotation } from '../motion/classicMotion.ts';
import { petClips } from '../motion/petMotion.ts';
import { getStudioWeights } from '../people/studio/studioBody.ts';
import type { Pet } from '../pets/legs.ts';
import type { Model } from './model.ts';
import { type Rig, rigCharacter } from './rig.ts';
import { addHemJoints, getBoneParents, getPersonWeights, type Hem, PERSON_BONES } from './weights.ts';

/** Maximum error when models are simplified, in metres. The visible difference is much smaller. */
const MAX_PERSON_ERROR = 0.0044;
const MAX_PET_ERROR = 0.0008;
/** Heights where the clothes of studio people are cut, in metres. */
const CUT_HEIGHTS = [0.365, 0.625, 0.969];

const getPartName = (bone: string) =>
  /Foot$/.test(bone)
    ? 'Feet'
    : /hips|Leg$/.test(bone)
      ? 'Legs'
      : /neck|head|Hair/.test(bone)
        ? 'Head'
        : 'Body';

/** Converts `leftUpperArm` to `UpperArmL`, the form used in these files. */
const getClassicName = (bone: string) => {
  const [, side, part] = /^(left|right)(\w+)$/.exec(bone) ?? [];
  if (!side || !part) return bone.replace(/^./, first => first.toUpperCase());
  return (part === 'Hand' ? 'Wrist' : part) + (side === 'left' ? 'L' : 'R');
};

/** All tops hang from the same hinges, so that each one fits the bones of all others. */
const CLASSIC_HEMS: Readonly<Record<string, Hem>> = {
  masculine: { hinge: [0.98, 0.16], end: [0.71, 0.162] },
  feminine: { hinge: [1.07, 0.152], end: [0.76, 0.157] },
};

/** Creates a person whose head, top, trousers and shoes can be exchanged with those of others. */
export function classicModel(bare: Character): Model {
  const character = addHemJoints(bare, CLASSIC_HEMS[bare.name.replace(/-.*/, '')]);
  const { joints, name } = character;
  const isBase = name === 'masculine-casual-2' || name === 'feminine-casual';
  return {
    ...rigCharacter({
      character,
      boneParents: getBoneParents(joints),
      getBoneName: getClassicName,
      getRestRotation: getLimbRotation(joints),
      getWeights: (bone, at) => getPersonWeights(joints, bone, at),
      getMeshName: piece => `${name}_${getPartName(piece.bone)}`,
      armature: 'CharacterArmature',
      canBlink: true,
      simplification: { error: MAX_PERSON_ERROR },
    }),
    ...(isBase && { clips: classicClips(joints) }),
  };
}

/** Converts `leftUpperArm` to `J_Bip_L_UpperArm`, the form used in these files. */
const getAvatarName = (bone: string) => {
  const [, side = 'C', part = bone] = /^(left|right)(\w+)$/.exec(bone) ?? [];
  return `J_Bip_${side[0]?.toUpperCase()}_${part.replace(/^./, first => first.toUpperCase())}`;
};

/** Creates a person as a VRM 0 avatar, which faces -z. The client finds its bones by their names and moves them. */
function createAvatar(
  character: Character,
  { isCutLater, ...rig }: Pick<Rig, 'boneParents' | 'getWeights'> & { readonly isCutLater?: boolean },
): Model {
  const model = rigCharacter({
    ...rig,
    character,
    getBoneName: getAvatarName,
    getMeshName: piece => `${character.name}_${piece.paint.name}_${piece.paint.color.slice(1)}`,
    armature: 'Root',
    facesBack: true,
    canBlink: true,
    simplification: { error: MAX_PERSON_ERROR, ...(isCutLater && { edges: CUT_HEIGHTS }) },
  });
  const binds = model.meshes.flatMap(({ surfaces }, mesh) =>
    surfaces.some(({ blinkOffsets }) => blinkOffsets) ? [{ mesh, index: 0, weight: 100 }] : [],
  );
  const humanBones = Object.keys(PERSON_BONES).map(bone => ({
    bone,
    node: model.nodes.findIndex(({ name }) => name === getAvatarName(bone)),
  }));
  const VRM = {
    specVersion: '0.0',
    humanoid: { humanBones },
    blendShapeMaster: { blendShapeGroups: [{ name: 'Blink', presetName: 'blink', binds }] },
  };
  return { ...model, extensions: { VRM }, ...(isCutLater && { exactNormals: true }) };
}

/** Creates a person whose clothes are cut and reshaped after loading. */
export const studioModel = (character: Character): Model =>
  createAvatar(character, {
    boneParents: { ...PERSON_BONES, hoodString: 'chest' },
    getWeights: (bone, at) =>
      bone === 'body' ? getStudioWeights(character.joints, at) : getPersonWeights(character.joints, bone, at),
    isCutLater: true,
  });

/** Creates a pet. Clips move it, and the client folds its legs when it rests. */
export function petModel(pet: Pet): Model {
  return {
    ...rigCharacter({
      character: pet.character,
      boneParents: pet.boneParents,
      getWeights: bone => [[bone, 1]],
      getMeshName: () => `${pet.character.name}_Coat`,
      armature: 'PetArmature',
      simplification: { error: MAX_PET_ERROR },
      // The client turns the cat, and only the cat, back by a quarter turn.
      ...(pet.character.name === 'cat' && {
        armatureRotation: new Quaternion(0, Math.SQRT1_2, 0, Math.SQRT1_2),
      }),
    }),
    clips: petClips(pet),
  };
}

/** Creates a person who always wears the same clothes. */
export function stylizedModel(bare: Character): Model {
  const character = addHemJoints(bare);
  const { joints } = character;
  return createAvatar(character, {
    boneParents: getBoneParents(joints),
    getWeights: (bone, at) => getPersonWeights(joints, bone, at),
  });
}
