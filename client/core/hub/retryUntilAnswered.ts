import { createBackoff, PATIENT } from '../backoff.ts';
import { isRefused } from '../requests/failure.ts';
import { getHub, waitForConnection } from './chatHub.ts';

const FIRST_PAUSE_MS = 1_000;

export type RetryOptions = {
  /** Returns false if nobody needs the response any more, or a newer request exists. Then there are no further tries. */
  readonly isWanted?: () => boolean;
};

/**
 * Repeats a request until the server answers, with growing pauses, and immediately on reconnect. It must be safe to send
 * twice. Rejects if the server refuses, and after a sign-out.
 */
export async function retryUntilAnswered<Answer>(
  request: () => Promise<Answer>,
  { isWanted = () => true }: RetryOptions = {},
): Promise<Answer> {
  const hub = getHub();
  const pauses = createBackoff(FIRST_PAUSE_MS, PATIENT);
  for (;;) {
    try {
      return await request();
    } catch (failure) {
      if (isRefused(failure) || !isWanted()) throw failure;
      await Promise.race([pauses.pause(), waitForConnection()]);
      if (getHub() !== hub || !isWanted()) throw failure;
    }
  }
}
