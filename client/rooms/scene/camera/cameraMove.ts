import { MathUtils } from 'three';
import { isReducedMotion } from '#core/settings/motion.ts';
import { createView, type View } from './views.ts';

const MOVE_MS = 450;

export function createCameraMove(camera: View) {
  const from = createView();
  const to = createView();
  let startedAt: number | null = null;
  return {
    isRunning: () => startedAt !== null,
    /** Starts moving from the current view to the one that `aim` sets. */
    start(aim: (view: View) => void): void {
      from.position.copy(camera.position);
      from.target.copy(camera.target);
      aim(to);
      startedAt = performance.now();
    },
    drop(): void {
      startedAt = null;
    },
    /** Returns true in the frame in which the camera arrives. */
    update(now: number): boolean {
      if (startedAt === null) return false;
      const share = isReducedMotion() ? 1 : Math.min(1, Math.max(0, now - startedAt) / MOVE_MS);
      const eased = MathUtils.smoothstep(share, 0, 1);
      camera.position.lerpVectors(from.position, to.position, eased);
      camera.target.lerpVectors(from.target, to.target, eased);
      if (share === 1) startedAt = null;
      return share === 1;
    },
  };
}
