const { asin, acos, cos, sin, min, max } = Math;

/** Height of the hip joints above the seat, in metres. */
export const HIPS_OVER_SEAT = 0.09;
/** Default height of a seat, in metres. */
export const USUAL_SEAT = 0.55;

/** Distance from the middle of a seat to its edge. Shorter thighs end on the cushion. */
export const SEAT_EDGE = 0.2;
/** Maximum angles of the thighs in radians: downwards, because they rest on the cushion, and upwards, over a low seat. */
const MAX_DOWN = 0.14;
const MAX_UP = 0.45;

type Leg = {
  readonly thigh: number;
  readonly shin: number;
  /** Height of the ankle while standing. */
  readonly ankle: number;
};

/** Length of a foot from the ankle to the tip of the shoe, and how far it can stretch towards the floor, in radians. */
const FOOT = 0.22;
const MAX_STRETCH = 0.6;

/** Angles in radians: thigh downwards, shin forwards, toes downwards. */
export type SeatedLegs = {
  readonly thigh: number;
  readonly shin: number;
  readonly toes: number;
  /** True if the legs are stretched out on the seat, toes up. */
  readonly areStretched: boolean;
};

/** Bends legs over the edge of a seat. The soles, or at least the toes, reach the floor if the legs are long enough. */
export function seatedLegs({ thigh, shin, ankle }: Leg, seat: number, forwards: number): SeatedLegs {
  if (thigh < SEAT_EDGE) return { thigh: 0.08, shin: Math.PI / 2 - 0.12, toes: 0, areStretched: true };
  const drop = max(0, seat + HIPS_OVER_SEAT - ankle);
  const wanted = asin(max(-1, min(1, (drop - shin * cos(forwards)) / thigh)));
  const down = max(-MAX_UP, min(MAX_DOWN, wanted));
  // Over a very low seat the knees can't rise far enough, so the feet move further forwards.
  const ahead = acos(max(0, min(1, (drop - thigh * sin(down)) / shin)));
  const bent = wanted < -MAX_UP ? ahead : forwards;
  const hangs = max(0, drop - thigh * sin(down) - shin * cos(bent));
  return { thigh: down, shin: bent, toes: min(MAX_STRETCH, hangs / FOOT), areStretched: false };
}
