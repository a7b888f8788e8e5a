import { isSamePlace, MOTION_WINDOW_MS, type MotionSample } from './motion.ts';

/** Others are drawn this much in the past, between two reports of where they were, as long as their line is not known. */
export const USUAL_DELAY_MS = 120;
/** So much slower or faster may somebody's time pass, until they are drawn with the delay that their line needs. */
const MOST_BEND = 0.1;
const SETTLE_MS = 300;
/** So far behind what was reported, a figure hurries along its way. */
const HURRY_MS = 2_000;
/** The way of a longer gap is not known any more: they are drawn where they are now. */
const JUMP_MS = MOTION_WINDOW_MS;

/**
 * The time at which somebody's samples are drawn. It runs evenly, whatever the line does, and skips no way that was not seen:
 * who had come to the end of their samples goes on from there.
 */
export function createPlayback(): (buffer: readonly MotionSample[], delay: number, now: number) => number {
  let at = Number.NEGATIVE_INFINITY;
  let drawnAt = 0;
  let newest: MotionSample | undefined;

  function goOn(buffer: readonly MotionSample[], end: MotionSample): void {
    let last = end;
    for (let index = buffer.lastIndexOf(end) + 1; index > 0 && index < buffer.length; index += 1) {
      const next = buffer[index];
      if (!next) return;
      if (!isSamePlace(last, next)) {
        at = Math.min(at, last.t);
        return;
      }
      last = next;
    }
  }

  return (buffer, delay, now) => {
    const passed = now - drawnAt;
    drawnAt = now;
    if (newest && at > newest.t) goOn(buffer, newest);
    newest = buffer.at(-1);
    const off = now - delay - (at + passed);
    const fastest = Math.max(MOST_BEND, off / HURRY_MS);
    const bend = Math.max(-MOST_BEND, Math.min(fastest, off / SETTLE_MS));
    at = Math.abs(off) < JUMP_MS ? at + passed * (1 + bend) : now - delay;
    return at;
  };
}
