const MAX_WRONG = 5;
const LOCKED_MS = 15 * 60_000;

/** Number of wrong attempts in a row, and the time until which further attempts are blocked. */
export type WrongAttempts = { count: number; lockedUntil: number };

export const createWrongAttempts = (): WrongAttempts => ({ count: 0, lockedUntil: 0 });

export const getLockedUntil = ({ lockedUntil: until }: WrongAttempts): string | null =>
  until > Date.now() ? new Date(until).toISOString() : null;

/** Counts a wrong attempt. Returns true if further attempts are now blocked. */
export function countWrongAttempt(wrongAttempts: WrongAttempts): boolean {
  wrongAttempts.count += 1;
  if (wrongAttempts.count < MAX_WRONG) return false;
  Object.assign(wrongAttempts, { count: 0, lockedUntil: Date.now() + LOCKED_MS });
  return true;
}
