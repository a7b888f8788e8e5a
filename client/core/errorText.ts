import { ApiError, WENT_WRONG } from './requests/apiError.ts';

export const UNREACHABLE = 'Cannot reach the Quorvel server.';

/** An error's own words, or others where it has none. What a hub refuses comes with its library's words in front. */
export const errorText = (error: unknown, otherwise = WENT_WRONG): string =>
  (error instanceof Error && error.message.split('HubException: ').at(-1)) || otherwise;

/** The same for what a browser may have failed at: its own words for that are nothing to show. */
export function userErrorText(error: unknown, otherwise = WENT_WRONG): string {
  if (error instanceof ApiError) return error.message;
  // Each browser has words of its own for a server that was not reached; Safari's are "Load failed".
  const unreachable = error instanceof Error && /fetch|Load failed/.test(error.message);
  return unreachable ? UNREACHABLE : otherwise;
}
