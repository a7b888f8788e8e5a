const WINDOW_MS = 2_500;
const CLICKS = 5;

/** Tells for each click, by its time, whether it is the last of five quick ones. Then it counts afresh. */
export function quickClicks(): (now: number) => boolean {
  let times: readonly number[] = [];
  return now => {
    times = [...times.filter(time => now - time < WINDOW_MS), now];
    if (times.length < CLICKS) return false;
    times = [];
    return true;
  };
}
