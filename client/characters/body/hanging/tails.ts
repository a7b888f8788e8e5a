import { MathUtils, type Object3D, Vector3 } from 'three';

const { asin, atan2, cos, exp, hypot, max, min, PI, sin } = Math;

/** How high over a bed the middle of a tail is that lies on it, in metres. */
const THICK = 0.11;
/** How fast a tail gets there: the logarithm of its way sinks by this every second. */
const SETTLING = 7;

type TailOptions = {
  /** How far behind the middle of the body its back is. */
  readonly back: number;
  /** They hang from the hips. The node below each is in the middle of it. */
  readonly tails: readonly Object3D[];
};

/** Keeps tails from under people who lie, and sways them otherwise. The models look along -z. */
export function createTails({ back, tails }: TailOptions) {
  const swept = tails.map(tail => {
    const { x, z } = tail.children[0]?.position ?? new Vector3(0, 0, 1);
    const raised = asin(max(0, min(0.8, (THICK - back + tail.position.z) / hypot(x, z))));
    const beside = atan2((x < 0 ? -1 : 1) * cos(raised), -sin(raised)) - atan2(x, z);
    return { tail, beside: MathUtils.euclideanModulo(beside + PI, 2 * PI) - PI };
  });
  let lying = 0;
  /** `stride`: how far the left leg is before the right one, -1 to 1. */
  return (time: number, step: number, stride: number, isLying: boolean): void => {
    if (tails.length === 0) return;
    lying += ((isLying ? 1 : 0) - lying) * (step > 0 ? 1 - exp(-SETTLING * step) : 1);
    const sway = (0.07 * sin(1.3 * time) + 0.14 * stride) * (1 - lying);
    for (const { tail, beside } of swept) tail.rotation.y = sway + beside * lying;
  };
}
