import { MathUtils } from 'three';

const { sin, cos, acos, atan2, hypot, min, max, PI } = Math;

/** Speed at which rooms move everyone, in metres per second. */
export const WALKING_PACE = 3;
/** Maximum length of steps at higher speeds, as a fraction of the usual length. Beyond that, people take more steps. */
const LONGEST_STEP = 1.1;
/** Distance from the ankle to the toes, in leg lengths. */
const TOES = 0.17;
/** How far a foot is tipped when it leaves the floor, in radians. */
const TOE_OFF = 0.6;
/**
 * Minimum fraction of the time that each foot stands on the floor. Slow styles at full speed let the feet slide a little
 * instead: with both feet in the air, the body would seem to fly.
 */
const MIN_STANDING = 0.2;
/** Fraction of a foot's way on the floor that is in front of the hips. */
const AHEAD = 0.4;

export type Gait = {
  /** Angular frequency of the steps, in radians per second. Two steps are a full circle. */
  readonly stride: number;
  /** How far a leg swings, in radians. */
  readonly swing: number;
  /** Amplitude of the hips' up-and-down movement, in metres. */
  readonly bounce: number;
  /** In leg lengths: how high a swinging foot is lifted, and how much lower than usual the hips are. */
  readonly lift?: number;
  readonly crouch?: number;
};

type Leg = { readonly thigh: number; readonly shin: number };

/** Pose of a leg while walking, in radians: thigh and shin forwards, toes downwards. */
export type Step = { thigh: number; shin: number; toes: number };

/**
 * Calculates the walk cycle of the legs. Feet stand still on the floor while they carry weight, roll over their toes and
 * swing forwards with bent knees.
 */
export function createWalk({ thigh, shin }: Leg, { stride, swing, bounce, lift = 0.2, crouch = 0 }: Gait) {
  const length = thigh + shin;
  const way = 1.3 * sin(swing) * length;
  // Lower the hips, so that the feet still reach the floor when they are far apart.
  const deep = (0.02 + 0.35 * (1 - cos(swing)) + crouch) * length;
  const standing = max(MIN_STANDING, min(0.6, (way * stride) / (2 * PI * WALKING_PACE)));
  const toes = TOES * length;

  /**
   * Returns the position of the ankle while the foot is on the floor, relative to where it is while standing. `share` is
   * the elapsed fraction of that time.
   */
  const onFloor = (share: number) => {
    const tip = TOE_OFF * max(0, (share - 0.45) / 0.55) ** 2;
    return { z: way * (AHEAD - share) + toes * (1 - cos(tip)), y: toes * sin(tip), tip };
  };
  const last = onFloor(1);
  const first = onFloor(0);

  /** Phase of the walk cycle, from 0 to 1. A cycle has two steps. */
  let part = 0;
  /** Size of the steps as a fraction of the usual size. Slower walking takes smaller and fewer steps. */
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
    /** Advances the walk cycle by some seconds. `pace` is the speed in metres per second. */
    advance(seconds: number, pace: number): void {
      const share = pace / WALKING_PACE;
      size = min(LONGEST_STEP, Math.sqrt(share));
      if (size > 0) part = (part + (seconds * stride * share) / size / (2 * PI)) % 1;
    },
    /** How far the left leg is in front of the right one, from -1 to 1. */
    stride: () => size * cos(2 * PI * part),
    /** How much higher than at rest the hips are. They are highest between two steps. */
    rise,
    /** Calculates the angles at which a leg puts its foot in the current position, and writes them to `into`. */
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
