import type { Joints } from '../body/figure.ts';
import type { Family } from '../file/shares.ts';
import { both } from '../shapes/pieces.ts';
import type { Row } from '../shapes/solids.ts';
import { type Leg, legFamily, legJoints, mirrored } from './legs.ts';

/** Dog and fox: their legs, and the places where each paw wants to be. */
export function hound(joints: Joints, front: Leg['points'], back: Leg['points'], radii: readonly [Row, Row]) {
  const legs = {
    front: { bones: mirrored(['FrontUpperLegL', 'FrontLowerLegL']), points: front, radii: radii[0] },
    back: { bones: mirrored(['BackLegL', 'BackUpperLegL', 'BackLowerLegL']), points: back, radii: radii[1] },
  };
  const goal = (end: 'Front' | 'Back', points: Leg['points'], side: 1 | -1) => {
    const [x = 0, , z = 0] = points.at(-1) ?? [];
    return [`IK${end}Leg${side === 1 ? 'L' : 'R'}`, [side * x, 0.02, z]] as const;
  };
  const goals = both(side => [goal('Front', front, side), goal('Back', back, side)]).flat();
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
