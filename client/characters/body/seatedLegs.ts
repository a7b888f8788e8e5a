const { asin, acos, cos, sin, min, max } = Math;

/** How high the joints of the hips are over the seat. */
export const HIPS_OVER_SEAT = 0.09;
/** The height of the seat that everybody sits on until somebody says otherwise. */
export const USUAL_SEAT = 0.55;

/** Whoever sits in the middle of a seat is this far from its edge: shorter thighs end on the cushion. */
const EDGE = 0.2;
/** How far thighs go down over the edge, and how far knees rise over a low seat. */
const MOST_DOWN = 0.4;
const MOST_UP = 0.45;

type Leg = {
  readonly thigh: number;
  readonly shin: number;
  /** The height of the ankle of somebody who stands. */
  readonly ankle: number;
};

/** In radians: how far the thigh goes down, and the shin forwards. */
export type SeatedLegs = {
  readonly thigh: number;
  readonly shin: number;
  /** The legs lie on the seat, toes up. */
  readonly areStretched: boolean;
};

/** Bends legs over the edge of a seat so that the soles come to the floor, as far as the legs are long enough. */
export function seatedLegs({ thigh, shin, ankle }: Leg, seat: number, forwards: number): SeatedLegs {
  if (thigh < EDGE) return { thigh: 0.08, shin: Math.PI / 2 - 0.12, areStretched: true };
  const drop = max(0, seat + HIPS_OVER_SEAT - ankle);
  const wanted = asin(max(-1, min(1, (drop - shin * cos(forwards)) / thigh)));
  const down = max(-MOST_UP, min(MOST_DOWN, wanted));
  // Over a very low seat the knees cannot rise enough, and the feet go farther ahead.
  const ahead = acos(max(0, min(1, (drop - thigh * sin(down)) / shin)));
  return { thigh: down, shin: wanted < -MOST_UP ? ahead : forwards, areStretched: false };
}
