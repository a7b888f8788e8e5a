/**
 * Runs the action immediately. Calls within the next `interval` milliseconds are combined into one
 * run at the end of that time.
 */
export function createThrottle(action: () => void, interval: number) {
  let lastRun = -Infinity;
  let timer: ReturnType<typeof setTimeout> | undefined;
  function run(): void {
    timer = undefined;
    lastRun = performance.now();
    action();
  }
  return {
    request(): void {
      if (timer !== undefined) return;
      const pause = lastRun + interval - performance.now();
      if (pause <= 0) run();
      else timer = setTimeout(run, pause);
    },
    cancel(): void {
      clearTimeout(timer);
      timer = undefined;
    },
  };
}
