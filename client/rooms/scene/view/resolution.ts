const WARM_UP_MS = 6_000;
const FRAMES = 60;
/** Maximum average duration of a frame before the resolution is lowered. */
const SLOW_MS = 42;
/** Anything longer is a pause, not a slow frame. */
const HITCH_MS = 250;
const STEP = 0.25;
const MIN_PIXEL_RATIO = 0.75;

/**
 * Lowers the resolution if frames take too long. Call the returned function with the duration of each frame. It returns the
 * new pixel ratio when that changes. The resolution never increases again.
 */
export function createResolution(start: number, now: number) {
  let ratio = start;
  let warmUntil = now + WARM_UP_MS;
  let sum = 0;
  let count = 0;
  return (duration: number, at: number): number | null => {
    if (duration > HITCH_MS || at < warmUntil) {
      sum = count = 0;
      return null;
    }
    sum += duration;
    count += 1;
    if (count < FRAMES) return null;
    const mean = sum / count;
    sum = count = 0;
    if (mean <= SLOW_MS || ratio <= MIN_PIXEL_RATIO) return null;
    ratio = Math.max(MIN_PIXEL_RATIO, ratio - STEP);
    warmUntil = at + WARM_UP_MS;
    return ratio;
  };
}
