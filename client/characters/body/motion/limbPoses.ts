import type { Vector3, Vector3Like } from 'three';
import type { Moment } from './moment.ts';
import type { NamedStyles } from './motionStyles.ts';
import type { SeatedLegs } from './seatedLegs.ts';
import type { Step } from './walking.ts';

const SWINGS_WHILE_WALKING = ['Lantern', 'Flower'];
const HELD_BY_BOTH_ARMS = ['Book', 'Controller', 'Phone', 'Plushie', 'Guitar'];

/** Directions of a limb's two bones, not normalised, in the coordinates of the model, which faces -z. */
type LimbAim = {
  readonly upper: Vector3;
  readonly lower: Vector3;
};

type Side = {
  readonly isLeft: boolean;
  /** Sign of x on this side of the body. */
  readonly out: number;
  /** How far a hanging arm is away from the body, as a fraction of its length. */
  readonly standOff?: number;
  /** Direction of a forearm that rests on the lap: outwards, upwards and forwards. */
  readonly toLap: Vector3Like;
  /** True if the body wears a short skirt, which rests on the thighs and would slide off steep ones. */
  readonly isUnderSkirt?: boolean;
};

/** Direction of the upper arm while the hand rests on the lap: outwards, upwards and forwards. */
export const OVER_LAP: Vector3Like = { x: 0.2, y: -1, z: 0.2 };

export function aimArm({ upper, lower }: LimbAim, now: Moment, styles: NamedStyles, side: Side): void {
  const { time, emote, jump } = now;
  const { isLeft, out } = side;
  const isWalking = now.pose === 'walk';

  if (emote === 'wave' && !isLeft) {
    // Raise the upper arm to the side, because some heads are wider than the shoulders.
    upper.set(out, 0.2, -0.25);
    lower.set((0.3 + 0.5 * Math.sin(14 * time)) * out, 1, -0.2);
  } else if (emote === 'cheer') {
    const pump = Math.abs(Math.sin(9 * time));
    upper.set(out, 0.3 + 0.3 * pump, -0.2);
    lower.set((0.7 - 0.2 * pump) * out, 1, -0.2);
  } else if (emote === 'dance') {
    const swing = Math.sin(8 * time + (isLeft ? 0 : Math.PI));
    upper.set(0.6 * out, -0.45 + 0.3 * swing, -0.35);
    lower.set(0.1 * out, 0.55 + 0.4 * swing, -0.8);
  } else if (jump !== 0) {
    upper.set(out, 0.6 * jump - 0.1, -0.1);
    lower.set(0.55 * out, 0.5 + jump, -0.1);
  } else if (aimHoldingArm({ upper, lower }, now, styles, side)) {
    // `aimHoldingArm` has already aimed the arm.
  } else if (now.pose === 'sit') {
    if (styles.sit === 'Hug knees' && !side.isUnderSkirt) {
      upper.set(0.15 * out, -0.4, -1);
      lower.set(-0.6 * out, -0.4, -0.6);
    } else if (styles.sit === 'Lean back') {
      upper.set(0.35 * out, -1, 0.45);
      lower.set(0.1 * out, -1, 0.2);
    } else {
      const { toLap } = side;
      upper.set(OVER_LAP.x * out, OVER_LAP.y, -OVER_LAP.z);
      lower.set(toLap.x * out, toLap.y, -toLap.z);
    }
  } else {
    const swing = isLeft ? now.stride : -now.stride;
    const { standOff = 0 } = side;
    const aside = Math.max(0.17, 1.2 * standOff) + 0.02 * Math.sin(1.8 * time);
    upper.set(aside * out, -1, isWalking ? 0.5 * swing : -0.03);
    lower.set(Math.max(0.1, 0.8 * standOff) * out, -1, isWalking ? 0.35 * swing - 0.15 : -0.14);
  }
}

/**
 * Aims an arm that holds something. Returns false and changes nothing if the arm holds nothing, or swings while walking.
 */
export function aimHoldingArm(
  { upper, lower }: LimbAim,
  { pose, isSipping, stride }: Pick<Moment, 'pose' | 'isSipping' | 'stride'>,
  { held }: NamedStyles,
  { isLeft, out }: Pick<Side, 'isLeft' | 'out'>,
): boolean {
  if (held === 'None' || (pose === 'walk' && SWINGS_WHILE_WALKING.includes(held))) return false;
  if (isLeft && !HELD_BY_BOTH_ARMS.includes(held)) return false;
  switch (isSipping ? 'sip' : held) {
    case 'sip':
      upper.set(0.1 * out, -0.6, -0.6);
      lower.set(-0.55 * out, 0.75, -0.4);
      break;
    case 'Umbrella':
    case 'Balloon':
      // Out to the side, so that the umbrella or balloon clears the head even while the arm swings.
      upper.set(0.9 * out, -0.7, -0.25 - 0.3 * stride);
      lower.set(0.5 * out, 0.35, -0.75 - 0.2 * stride);
      break;
    case 'Lantern':
      // Hold the lantern out, so that it hangs beside the lap when its holder sits.
      upper.set(0.5 * out, -1, -0.1);
      lower.set(0.5 * out, -0.05, -1);
      break;
    case 'Flower':
      upper.set(0.2 * out, -1, -0.05);
      lower.set(0.05 * out, -0.6, -1);
      break;
    case 'Plushie':
      upper.set(0.1 * out, -0.75, -0.6);
      lower.set(-0.9 * out, 0.1, -0.4);
      break;
    case 'Guitar':
      upper.set(0.15 * out, -1, -0.3);
      if (isLeft) lower.set(-0.8 * out, 0.2, -0.6);
      else lower.set(-0.5 * out, -0.4, -0.6);
      break;
    default:
      upper.set(0.12 * out, -1, -0.28);
      lower.set(-0.18 * out, 0.15, -1);
  }
  return true;
}

/** Returns how far forwards the shins point when they hang over the edge of a seat, in radians. */
export const getShinAngle = ({ sit }: NamedStyles): number => (sit === 'Lean back' ? 0.35 : 0.08);

type Leg = Pick<Side, 'out' | 'isUnderSkirt'> & {
  readonly seated: SeatedLegs;
  readonly step: Step;
};

export function aimLeg({ upper, lower }: LimbAim, now: Moment, styles: NamedStyles, leg: Leg): void {
  const { out, seated, step, isUnderSkirt } = leg;
  if (now.pose === 'sit') {
    // Legs too short to reach over the seat's edge can't fold: they would clip through the clothes.
    const isUpright = seated.areStretched || (isUnderSkirt && styles.sit === 'Hug knees');
    const sit = isUpright ? 'Upright' : styles.sit;
    if (sit === 'Cross-legged') {
      upper.set(0.85 * out, -0.15, -0.6);
      lower.set(-0.95 * out, -0.25, -0.25);
    } else if (sit === 'Hug knees') {
      upper.set(0.12 * out, 0.55, -0.85);
      lower.set(0, -1, 0.1);
    } else {
      upper.set(0, -Math.sin(seated.thigh), -Math.cos(seated.thigh));
      lower.set(0, -Math.cos(seated.shin), -Math.sin(seated.shin));
    }
  } else if (now.emote === 'crouch') {
    upper.set(0, -0.45, -0.9);
    lower.set(0, -1, 0.5);
  } else if (now.pose === 'walk') {
    upper.set(0, -Math.cos(step.thigh), -Math.sin(step.thigh));
    lower.set(0, -Math.cos(step.shin), -Math.sin(step.shin));
  } else {
    upper.set(0, -1, 0);
    lower.set(0, -1, 0);
  }
}
