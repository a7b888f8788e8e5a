const MAX_WRONG = 5;
const LOCKED_MS = 15 * 60_000;

/** Number of wrong attempts in a row, and the time until which further attempts are blocked. */
export type Tries = { wrong: number; lockedUntil: number };

export const createTries = (): Tries => ({ wrong: 0, lockedUntil: 0 });

export const getLockedUntil = ({ lockedUntil: until }: Tries): string | null =>
  until > Date.now() ? new Date(until).toISOString() : null;

/** Counts a wrong attempt. Returns true if further attempts are now blocked. */
export function countWrong(tries: Tries): boolean {
  tries.wrong += 1;
  if (tries.wrong < MAX_WRONG) return false;
  Object.assign(tries, { wrong: 0, lockedUntil: Date.now() + LOCKED_MS });
  return true;
}
