import { MathUtils, type Object3D } from 'three';

/** The inside of the tank, seen from the front. */
export const WATER = { middle: 0.8925, top: 1.1175, bottom: 0.6625, halfWidth: 0.5 } as const;
/** The height at which fish gather when they are fed. */
const FEEDING_HEIGHT = 1.0575;

type Swimmer = {
  readonly isJellyfish: boolean;
  readonly length: number;
  /** The centre of the fish's path. */
  readonly x: number;
  readonly y: number;
  readonly z: number;
  readonly speed: number;
  readonly reach: number;
  readonly phase: number;
  /** How fast the fish beats its tail. */
  readonly beat: number;
  /** The current phase of the tail's beat. */
  beaten: number;
  /** How strongly food attracts the fish, from 0 to 1. */
  eagerness: number;
  /** 0 faces right, π faces left. */
  heading: number;
};

/** Creates a fish or jellyfish with a random path through the tank. */
export function createSwimmer(random: () => number, length: number, isJellyfish = false): Swimmer {
  return {
    isJellyfish,
    length,
    x: (random() - 0.5) * 0.55,
    y: 0.7725 + 0.22 * random(),
    z: (random() - 0.5) * 0.2,
    speed: isJellyfish ? 0.06 + 0.05 * random() : 0.22 + 0.3 * random(),
    reach: isJellyfish ? 0.22 : 0.28 + 0.12 * random(),
    phase: 6.28 * random(),
    beat: 6 + 3 * random(),
    beaten: 0,
    eagerness: 0,
    heading: 0,
  };
}

export type Moment = { readonly seconds: number; readonly step: number; readonly isFed: boolean };

/**
 * Moves a swimmer to its position at this moment, and swings its tail. Fed fish beat their tails faster. The phase adds up
 * over time, so the tail never jumps. `number` is the swimmer's index in the tank.
 */
export function swim(
  swimmer: Swimmer,
  number: number,
  { seconds, step, isFed }: Moment,
  body: Object3D,
  tail?: Object3D,
): void {
  const { isJellyfish, phase, length } = swimmer;
  swimmer.eagerness += ((isFed ? 1 : 0) - swimmer.eagerness) * Math.min(1, 1.6 * step);
  swimmer.beaten += step * swimmer.beat * (1 + swimmer.eagerness);
  const { eagerness } = swimmer;
  const way = seconds * swimmer.speed + phase;

  const lane = -0.21 + 0.14 * (number % 4);
  const x = (swimmer.x + Math.sin(way) * swimmer.reach) * (1 - 0.75 * eagerness) + lane * eagerness;
  // Slows the fish down near the glass, and keeps its nose inside.
  const room = WATER.halfWidth - 0.02 - length / 2;
  const y = swimmer.y + (isJellyfish ? 0.09 * Math.sin(1.1 * seconds + phase) : 0.02 * Math.sin(2.3 * way));
  body.position.set(
    room * Math.tanh(x / room),
    y + (FEEDING_HEIGHT - y) * eagerness * (isJellyfish ? 0.15 : 0.85),
    swimmer.z + 0.04 * Math.sin(0.7 * way),
  );
  if (isJellyfish) return;

  const target = Math.cos(way) >= 0 ? 0 : Math.PI;
  swimmer.heading = MathUtils.lerp(swimmer.heading, target, Math.min(1, 5 * step));
  const swing = Math.sin(swimmer.beaten + number);
  body.rotation.set(0, swimmer.heading + 0.07 * swing, 0.06 * Math.cos(2.3 * way));
  tail?.rotation.set(0, 0.55 * swing, 0);
}
