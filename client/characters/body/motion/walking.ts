import { MathUtils } from 'three';

const { sin, cos, acos, atan2, hypot, min, max, PI } = Math;

/** Rooms move everybody at this speed, in metres a second. */
export const WALKING_PACE = 3;
/** Steps get this much longer for those who hurry; the rest comes from taking more of them. */
const LONGEST_STEP = 1.1;
/** In lengths of the leg: how far the toes are from the ankle. */
const TOES = 0.17;
/** How far a foot is tipped when it leaves the floor, in radians. */
const TOE_OFF = 0.6;
/** A stroll at running speed lets the feet slide a little: without weight on them, the body would seem to fly. */
const LEAST_STANDING = 0.2;
/** The share of the way over the floor that lies before the hips. */
const AHEAD = 0.4;

export type Gait = {
  /** Radians a second: two steps are a full round. */
  readonly stride: number;
  /** Of a leg, in radians. */
  readonly swing: number;
  /** Metres. */
  readonly bounce: number;
  /** In lengths of the leg: how high a swinging foot is lifted, and how much deeper than usual the hips are. */
  readonly lift?: number;
  readonly crouch?: number;
};

type Leg = { readonly thigh: number; readonly shin: number };

/** A leg in the middle of a walk, in radians: thigh and shin forwards, the foot's toes down. */
export type Step = { thigh: number; shin: number; toes: number };

/** Walks with feet that stand still on the floor while they carry, roll over their toes and swing forwards with bent knees. */
export function createWalk({ thigh, shin }: Leg, { stride, swing, bounce, lift = 0.2, crouch = 0 }: Gait) {
  const length = thigh + shin;
  const way = 1.3 * sin(swing) * length;
  // Only bent legs reach as far ahead as they are wide apart.
  const deep = (0.02 + 0.35 * (1 - cos(swing)) + crouch) * length;
  const standing = max(LEAST_STANDING, min(0.6, (way * stride) / (2 * PI * WALKING_PACE)));
  const toes = TOES * length;

  /** Where the ankle is, seen from where it stands under the hips, once it has covered a share of its way on the floor. */
  const onFloor = (share: number) => {
    const tip = TOE_OFF * max(0, (share - 0.45) / 0.55) ** 2;
    return { z: way * (AHEAD - share) + toes * (1 - cos(tip)), y: toes * sin(tip), tip };
  };
  const last = onFloor(1);
  const first = onFloor(0);

  /** In rounds of two steps, from 0 to 1. */
  let part = 0;
  /** Of the steps, as a share of the usual one. Slower walking takes smaller and fewer steps. */
  let size = 1;
  const rise = () => size * (bounce * cos(4 * PI * (part - standing - 0.09)) - deep);

  function ankleAt(at: number) {
    if (at < standing) return onFloor(at / standing);
    const share = (at - standing) / (1 - standing);
    const eased = MathUtils.smoothstep(share, 0, 1);
    return {
      z: last.z + (first.z - last.z) * eased,
      y: last.y * (1 - eased) + lift * length * sin(PI * share) ** 1.5 * (1 - 0.35 * share),
      tip: last.tip * (1 - eased) + 0.35 * sin(PI * min(1, share * 1.3)) - 0.12 * sin(PI * share ** 3),
    };
  }

  return {
    /** Goes on for some seconds, at a pace in metres a second. */
    go(seconds: number, pace: number): void {
      const share = pace / WALKING_PACE;
      size = min(LONGEST_STEP, Math.sqrt(share));
      if (size > 0) part = (part + (seconds * stride * share) / size / (2 * PI)) % 1;
    },
    /** How far the left leg is before the right one, -1 to 1. */
    stride: () => size * cos(2 * PI * part),
    /** How much higher than at rest the hips are. They are highest between two steps. */
    rise,
    /** Bends a leg so that its foot is where it belongs under the hips. */
    bend(into: Step, isLeft: boolean): void {
      const ankle = ankleAt(isLeft ? part : (part + 0.5) % 1);
      const z = size * ankle.z;
      const down = length + rise() - size * ankle.y;
      const far = min(length * 0.9995, max(Math.abs(thigh - shin) + 0.001, hypot(down, z)));
      const lean = atan2(z, down);
      const bend = acos((thigh ** 2 + far ** 2 - shin ** 2) / (2 * thigh * far));
      into.thigh = lean + bend;
      into.shin = atan2(far * sin(lean) - thigh * sin(into.thigh), far * cos(lean) - thigh * cos(into.thigh));
      into.toes = size * ankle.tip;
    },
  };
}
