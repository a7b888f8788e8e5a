/** Frames aren't exactly on time, so a run may be this much early. */
const TOLERANCE_MS = 4;
/** Maximum `step`, so that animations don't jump ahead after a pause. */
const MAX_STEP_MS = 200;

/**
 * Runs a function at its own interval within a faster frame loop: call the returned function on every frame. `step` is the
 * number of seconds since the last run.
 */
export function runEvery(ms: number, run: (step: number) => void): (now: number) => void {
  let last: number | null = null;
  return now => {
    last ??= now;
    const passed = now - last;
    if (passed < ms - TOLERANCE_MS) return;
    last = now;
    run(Math.min(passed, Math.max(ms, MAX_STEP_MS)) / 1000);
  };
}
