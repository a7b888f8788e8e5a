/*
 * Completes the skeleton of a four-legged pet from its own joints and two leg shapes. Parents and
 * joints are both derived from the same legs and targets, so the two tables agree on those bones.
 */
import type { Joints } from '../body/character.ts';
import type { BoneParents } from '../file/weights.ts';
import { both } from '../shapes/pieces.ts';
import { getLegParents, type Leg, legJoints, withRightBones } from './legs.ts';

/** Returns what dogs and foxes share: their legs, and a bone that marks the target of each paw. */
export function hound(
  joints: Joints,
  { front, back }: Readonly<Record<'front' | 'back', Omit<Leg, 'bones'>>>,
) {
  const legs = {
    front: { ...front, bones: withRightBones(['FrontUpperLegL', 'FrontLowerLegL']) },
    back: { ...back, bones: withRightBones(['BackLegL', 'BackUpperLegL', 'BackLowerLegL']) },
  };
  // Uses the last point of the leg at a fixed height: one ending at x 0.05 puts IKFrontLegR at
  // -0.05.
  const goal = (end: 'Front' | 'Back', points: Leg['points'], side: 1 | -1) => {
    const [x = 0, , z = 0] = points.at(-1) ?? [];
    return [`IK${end}Leg${side === 1 ? 'L' : 'R'}`, [side * x, 0.02, z]] as const;
  };
  const goals = both(side => [goal('Front', front.points, side), goal('Back', back.points, side)]).flat();
  // The targets have no parent, so movement of Back does not carry them along.
  const boneParents: BoneParents = {
    Back: null,
    Head: 'Back',
    Tail: 'Back',
    ...getLegParents('Back', legs.front, legs.back),
    ...Object.fromEntries(goals.map(([bone]) => [bone, null])),
  };
  return {
    legs,
    boneParents,
    joints: { ...joints, ...legJoints(legs.front, legs.back), ...Object.fromEntries(goals) },
  };
}
