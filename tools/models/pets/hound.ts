import type { Joints } from '../body/figure.ts';
import type { Family } from '../file/shares.ts';
import { both } from '../shapes/pieces.ts';
import { type Leg, legFamily, legJoints, mirrored } from './legs.ts';

/** Returns what dogs and foxes share: their legs, and a bone that marks the target of each paw. */
export function hound(
  joints: Joints,
  { front, back }: Readonly<Record<'front' | 'back', Omit<Leg, 'bones'>>>,
) {
  const legs = {
    front: { ...front, bones: mirrored(['FrontUpperLegL', 'FrontLowerLegL']) },
    back: { ...back, bones: mirrored(['BackLegL', 'BackUpperLegL', 'BackLowerLegL']) },
  };
  const goal = (end: 'Front' | 'Back', points: Leg['points'], side: 1 | -1) => {
    const [x = 0, , z = 0] = points.at(-1) ?? [];
    return [`IK${end}Leg${side === 1 ? 'L' : 'R'}`, [side * x, 0.02, z]] as const;
  };
  const goals = both(side => [goal('Front', front.points, side), goal('Back', back.points, side)]).flat();
  const family: Family = {
    Back: null,
    Head: 'Back',
    Tail: 'Back',
    ...legFamily('Back', legs.front, legs.back),
    ...Object.fromEntries(goals.map(([bone]) => [bone, null])),
  };
  return {
    legs,
    family,
    joints: { ...joints, ...legJoints(legs.front, legs.back), ...Object.fromEntries(goals) },
  };
}
