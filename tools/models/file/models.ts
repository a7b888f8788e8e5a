import { Quaternion } from 'three';
import type { Figure } from '../body/figure.ts';
import { classicClips, limbTurn } from '../motion/classicMotion.ts';
import { petClips } from '../motion/petMotion.ts';
import { sharesOfStudio } from '../people/studio/studioBody.ts';
import type { Pet } from '../pets/legs.ts';
import type { Model } from './model.ts';
import { type Rig, rigged } from './rig.ts';
import { familyOf, type Hem, PERSON, sharesOfPerson, withHem } from './shares.ts';

/** Maximum error when models are simplified, in metres. The visible difference is much smaller. */
const PERSON_ERROR = 0.0044;
const PET_ERROR = 0.0008;
/** Heights where the clothes of studio people are cut, in metres. */
const CUTS = [0.365, 0.625, 0.969];

/** Returns which of the four exchangeable parts a bone belongs to. */
const partOf = (bone: string) =>
  /Foot$/.test(bone)
    ? 'Feet'
    : /hips|Leg$/.test(bone)
      ? 'Legs'
      : /neck|head|Hair/.test(bone)
        ? 'Head'
        : 'Body';

/** Converts `leftUpperArm` to `UpperArmL`, the form used in these files. */
const classicName = (bone: string) => {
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
export function classicModel(bare: Figure): Model {
  const figure = withHem(bare, CLASSIC_HEMS[bare.name.replace(/-.*/, '')]);
  const { joints, name } = figure;
  const isBase = name === 'masculine-casual-2' || name === 'feminine-casual';
  return {
    ...rigged({
      figure,
      family: familyOf(joints),
      nameOf: classicName,
      turnOf: limbTurn(joints),
      shares: (bone, at) => sharesOfPerson(joints, bone, at),
      meshOf: piece => `${name}_${partOf(piece.bone)}`,
      armature: 'CharacterArmature',
      blinks: true,
      thinning: { error: PERSON_ERROR },
    }),
    ...(isBase && { clips: classicClips(joints) }),
  };
}

/** Converts `leftUpperArm` to `J_Bip_L_UpperArm`, the form used in these files. */
const avatarName = (bone: string) => {
  const [, side = 'C', part = bone] = /^(left|right)(\w+)$/.exec(bone) ?? [];
  return `J_Bip_${side[0]?.toUpperCase()}_${part.replace(/^./, first => first.toUpperCase())}`;
};

/** Creates a person as a VRM 0 avatar, which faces -z. The client finds its bones by their names and moves them. */
function avatar(
  figure: Figure,
  { exact, ...rig }: Pick<Rig, 'family' | 'shares'> & { readonly exact?: boolean },
): Model {
  const model = rigged({
    ...rig,
    figure,
    nameOf: avatarName,
    meshOf: piece => `${figure.name}_${piece.paint.name}_${piece.paint.color.slice(1)}`,
    armature: 'Root',
    turnedRound: true,
    blinks: true,
    thinning: { error: PERSON_ERROR, ...(exact && { edges: CUTS }) },
  });
  const binds = model.meshes.flatMap(({ surfaces }, mesh) =>
    surfaces.some(({ closing }) => closing) ? [{ mesh, index: 0, weight: 100 }] : [],
  );
  const humanBones = Object.keys(PERSON).map(bone => ({
    bone,
    node: model.nodes.findIndex(({ name }) => name === avatarName(bone)),
  }));
  const VRM = {
    specVersion: '0.0',
    humanoid: { humanBones },
    blendShapeMaster: { blendShapeGroups: [{ name: 'Blink', presetName: 'blink', binds }] },
  };
  return { ...model, extensions: { VRM }, ...(exact && { exact }) };
}

/** Creates a person whose clothes are cut and reshaped after loading. */
export const studioModel = (figure: Figure): Model =>
  avatar(figure, {
    family: { ...PERSON, hoodString: 'chest' },
    shares: (bone, at) =>
      bone === 'body' ? sharesOfStudio(figure.joints, at) : sharesOfPerson(figure.joints, bone, at),
    exact: true,
  });

/** Creates a pet. Clips move it, and the client folds its legs when it rests. */
export function petModel(pet: Pet): Model {
  return {
    ...rigged({
      figure: pet.figure,
      family: pet.family,
      shares: bone => [[bone, 1]],
      meshOf: () => `${pet.figure.name}_Coat`,
      armature: 'PetArmature',
      thinning: { error: PET_ERROR },
      // The client turns the cat, and only the cat, back by a quarter turn.
      ...(pet.figure.name === 'cat' && { armatureTurn: new Quaternion(0, Math.SQRT1_2, 0, Math.SQRT1_2) }),
    }),
    clips: petClips(pet),
  };
}

/** Creates a person who always wears the same clothes. */
export function lookModel(bare: Figure): Model {
  const figure = withHem(bare);
  const { joints } = figure;
  return avatar(figure, {
    family: familyOf(joints),
    shares: (bone, at) => sharesOfPerson(joints, bone, at),
  });
}
