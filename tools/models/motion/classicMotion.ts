import { Matrix4, Quaternion, Vector3 } from 'three';
import { eachSide, getJoint, type Joints } from '../body/character.ts';
import type { ModelClip } from '../file/model.ts';
import { PERSON_BONES, smoothstep } from '../file/weights.ts';
import { createClipMaker, type Pose, toAngle } from './pose.ts';

const { PI, acos, atan2, cos, hypot, max, min, sin } = Math;

/** Returns the rotation that points a limb's y axis to the next joint. Other bones aren't rotated. */
export const getLimbRotation =
  (joints: Joints) =>
  (bone: string): Quaternion => {
    const [, side, part] = /^(left|right)(\w+)$/.exec(bone) ?? [];
    const ends = {
      UpperArm: ['UpperArm', 'LowerArm'],
      LowerArm: ['LowerArm', 'Hand'],
      Hand: ['LowerArm', 'Hand'],
      UpperLeg: ['UpperLeg', 'LowerLeg'],
      LowerLeg: ['LowerLeg', 'Foot'],
    }[part ?? ''];
    if (!side || !ends) return new Quaternion();
    const [from, to] = ends;
    const y = new Vector3(...getJoint(joints, side + to))
      .sub(new Vector3(...getJoint(joints, side + from)))
      .normalize();
    const x = y
      .clone()
      .cross(new Vector3(0, 0, 1))
      .normalize();
    return new Quaternion().setFromRotationMatrix(new Matrix4().makeBasis(x, y, x.clone().cross(y)));
  };

/** Moves an ankle forwards and up from its rest position, and tips the foot with the toes down. */
function moveFoot(
  pose: Pose,
  joints: Joints,
  side: string,
  { z, y, tip }: { z: number; y: number; tip: number },
) {
  const hip = getJoint(joints, `${side}UpperLeg`)[1];
  const ankle = getJoint(joints, `${side}Foot`)[1];
  const down = hip + pose.shift.y - ankle - y;
  const ahead = z - pose.shift.z;
  const length = hip - ankle;
  const lean = -atan2(ahead, down);
  const knee = acos(min(1, hypot(down, ahead) / length));
  pose.rotate(`${side}UpperLeg`, lean - knee);
  pose.rotate(`${side}LowerLeg`, 2 * knee);
  pose.rotate(`${side}Foot`, tip - lean - knee);
}

const WALK_SECONDS = 0.7;
/** Distance covered by one cycle, in metres: rooms move people at 3 m/s. */
const STRIDE = 3 * WALK_SECONDS;
/** Fraction of the cycle that a foot is on the ground, and how far forward it lands, in metres. */
const STANDING = 0.32;
const LANDING = 0.26;
const TOES = 0.15;
const TOE_OFF = 0.6;

/** Returns where an ankle is at a moment of the cycle: on the ground, rolling over the toes, then swinging forwards. */
function getAnklePosition(ankle: number, progress: number): { z: number; y: number; tip: number } {
  const stand = (t: number) => {
    const tip = TOE_OFF * max(0, (t - 0.45) / 0.55) ** 2;
    return {
      z: LANDING - STRIDE * STANDING * t + TOES * (1 - cos(tip)) + ankle * sin(tip),
      y: ankle * (cos(tip) - 1) + TOES * sin(tip),
      tip,
    };
  };
  if (progress < STANDING) return stand(progress / STANDING);
  const t = (progress - STANDING) / (1 - STANDING);
  const from = stand(1);
  const eased = smoothstep(0, 1, t);
  return {
    z: from.z + (LANDING - from.z) * eased,
    y: from.y * (1 - eased) + 0.17 * sin(PI * t) ** 1.5 * (1 - 0.35 * t),
    tip: from.tip * (1 - eased) + 0.35 * sin(PI * min(1, t * 1.3)) - 0.12 * sin(PI * t ** 3),
  };
}

/** Angle between arms and body, in radians. Even in the widest jumper, the hands must stay visible. */
const ARM_ANGLE = 0.2;

export function classicClips(joints: Joints): ModelClip[] {
  const clip = createClipMaker({
    joints,
    boneParents: PERSON_BONES,
    getRestRotation: getLimbRotation(joints),
    bones: Object.keys(PERSON_BONES),
  });
  const ankle = getJoint(joints, 'leftFoot')[1];

  const breathe = (pose: Pose, progress: number) => {
    const breath = sin(toAngle(progress));
    pose.rotate('spine', 0.012 * breath);
    pose.rotate('chest', -0.02 * breath);
    pose.rotate('head', 0.012 * sin(toAngle(progress) + 0.8), 0, 0.02 * sin(toAngle(progress) + 1.6));
    eachSide((side, s) => {
      pose.rotate(`${side}UpperArm`, -0.015 * breath, 0, s * (ARM_ANGLE + 0.01 * breath));
      pose.rotate(`${side}LowerArm`, -0.06 - 0.02 * breath);
      for (const part of ['UpperLeg', 'LowerLeg', 'Foot']) pose.rotate(side + part, 0);
    });
  };

  return [
    clip('Idle', 3, breathe),
    clip('Walk', WALK_SECONDS, (pose, progress) => {
      const swing = cos(toAngle(progress));
      pose.shift.y = -0.075 + 0.028 * cos(2 * toAngle(progress - STANDING - 0.09));
      pose.rotate('spine', 0.07, -0.08 * swing);
      pose.rotate('chest', 0.03, -0.09 * swing);
      pose.rotate('head', -0.08, 0.15 * swing, 0.03 * sin(toAngle(progress)));
      eachSide((side, s) => {
        pose.rotate(`${side}UpperArm`, 0.75 * s * swing, 0, s * 0.12);
        pose.rotate(`${side}LowerArm`, -0.85 + 0.3 * s * swing);
        moveFoot(pose, joints, side, getAnklePosition(ankle, (progress + (s === 1 ? 0 : 0.5)) % 1));
      });
    }),
    clip('Wave', 1.8, (pose, progress) => {
      breathe(pose, progress);
      const seconds = progress * 1.8;
      const up = min(1, seconds / 0.28, (1.8 - seconds) / 0.28);
      const raised = smoothstep(0, 1, up);
      const wag = sin(toAngle(seconds / 0.45)) * raised;
      pose.rotate('chest', 0, 0, 0.05 * raised);
      pose.rotate('head', 0, 0, -0.1 * raised);
      pose.aim('rightUpperArm', 'rightLowerArm', [
        -0.17 - 0.8 * raised,
        -1 + 1.2 * raised,
        0.03 + 0.25 * raised,
      ]);
      pose.aim('rightLowerArm', 'rightHand', [
        -0.1 - (0.35 + 0.42 * wag) * raised,
        -1 + 2 * raised,
        0.14 + 0.1 * raised,
      ]);
      pose.rotate('leftUpperArm', 0, 0, ARM_ANGLE);
      pose.rotate('leftLowerArm', -0.08);
    }),
  ];
}
