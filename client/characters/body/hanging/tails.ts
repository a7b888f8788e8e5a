import { MathUtils, type Object3D, Vector3 } from 'three';

const { asin, atan2, cos, exp, hypot, max, min, PI, sin } = Math;

/** Height of a tail's middle above the bed that it lies on, in metres. */
const THICK = 0.11;
/** How fast a tail moves aside: the rate per second at which the remaining distance decays exponentially. */
const SETTLE_RATE = 7;

type TailOptions = {
  /** How far the back is behind the middle of the body. */
  readonly back: number;
  /** Root nodes of the tails, at the hips. The first child of each is in the middle of the tail. */
  readonly tails: readonly Object3D[];
};

/** Moves tails aside for people who lie down, and sways them otherwise. The models face -z. */
export function createTails({ back, tails }: TailOptions) {
  const swept = tails.map(tail => {
    const { x, z } = tail.children[0]?.position ?? new Vector3(0, 0, 1);
    const raised = asin(max(0, min(0.8, (THICK - back + tail.position.z) / hypot(x, z))));
    const beside = atan2((x < 0 ? -1 : 1) * cos(raised), -sin(raised)) - atan2(x, z);
    return { tail, beside: MathUtils.euclideanModulo(beside + PI, 2 * PI) - PI };
  });
  let lying = 0;
  /** `stride` is how far the left leg is in front of the right one, from -1 to 1. */
  return (time: number, step: number, stride: number, isLying: boolean): void => {
    if (tails.length === 0) return;
    lying += ((isLying ? 1 : 0) - lying) * (step > 0 ? 1 - exp(-SETTLE_RATE * step) : 1);
    const sway = (0.07 * sin(1.3 * time) + 0.14 * stride) * (1 - lying);
    for (const { tail, beside } of swept) tail.rotation.y = sway + beside * lying;
  };
}
