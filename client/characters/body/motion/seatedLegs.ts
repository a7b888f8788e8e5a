const { asin, acos, cos, sin, min, max } = Math;

/** How high the joints of the hips are over the seat. */
export const HIPS_OVER_SEAT = 0.09;
/** The height of the seat that everybody sits on until somebody says otherwise. */
export const USUAL_SEAT = 0.55;

/** From the middle of a seat to its edge: shorter thighs end on the cushion. */
export const SEAT_EDGE = 0.2;
/** How far thighs go down: they lie on the cushion. And how far knees rise over a low seat. */
const MOST_DOWN = 0.14;
const MOST_UP = 0.45;

type Leg = {
  readonly thigh: number;
  readonly shin: number;
  /** The height of the ankle of somebody who stands. */
  readonly ankle: number;
};

/** From the ankle to the tip of the shoe, and how far a foot stretches towards the floor. */
const FOOT = 0.22;
const MOST_STRETCHED = 0.6;

/** In radians: how far the thigh goes down, the shin forwards, and the toes down. */
export type SeatedLegs = {
  readonly thigh: number;
  readonly shin: number;
  readonly toes: number;
  /** The legs lie on the seat, toes up. */
  readonly areStretched: boolean;
};

/** Bends legs over the edge of a seat so that the soles, or at least the toes, come to the floor if they are long enough. */
export function seatedLegs({ thigh, shin, ankle }: Leg, seat: number, forwards: number): SeatedLegs {
  if (thigh < SEAT_EDGE) return { thigh: 0.08, shin: Math.PI / 2 - 0.12, toes: 0, areStretched: true };
  const drop = max(0, seat + HIPS_OVER_SEAT - ankle);
  const wanted = asin(max(-1, min(1, (drop - shin * cos(forwards)) / thigh)));
  const down = max(-MOST_UP, min(MOST_DOWN, wanted));
  // Over a very low seat the knees cannot rise enough, and the feet go farther ahead.
  const ahead = acos(max(0, min(1, (drop - thigh * sin(down)) / shin)));
  const bent = wanted < -MOST_UP ? ahead : forwards;
  const hangs = max(0, drop - thigh * sin(down) - shin * cos(bent));
  return { thigh: down, shin: bent, toes: min(MOST_STRETCHED, hangs / FOOT), areStretched: false };
}
