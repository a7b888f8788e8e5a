import { ApiError, WENT_WRONG } from './requests/apiError.ts';

export const UNREACHABLE = 'Cannot reach the Quorvel server.';

/** What browsers and the hub's library say when the server is out of reach. Safari's words are "Load failed". */
export const isUnreachable = (error: unknown): boolean =>
  error instanceof Error &&
  !error.message.includes('HubException: ') &&
  /fetch|Load failed|not in the 'Connected' State|connection being closed|WebSocket closed|Server timeout/.test(
    error.message,
  );

/** The hub was away, so nothing was sent. Any other failure on the way leaves that open. */
export const isUnsent = (error: unknown): boolean =>
  error instanceof Error && error.message.includes("not in the 'Connected' State");

/** An error's own words, or others where it has none. What a hub refuses comes with its library's words in front. */
export function errorText(error: unknown, otherwise = WENT_WRONG): string {
  if (!(error instanceof Error) || error.message === WENT_WRONG) return otherwise;
  return isUnreachable(error) ? UNREACHABLE : error.message.split('HubException: ').at(-1) || otherwise;
}

/** The same for what a browser may have failed at: its own words for that are nothing to show. */
export function userErrorText(error: unknown, otherwise = WENT_WRONG): string {
  if (error instanceof ApiError && error.message !== WENT_WRONG) return error.message;
  return isUnreachable(error) ? UNREACHABLE : otherwise;
}
