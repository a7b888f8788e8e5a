import { ApiError } from '../requests/apiError.ts';

/** What the user reads when an action of theirs failed. */
export function userErrorText(error: unknown): string {
  if (error instanceof ApiError) return error.message;
  // Each browser has words of its own for a server that was not reached; Safari's are "Load failed".
  const unreachable = error instanceof Error && /fetch|Load failed/.test(error.message);
  return unreachable ? 'Cannot reach the Quorvel server.' : 'Something went wrong. Please try again.';
}
