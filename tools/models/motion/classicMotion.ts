import { Matrix4, Quaternion, Vector3 } from 'three';
import { eachSide, type Joints, jointAt } from '../body/figure.ts';
import type { ModelClip } from '../file/model.ts';
import { PERSON, softly } from '../file/shares.ts';
import { circle, clipMaker, type Pose } from './pose.ts';

const { PI, acos, atan2, cos, hypot, max, min, sin } = Math;

/** Rotates each limb so that its y axis points to the next joint. Other bones aren't rotated. */
export const limbTurn =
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
    const y = new Vector3(...jointAt(joints, side + to))
      .sub(new Vector3(...jointAt(joints, side + from)))
      .normalize();
    const x = y
      .clone()
      .cross(new Vector3(0, 0, 1))
      .normalize();
    return new Quaternion().setFromRotationMatrix(new Matrix4().makeBasis(x, y, x.clone().cross(y)));
  };

/** Moves an ankle forwards and up from its rest position, and tips the foot with the toes down. */
function step(
  pose: Pose,
  joints: Joints,
  side: string,
  { z, y, tip }: { z: number; y: number; tip: number },
) {
  const hip = jointAt(joints, `${side}UpperLeg`)[1];
  const ankle = jointAt(joints, `${side}Foot`)[1];
  const down = hip + pose.shift.y - ankle - y;
  const ahead = z - pose.shift.z;
  const length = hip - ankle;
  const lean = -atan2(ahead, down);
  const knee = acos(min(1, hypot(down, ahead) / length));
  pose.turn(`${side}UpperLeg`, lean - knee);
  pose.turn(`${side}LowerLeg`, 2 * knee);
  pose.turn(`${side}Foot`, tip - lean - knee);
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
function gait(ankle: number, part: number): { z: number; y: number; tip: number } {
  const stand = (t: number) => {
    const tip = TOE_OFF * max(0, (t - 0.45) / 0.55) ** 2;
    return {
      z: LANDING - STRIDE * STANDING * t + TOES * (1 - cos(tip)) + ankle * sin(tip),
      y: ankle * (cos(tip) - 1) + TOES * sin(tip),
      tip,
    };
  };
  if (part < STANDING) return stand(part / STANDING);
  const t = (part - STANDING) / (1 - STANDING);
  const from = stand(1);
  const eased = softly(0, 1, t);
  return {
    z: from.z + (LANDING - from.z) * eased,
    y: from.y * (1 - eased) + 0.17 * sin(PI * t) ** 1.5 * (1 - 0.35 * t),
    tip: from.tip * (1 - eased) + 0.35 * sin(PI * min(1, t * 1.3)) - 0.12 * sin(PI * t ** 3),
  };
}

/** Angle between arms and body, in radians. Even in the widest jumper, the hands must stay visible. */
const STAND_OFF = 0.2;

/** Creates the clips of the classic people. */
export function classicClips(joints: Joints): ModelClip[] {
  const clip = clipMaker({ joints, family: PERSON, turnOf: limbTurn(joints), bones: Object.keys(PERSON) });
  const ankle = jointAt(joints, 'leftFoot')[1];

  const breathe = (pose: Pose, part: number) => {
    const breath = sin(circle(part));
    pose.turn('spine', 0.012 * breath);
    pose.turn('chest', -0.02 * breath);
    pose.turn('head', 0.012 * sin(circle(part) + 0.8), 0, 0.02 * sin(circle(part) + 1.6));
    eachSide((side, s) => {
      pose.turn(`${side}UpperArm`, -0.015 * breath, 0, s * (STAND_OFF + 0.01 * breath));
      pose.turn(`${side}LowerArm`, -0.06 - 0.02 * breath);
      for (const part of ['UpperLeg', 'LowerLeg', 'Foot']) pose.turn(side + part, 0);
    });
  };

  return [
    clip('Idle', 3, breathe),
    clip('Walk', WALK_SECONDS, (pose, part) => {
      const swing = cos(circle(part));
      pose.shift.y = -0.075 + 0.028 * cos(2 * circle(part - STANDING - 0.09));
      pose.turn('spine', 0.07, -0.08 * swing);
      pose.turn('chest', 0.03, -0.09 * swing);
      pose.turn('head', -0.08, 0.15 * swing, 0.03 * sin(circle(part)));
      eachSide((side, s) => {
        pose.turn(`${side}UpperArm`, 0.75 * s * swing, 0, s * 0.12);
        pose.turn(`${side}LowerArm`, -0.85 + 0.3 * s * swing);
        step(pose, joints, side, gait(ankle, (part + (s === 1 ? 0 : 0.5)) % 1));
      });
    }),
    clip('Wave', 1.8, (pose, part) => {
      breathe(pose, part);
      const seconds = part * 1.8;
      const up = min(1, seconds / 0.28, (1.8 - seconds) / 0.28);
      const raised = softly(0, 1, up);
      const wag = sin(circle(seconds / 0.45)) * raised;
      pose.turn('chest', 0, 0, 0.05 * raised);
      pose.turn('head', 0, 0, -0.1 * raised);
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
      pose.turn('leftUpperArm', 0, 0, STAND_OFF);
      pose.turn('leftLowerArm', -0.08);
    }),
  ];
}
