import { Vector3 } from 'three';
import { type Character, getJoint, type Joints } from '../body/character.ts';

/** The parent of each bone. Parents come before their children. */
export type BoneParents = Readonly<Record<string, string | null>>;

const getLimbBones = (side: 'left' | 'right'): BoneParents => ({
  [`${side}UpperArm`]: 'chest',
  [`${side}LowerArm`]: `${side}UpperArm`,
  [`${side}Hand`]: `${side}LowerArm`,
  [`${side}UpperLeg`]: 'hips',
  [`${side}LowerLeg`]: `${side}UpperLeg`,
  [`${side}Foot`]: `${side}LowerLeg`,
});
/** The bones of a person. Limbs end with the hands and feet. */
export const PERSON_BONES: BoneParents = {
  hips: null,
  spine: 'hips',
  chest: 'spine',
  neck: 'chest',
  head: 'neck',
  ...getLimbBones('left'),
  ...getLimbBones('right'),
};

/** How strongly each bone moves a point, from 0 to 1. */
export type BoneWeights = readonly (readonly [bone: string, weight: number])[];
export const mixWeights = (a: BoneWeights, b: BoneWeights, t: number): BoneWeights => [
  ...a.map(([bone, weight]) => [bone, weight * (1 - t)] as const),
  ...b.map(([bone, weight]) => [bone, weight * t] as const),
];
const clamp = (v: number) => Math.max(0, Math.min(1, v));
export const inverseLerp = (from: number, to: number, v: number) => clamp((v - from) / (to - from));
export const smoothstep = (from: number, to: number, v: number) => {
  const t = inverseLerp(from, to, v);
  return t * t * (3 - 2 * t);
};

/** Prefix of a bone's name for pieces that don't bend, such as a flower pot. They move with this bone alone. */
const STIFF = 'stiff ';

/**
 * The cloth around the legs hangs from four hinges. The client swings each one as far as a leg
 * pushes the cloth from inside.
 */
const HEM_SIDES = ['left', 'right'].flatMap(side => [`${side}FrontHem`, `${side}BackHem`]);
/**
 * Returns the bones of a person, with those for tied hair and for everything that hangs from the hips, such as cloth and
 * tails. Bones called `…End` mark how far these reach and move nothing.
 */
export function getBoneParents(joints: Joints): BoneParents {
  const hanging = Object.keys(joints).filter(bone => /(Hem|tail|Tail)$/.test(bone));
  return {
    ...PERSON_BONES,
    ...(joints.tiedHair && { tiedHair: 'head' }),
    ...Object.fromEntries(hanging.map(bone => [bone, 'hips'])),
    ...Object.fromEntries(hanging.map(bone => [`${bone}End`, bone])),
  };
}

/** A point on the front of a garment, in metres: its height, and how far it is in front of the middle of the body. */
type Front = readonly [y: number, z: number];
export type Hem = { readonly hinge: Front; readonly end: Front };

/** Finds where the lowest garment would fold over a raised thigh, and where it ends. */
function findHem({ joints, pieces }: Character): Hem {
  const [aside, hips] = getJoint(joints, 'leftUpperLeg');
  const getVertices = (bones: readonly string[]) =>
    pieces
      .filter(({ bone }) => bones.includes(bone))
      .flatMap(({ geometry }) => {
        const position = geometry.getAttribute('position');
        return Array.from({ length: position.count }, (_, i) =>
          new Vector3().fromBufferAttribute(position, i),
        );
      });
  const thigh = getVertices(['leftUpperLeg']).reduce((widest, { x }) => Math.max(widest, x - aside), 0);
  const front = getVertices(['chest', 'hips']).filter(({ x }) => Math.abs(x) < aside);
  const foldHeight = hips + thigh;
  const aheadAt = (height: number) =>
    Math.max(...front.filter(({ y }) => Math.abs(y - height) < 0.03).map(({ z }) => z));
  const ahead = aheadAt(foldHeight);
  const end = Math.min(foldHeight, ...front.filter(({ z }) => z > 0.8 * ahead).map(({ y }) => y));
  return { hinge: [foldHeight, ahead], end: [end, aheadAt(end)] };
}

export function addHemJoints(character: Character, { hinge, end }: Hem = findHem(character)): Character {
  const [aside] = getJoint(character.joints, 'leftUpperLeg');
  const point = (hem: string, [y, z]: Front) => [
    hem.startsWith('left') ? aside : -aside,
    y,
    hem.includes('Front') ? z : -z,
  ];
  const joints = HEM_SIDES.flatMap(hem => [
    [hem, point(hem, hinge)],
    [`${hem}End`, point(hem, end)],
  ]);
  return { ...character, joints: { ...character.joints, ...Object.fromEntries(joints) } };
}

/** Blends the hinges next to a point, so that the ring of cloth around both legs stays closed. */
function getHemWeights(joints: Joints, point: Vector3): BoneWeights {
  const [aside, , depth] = getJoint(joints, 'leftFrontHem');
  const left = smoothstep(-0.9 * aside, 0.9 * aside, point.x);
  const side = (where: string) => mixWeights([[`right${where}Hem`, 1]], [[`left${where}Hem`, 1]], left);
  return mixWeights(side('Back'), side('Front'), smoothstep(-0.6 * depth, 0.6 * depth, point.z));
}

/**
 * Returns the bone weights for a point on a person's clothes. The trunk bends from the hips to the chest, and the shafts
 * of boots follow the shins.
 */
export function getPersonWeights(joints: Joints, bone: string, point: Vector3): BoneWeights {
  if (bone.startsWith(STIFF)) return [[bone.slice(STIFF.length), 1]];
  const height = (name: string) => getJoint(joints, name)[1];
  if (bone.endsWith('Foot')) {
    const ankle = height(bone);
    return mixWeights(
      [[bone, 1]],
      [[bone.replace('Foot', 'LowerLeg'), 1]],
      smoothstep(ankle, ankle * 2.2, point.y),
    );
  }
  if (bone !== 'chest' && bone !== 'hips') return [[bone, 1]];

  const [hips, spine, chest] = [height('hips'), height('spine'), height('chest')];
  const trunk: BoneWeights =
    bone === 'hips'
      ? [['hips', 1]]
      : point.y < spine
        ? mixWeights([['hips', 1]], [['spine', 1]], inverseLerp(hips, spine, point.y))
        : mixWeights([['spine', 1]], [['chest', 1]], inverseLerp(spine, chest, point.y));
  const hinge = height('leftFrontHem');
  const thigh = hinge - hips;
  return mixWeights(
    getHemWeights(joints, point),
    trunk,
    smoothstep(hinge - 0.5 * thigh, hinge + 0.2 * thigh, point.y),
  );
}
