import { Vector3 } from 'three';
import { type Figure, type Joints, jointAt } from '../body/figure.ts';

/** The parent of each bone. Parents come before their children. */
export type Family = Readonly<Record<string, string | null>>;

const limb = (side: 'left' | 'right'): Family => ({
  [`${side}UpperArm`]: 'chest',
  [`${side}LowerArm`]: `${side}UpperArm`,
  [`${side}Hand`]: `${side}LowerArm`,
  [`${side}UpperLeg`]: 'hips',
  [`${side}LowerLeg`]: `${side}UpperLeg`,
  [`${side}Foot`]: `${side}LowerLeg`,
});
/** The bones of a person. Limbs end with the hands and feet. */
export const PERSON: Family = {
  hips: null,
  spine: 'hips',
  chest: 'spine',
  neck: 'chest',
  head: 'neck',
  ...limb('left'),
  ...limb('right'),
};

/** How strongly each bone moves a point, from 0 to 1. */
export type Shares = readonly (readonly [bone: string, share: number])[];
export const mixed = (a: Shares, b: Shares, t: number): Shares => [
  ...a.map(([bone, share]) => [bone, share * (1 - t)] as const),
  ...b.map(([bone, share]) => [bone, share * t] as const),
];
const clamped = (v: number) => Math.max(0, Math.min(1, v));
export const between = (from: number, to: number, v: number) => clamped((v - from) / (to - from));
export const softly = (from: number, to: number, v: number) => {
  const t = between(from, to, v);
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
export function familyOf(joints: Joints): Family {
  const hanging = Object.keys(joints).filter(bone => /(Hem|tail|Tail)$/.test(bone));
  return {
    ...PERSON,
    ...(joints.tiedHair && { tiedHair: 'head' }),
    ...Object.fromEntries(hanging.map(bone => [bone, 'hips'])),
    ...Object.fromEntries(hanging.map(bone => [`${bone}End`, bone])),
  };
}

/** A point on the front of a garment, in metres: its height, and how far it is in front of the middle of the body. */
type Front = readonly [y: number, z: number];
export type Hem = { readonly hinge: Front; readonly end: Front };

/** Finds where the lowest garment would fold over a raised thigh, and where it ends. */
function hemOf({ joints, pieces }: Figure): Hem {
  const [aside, hips] = jointAt(joints, 'leftUpperLeg');
  const corners = (bones: readonly string[]) =>
    pieces
      .filter(({ bone }) => bones.includes(bone))
      .flatMap(({ geometry }) => {
        const position = geometry.getAttribute('position');
        return Array.from({ length: position.count }, (_, i) =>
          new Vector3().fromBufferAttribute(position, i),
        );
      });
  const thigh = corners(['leftUpperLeg']).reduce((widest, { x }) => Math.max(widest, x - aside), 0);
  const front = corners(['chest', 'hips']).filter(({ x }) => Math.abs(x) < aside);
  const folds = hips + thigh;
  const aheadAt = (height: number) =>
    Math.max(...front.filter(({ y }) => Math.abs(y - height) < 0.03).map(({ z }) => z));
  const ahead = aheadAt(folds);
  const end = Math.min(folds, ...front.filter(({ z }) => z > 0.8 * ahead).map(({ y }) => y));
  return { hinge: [folds, ahead], end: [end, aheadAt(end)] };
}

/** Adds joints for the hem to a character. */
export function withHem(figure: Figure, { hinge, end }: Hem = hemOf(figure)): Figure {
  const [aside] = jointAt(figure.joints, 'leftUpperLeg');
  const at = (hem: string, [y, z]: Front) => [
    hem.startsWith('left') ? aside : -aside,
    y,
    hem.includes('Front') ? z : -z,
  ];
  const joints = HEM_SIDES.flatMap(hem => [
    [hem, at(hem, hinge)],
    [`${hem}End`, at(hem, end)],
  ]);
  return { ...figure, joints: { ...figure.joints, ...Object.fromEntries(joints) } };
}

/** Blends the hinges next to a point, so that the ring of cloth around both legs stays closed. */
function sharesOfHem(joints: Joints, at: Vector3): Shares {
  const [aside, , depth] = jointAt(joints, 'leftFrontHem');
  const left = softly(-0.9 * aside, 0.9 * aside, at.x);
  const side = (where: string) => mixed([[`right${where}Hem`, 1]], [[`left${where}Hem`, 1]], left);
  return mixed(side('Back'), side('Front'), softly(-0.6 * depth, 0.6 * depth, at.z));
}

/**
 * Returns how a person's clothes follow the body. The trunk bends from the hips to the chest, and the shafts
 * of boots follow the shins.
 */
export function sharesOfPerson(joints: Joints, bone: string, at: Vector3): Shares {
  if (bone.startsWith(STIFF)) return [[bone.slice(STIFF.length), 1]];
  const height = (name: string) => jointAt(joints, name)[1];
  if (bone.endsWith('Foot')) {
    const ankle = height(bone);
    return mixed([[bone, 1]], [[bone.replace('Foot', 'LowerLeg'), 1]], softly(ankle, ankle * 2.2, at.y));
  }
  if (bone !== 'chest' && bone !== 'hips') return [[bone, 1]];

  const [hips, spine, chest] = [height('hips'), height('spine'), height('chest')];
  const trunk: Shares =
    bone === 'hips'
      ? [['hips', 1]]
      : at.y < spine
        ? mixed([['hips', 1]], [['spine', 1]], between(hips, spine, at.y))
        : mixed([['spine', 1]], [['chest', 1]], between(spine, chest, at.y));
  const hinge = height('leftFrontHem');
  const thigh = hinge - hips;
  return mixed(sharesOfHem(joints, at), trunk, softly(hinge - 0.5 * thigh, hinge + 0.2 * thigh, at.y));
}
