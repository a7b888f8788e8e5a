import { Vector3 } from 'three';

/**
 * Makes an object follow a moving point with a delay of 1 / `rate` seconds. Assumes that the point moved evenly since the
 * last frame, so that the frame rate and late frames don't affect the visible path.
 */
export function createSmoothFollow(rate: number) {
  const from = new Vector3();
  const to = new Vector3();
  return {
    /** The position of the target point. Set it on every frame. */
    to,
    /** Call this when the target point has jumped to a new position. */
    start: () => void from.copy(to),
    moveFollower(follower: Vector3, step: number): void {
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
