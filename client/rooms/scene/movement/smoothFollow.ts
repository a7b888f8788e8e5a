import { Vector3 } from 'three';

/**
 * Brings something after a moving point, softly where that sets off, turns or stops: 1 / `rate` seconds behind it. The point is
 * taken to have moved evenly since the last frame, so neither the rate of frames nor a late one changes the way that is seen.
 */
export function createSmoothFollow(rate: number) {
  /** Where the point was in the last frame. */
  const from = new Vector3();
  const to = new Vector3();
  return {
    /** Where the point is: set it in each frame. */
    to,
    /** The point has not come from where it was. */
    start: () => void from.copy(to),
    bring(follower: Vector3, step: number): void {
      if (step <= 0) return;
      const left = Math.exp(-rate * step);
      for (const axis of ['x', 'y', 'z'] as const) {
        const behind = (to[axis] - from[axis]) / (rate * step);
        follower[axis] = to[axis] - behind + (follower[axis] - from[axis] + behind) * left;
      }
      from.copy(to);
    },
  };
}
