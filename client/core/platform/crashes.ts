/** Crashes in quick succession. */
type Crashes = { readonly firstAt: number; readonly count: number };

const WINDOW_MS = 20_000;
const RESTARTS_IN_WINDOW = 3;

/** Returns the count after a crash that happens now. */
export function addCrash(before: Crashes | null): Crashes {
  const now = Date.now();
  const isRepeated = before !== null && now - before.firstAt < WINDOW_MS;
  return isRepeated ? { ...before, count: before.count + 1 } : { firstAt: now, count: 1 };
}

/** True if the app may restart by itself. After too many crashes, it would only crash again. */
export const canRestart = ({ count }: Crashes): boolean => count <= RESTARTS_IN_WINDOW;
