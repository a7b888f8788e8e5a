/** Frames never come exactly on time. */
const TOLERANCE_MS = 4;
/** After a longer pause things go on from where they were. */
const LONGEST_MS = 200;

/**
 * Runs something at its own pace within a faster frame loop: call what you get on every frame. The step gets the seconds
 * since the last one.
 */
export function every(ms: number, run: (step: number) => void): (now: number) => void {
  let last: number | null = null;
  return now => {
    last ??= now;
    const passed = now - last;
    if (passed < ms - TOLERANCE_MS) return;
    last = now;
    run(Math.min(passed, Math.max(ms, LONGEST_MS)) / 1000);
  };
}
