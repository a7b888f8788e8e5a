/*
 * Turns a few body measurements into the named joints that limbs and shoes are placed by. The
 * spine is spaced along the line from hips to neck, then `eachSide` adds mirrored arms and legs to
 * the same object. Each arm is a chain: the elbow is measured from the shoulder, and the hand from
 * the elbow.
 */
import type { Row } from '../shapes/solids.ts';
import { eachSide, type Joints } from './character.ts';

const { hypot } = Math;

type Proportions = {
  readonly hip: number;
  readonly hipX?: number;
  readonly footX?: number;
  readonly ankle?: number;
  readonly shoulder: number;
  readonly shoulderX: number;
  /** Lengths of the upper arm and forearm. */
  readonly arm: readonly [number, number];
  readonly neck: number;
  readonly head: number;
};
/** Returns the joints of a standing person whose arms hang a little away from the body. */
export function createSkeleton(proportions: Proportions): Joints {
  const {
    hip,
    hipX = 0.085,
    footX = hipX * 1.12,
    ankle = 0.07,
    shoulder,
    shoulderX,
    arm,
    neck,
    head,
  } = proportions;
  // Only the slope of the direction counts, because it is divided by its own length. With arm[0] =
  // 0.175, [0.17, -1, 0.03] is 1.015 long, so the elbow lies 0.029 out and 0.172 down. A zero
  // direction would give NaN.
  const beyond = ([x, y, z]: Row, [dx = 0, dy = 0, dz = 0]: Row, length: number) => {
    const k = length / hypot(dx, dy, dz);
    return [(x ?? 0) + dx * k, (y ?? 0) + dy * k, (z ?? 0) + dz * k];
  };
  const joints: Joints = {
    hips: [0, hip, 0],
    spine: [0, hip + (neck - hip) * 0.3, 0],
    chest: [0, hip + (neck - hip) * 0.6, 0],
    neck: [0, neck, 0],
    head: [0, head, 0],
  };
  eachSide((name, s) => {
    const upper = [s * shoulderX, shoulder, 0];
    const lower = beyond(upper, [0.17 * s, -1, 0.03], arm[0]);
    joints[`${name}UpperArm`] = upper;
    joints[`${name}LowerArm`] = lower;
    joints[`${name}Hand`] = beyond(lower, [0.1 * s, -1, 0.14], arm[1]);
    joints[`${name}UpperLeg`] = [s * hipX, hip, 0];
    // The knee is the midpoint between hip and foot, which keeps the leg straight.
    joints[`${name}LowerLeg`] = [(s * (hipX + footX)) / 2, (hip + ankle) / 2, 0];
    joints[`${name}Foot`] = [s * footX, ankle, 0];
  });
  return joints;
}
