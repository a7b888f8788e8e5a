const WINDOW_MS = 2_500;
const CLICKS = 5;

/**
 * Returns a function to call with the time of each click. It returns true for the fifth quick click,
 * then starts counting again.
 */
export function createClickCounter(): (now: number) => boolean {
  let times: readonly number[] = [];
  return now => {
    times = [...times.filter(time => now - time < WINDOW_MS), now];
    if (times.length < CLICKS) return false;
    times = [];
    return true;
  };
}
