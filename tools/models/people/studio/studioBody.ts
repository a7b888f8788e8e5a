import type { Vector3 } from 'three';
import { eachSide, getJoint, type Joints } from '../../body/character.ts';
import { type BoneWeights, inverseLerp, mixWeights, smoothstep } from '../../file/weights.ts';
import { bareHead, type Head, skull } from '../../head/skull.ts';
import { clay } from '../../shapes/clay.ts';
import { cord } from '../../shapes/cord.ts';
import { loft } from '../../shapes/lathe.ts';
import { attachTo, type Paint, type Piece } from '../../shapes/pieces.ts';
import { ball, blend, type Row, rope } from '../../shapes/solids.ts';

/*
 * Two people who can wear each other's clothes. The client cuts these at fixed positions: tops end at y 0.99, shorts at
 * 0.62, boot shafts at 0.37, skirts at 0.97, short sleeves at x 0.35. So clothes have an edge just inside each of these,
 * and every garment is one mesh of one material, with darker shades instead of a second colour.
 */
export const HIP_HEIGHTS = { male: 1.008, female: 0.95 };
export const ARM_HEIGHT = 1.335;

/** Joints with the arms straight out. The two people differ only in their legs. */
export function studioJoints(hips: number): Joints {
  const up = hips - HIP_HEIGHTS.male;
  const leg = hips - 0.04;
  const joints: Joints = {
    hips: [0, hips, 0],
    spine: [0, 1.07 + up, 0],
    chest: [0, 1.2 + up, 0],
    neck: [0, 1.425 + up, 0],
    head: [0, 1.462 + up, 0],
    hoodString: [0, 1.39 + up, 0.08],
  };
  eachSide((side, s) => {
    joints[`${side}UpperArm`] = [s * 0.135, ARM_HEIGHT + up, 0];
    joints[`${side}LowerArm`] = [s * 0.345, ARM_HEIGHT + up, 0];
    joints[`${side}Hand`] = [s * 0.545, ARM_HEIGHT + up, 0];
    joints[`${side}UpperLeg`] = [s * 0.074, leg, 0];
    joints[`${side}LowerLeg`] = [s * 0.077, (leg + 0.08) / 2, 0];
    joints[`${side}Foot`] = [s * 0.08, 0.08, 0];
  });
  return joints;
}

/**
 * Returns the weights for pieces attached to `body`. Clothes bend everywhere like the body under them, so
 * they can be cut anywhere.
 */
export function getStudioWeights(joints: Joints, { x, y }: Vector3): BoneWeights {
  const side = x > 0 ? 'left' : 'right';
  const height = (bone: string) => getJoint(joints, bone)[1];
  const out = (bone: string) => Math.abs(getJoint(joints, bone)[0]);
  const aside = Math.abs(x);

  if (y < height('hips')) {
    const [thigh, knee, ankle] = [`${side}UpperLeg`, `${side}LowerLeg`, `${side}Foot`] as const;
    const upper = mixWeights([['rightUpperLeg', 1]], [['leftUpperLeg', 1]], smoothstep(-0.006, 0.006, x));
    const lower = mixWeights([[ankle, 1]], [[knee, 1]], smoothstep(height(ankle) - 0.04, height(ankle), y));
    const leg = mixWeights(lower, upper, smoothstep(height(knee) - 0.05, height(knee) + 0.05, y));
    // Between the legs, the cloth follows the hips further down.
    const top = height(thigh) - 0.06 * (1 - inverseLerp(0, out(thigh), aside));
    return mixWeights(leg, [['hips', 1]], smoothstep(top - 0.07, top + 0.03, y));
  }
  const waist = mixWeights([['hips', 1]], [['spine', 1]], inverseLerp(height('hips'), height('spine'), y));
  const breast = mixWeights(waist, [['chest', 1]], inverseLerp(height('spine'), height('chest'), y));
  const trunk = mixWeights(
    breast,
    [['neck', 1]],
    smoothstep(height('neck') - 0.03, height('neck') + 0.02, y),
  );
  const [shoulder, elbow, wrist] = [`${side}UpperArm`, `${side}LowerArm`, `${side}Hand`] as const;
  const lower = mixWeights(
    [[elbow, 1]],
    [[wrist, 1]],
    smoothstep(out(wrist) - 0.015, out(wrist) + 0.015, aside),
  );
  const arm = mixWeights([[shoulder, 1]], lower, smoothstep(out(elbow) - 0.04, out(elbow) + 0.04, aside));
  const onArm = smoothstep(out(shoulder) - 0.05, out(shoulder) + 0.035, aside);
  return mixWeights(trunk, arm, onArm * smoothstep(height('chest') - 0.02, height('chest') + 0.07, y));
}

/** Creates the body under the clothes. It is slimmer than all of them, and leaves out what every top hides. */
export function bareBody(joints: Joints, skin: Paint): Piece[] {
  const at = (bone: string) => getJoint(joints, bone);
  const [neck, chest] = [at('neck')[1], at('chest')[1]];
  const trunk: readonly Row[] = [
    [chest + 0.07, 0.115, 0.078],
    // The neck fills every collar, and widens into the shoulders below it.
    [neck - 0.055, 0.078, 0.058],
    [neck - 0.038, 0.056, 0.05],
    [neck - 0.02, 0.048, 0.046],
    [neck + 0.01, 0.046, 0.045],
    [at('head')[1] + 0.03, 0.05, 0.048],
  ];
  const tube = (bones: readonly string[], radii: Row) =>
    cord(
      skin,
      bones.map((bone, i) => [...at(bone), radii[i] ?? 0]),
      { steps: 7 },
    );
  return attachTo(
    'body',
    loft(skin, trunk),
    eachSide((side, s) => {
      const [x, y] = at(`${side}Hand`);
      const palm = blend(
        0.014,
        // The hand overlaps the forearm, so that there is no gap at the wrist.
        rope([
          [x - s * 0.03, y, 0, 0.0275],
          [x + s * 0.02, y, 0, 0.0265],
        ]),
        ball(x + s * 0.04, y, 0, 0.05, 0.026, 0.036),
        ball(x + s * 0.075, y - 0.003, 0.003, 0.035, 0.021, 0.03),
        rope([
          [x + s * 0.015, y, 0.015, 0.015],
          [x + s * 0.045, y - 0.004, 0.05, 0.0135],
        ]),
      );
      return [
        tube([`${side}UpperArm`, `${side}LowerArm`, `${side}Hand`], [0.034, 0.031, 0.027]),
        clay(skin, palm, 0.0097),
        tube([`${side}UpperLeg`, `${side}LowerLeg`, `${side}Foot`], [0.05, 0.05, 0.04]),
      ];
    }),
  );
}

/** The head under the face and hair of both people. */
export const studioHead = (joints: Joints) =>
  skull(getJoint(joints, 'head')[1] + 0.082, 0.128, { z: -0.031, tall: 1, wide: 1.05, deep: 0.985 });
/** The bare head, simplified less than other surfaces: the camera comes close to it, and would show an angular jaw. */
export const studioFace = (head: Head, skin: Paint): Piece => ({ ...bareHead(head, skin), lift: 0.008 });
export const FACE_LAYOUT = { y: -0.17, x: 0.336, lift: 0.29 };
