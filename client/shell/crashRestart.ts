const COUNT_KEY = 'quorvel:crash-count';
const FIRST_KEY = 'quorvel:crash-first-ts';

const WINDOW_MS = 20_000;
const RESTARTS_IN_WINDOW = 3;

/** Counts a crash, and tells whether the app may reload by itself or keeps crashing. */
export function allowCrashRestart(): boolean {
  try {
    const now = Date.now();
    const first = Number(sessionStorage.getItem(FIRST_KEY));
    const isRepeated = first !== 0 && now - first < WINDOW_MS;
    const count = isRepeated ? Number(sessionStorage.getItem(COUNT_KEY)) + 1 : 1;
    if (!isRepeated) sessionStorage.setItem(FIRST_KEY, String(now));
    sessionStorage.setItem(COUNT_KEY, String(count));
    return count <= RESTARTS_IN_WINDOW;
  } catch {
    // Without a memory, a restart is still the best bet.
    return true;
  }
}

/** Called once the app has run for a while, so that only quick crashes add up. */
export function clearCrashCount(): void {
  try {
    sessionStorage.removeItem(COUNT_KEY);
    sessionStorage.removeItem(FIRST_KEY);
  } catch {
    // Nothing is counted there either.
  }
}
