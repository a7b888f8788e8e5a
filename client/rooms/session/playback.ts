import { isSamePosition, MOTION_WINDOW_MS, type MotionSample } from './motion.ts';

/** Interpolation delay until the delay of a person's connection is known. */
export const USUAL_DELAY_MS = 120;
/** Maximum change of the playback speed while the interpolation delay is being adjusted, as a share of the normal speed. */
const MAX_SPEED_CHANGE = 0.1;
const SETTLE_MS = 300;
/** If the playback is far behind, it catches up within about this time. */
const HURRY_MS = 2_000;
/** After a longer gap, people jump to their current position, because the path in between is unknown. */
const JUMP_MS = MOTION_WINDOW_MS;

/**
 * Returns a function that returns the time at which to draw a person's samples. That time advances evenly even if
 * the samples arrive irregularly, and only skips part of a walk after a long gap. If the samples ran out, it
 * continues from the last one.
 */
export function createPlayback(): (buffer: readonly MotionSample[], delay: number, now: number) => number {
  let at = Number.NEGATIVE_INFINITY;
  let drawnAt = 0;
  let newest: MotionSample | undefined;

  function continueFromEnd(buffer: readonly MotionSample[], end: MotionSample): void {
    let last = end;
    for (let index = buffer.lastIndexOf(end) + 1; index > 0 && index < buffer.length; index += 1) {
      const next = buffer[index];
      if (!next) return;
      if (!isSamePosition(last, next)) {
        at = Math.min(at, last.t);
        return;
      }
      last = next;
    }
  }

  return (buffer, delay, now) => {
    const passed = now - drawnAt;
    drawnAt = now;
    if (newest && at > newest.t) continueFromEnd(buffer, newest);
    newest = buffer.at(-1);
    const off = now - delay - (at + passed);
    const fastest = Math.max(MAX_SPEED_CHANGE, off / HURRY_MS);
    const bend = Math.max(-MAX_SPEED_CHANGE, Math.min(fastest, off / SETTLE_MS));
    at = Math.abs(off) < JUMP_MS ? at + passed * (1 + bend) : now - delay;
    return at;
  };
}
