const WINDOW_MS = 2_500;
const CLICKS = 5;

/**
 * Returns a function that takes the time of each click, and returns true for the fifth quick one. Then
 * it starts counting again.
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
