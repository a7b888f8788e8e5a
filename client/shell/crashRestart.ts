import { addCrash, canRestart } from '#core/platform/crashes.ts';

const COUNT_KEY = 'quorvel:crash-count';
const FIRST_KEY = 'quorvel:crash-first-ts';

/** Counts a crash. Returns true if the app may reload by itself, and false if it keeps crashing. */
export function allowCrashRestart(): boolean {
  try {
    const firstAt = Number(sessionStorage.getItem(FIRST_KEY));
    const count = Number(sessionStorage.getItem(COUNT_KEY));
    const crashes = addCrash(firstAt === 0 ? null : { firstAt, count });
    sessionStorage.setItem(FIRST_KEY, String(crashes.firstAt));
    sessionStorage.setItem(COUNT_KEY, String(crashes.count));
    return canRestart(crashes);
  } catch {
    // Without storage, a restart is still the best option.
    return true;
  }
}

/** Call this when the app has run for a while, so that only quick crashes are counted. */
export function clearCrashCount(): void {
  try {
    sessionStorage.removeItem(COUNT_KEY);
    sessionStorage.removeItem(FIRST_KEY);
  } catch {
    // Without storage, nothing was counted.
  }
}
