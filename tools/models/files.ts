import type { Figure } from './body.ts';
import { classicClips, limbTurn } from './classicMotion.ts';
import type { Model } from './glb.ts';
import { PERSON, rigged, sharesOfPerson } from './rig.ts';

/** Which of the four parts that change places a bone belongs to. */
const partOf = (bone: string) =>
  /Foot$/.test(bone) ? 'Feet' : /hips|Leg$/.test(bone) ? 'Legs' : /neck|head/.test(bone) ? 'Head' : 'Body';

/** `leftUpperArm` is called `UpperArmL` in these files. */
const classicName = (bone: string) => {
  const [, side, part] = /^(left|right)(\w+)$/.exec(bone) ?? [];
  if (!side || !part) return bone.replace(/^./, first => first.toUpperCase());
  return (part === 'Hand' ? 'Wrist' : part) + (side === 'left' ? 'L' : 'R');
};

/** Somebody whose head, top, trousers and shoes change places with others'. */
export function classicModel(figure: Figure): Model {
  const { joints, name } = figure;
  const isBase = name === 'masculine-casual-2' || name === 'feminine-casual';
  return {
    ...rigged({
      figure,
      family: PERSON,
      nameOf: classicName,
      turnOf: limbTurn(joints),
      shares: (bone, at) => sharesOfPerson(joints, bone, at),
      meshOf: piece => `${name}_${partOf(piece.bone)}`,
      armature: 'CharacterArmature',
    }),
    ...(isBase && { clips: classicClips(joints) }),
  };
}
