import { createBackoff, PATIENT } from '../backoff.ts';
import { isRefused } from '../requests/failure.ts';
import { getHub, waitForConnection } from './chatHub.ts';

const FIRST_PAUSE_MS = 1_000;

export type RetryOptions = {
  /** Called after every failed try. */
  readonly onFailure?: () => unknown;
  /** Returns false if nobody needs the response any more, or a newer request exists. Then there are no further tries. */
  readonly isWanted?: () => boolean;
};

/**
 * Use this if something would be missing without the response, or if other people wait for the request, such as hanging up.
 * Repeats the request until the server answers, so it must be safe to send twice, and each try must send the current state.
 * Rejects if the server refuses, and if the live connection is lost, because everything is loaded again on reconnect. To
 * keep trying through outages, use `retryAcrossConnections`.
 */
export async function retryUntilAnswered<Answer>(
  request: () => Promise<Answer>,
  { onFailure, isWanted = () => true }: RetryOptions = {},
): Promise<Answer> {
  const tries = createBackoff(FIRST_PAUSE_MS, PATIENT);
  const canRetry = () => isWanted() && getHub().state === 'Connected';
  for (;;) {
    try {
      return await request();
    } catch (error) {
      onFailure?.();
      if (isRefused(error) || !canRetry()) throw error;
      await tries.pause();
      if (!canRetry()) throw error;
    }
  }
}

/**
 * Like `retryUntilAnswered`, but continues on the next connection. Use this if nothing can be decided without the response.
 * Rejects if the server refuses, and after a sign-out.
 */
export async function retryAcrossConnections<Answer>(request: () => Promise<Answer>): Promise<Answer> {
  const hub = getHub();
  const tries = createBackoff(FIRST_PAUSE_MS);
  for (;;) {
    try {
      return await request();
    } catch (failure) {
      if (isRefused(failure)) throw failure;
      await Promise.race([tries.pause(), waitForConnection()]);
      // The user has signed out.
      if (getHub() !== hub) throw failure;
    }
  }
}
