import { createBackoff, PATIENT } from '../backoff.ts';
import { warnBeforeUnload } from '../platform/reloadApp.ts';
import { getFailureKind, isRefused } from '../requests/failure.ts';
import { getHub, waitForConnection } from './chatHub.ts';

const FIRST_PAUSE_MS = 1_000;

export type RetryOptions = {
  /** Called after every failed try. */
  readonly onFailure?: () => unknown;
  /** Returns false if nobody needs the answer any more, or a newer request exists. Then there are no further tries. */
  readonly isWanted?: () => boolean;
};

/**
 * Use this if something would be missing without the answer. Repeats the request until the server answers, so it must be
 * safe to send twice. Rejects if the server refuses, and if the live connection is lost, because everything is loaded again
 * on reconnect. If the wait must last through outages, use `retryAcrossConnections`. Use this also for what other people
 * would wait for, such as hanging up. Each try must then send the current state.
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
 * Like `retryUntilAnswered`, but continues on the next connection, for what can't be decided without an answer. Rejects if
 * the server refuses, and after a sign-out.
 */
export async function retryAcrossConnections<Answer>(request: () => Promise<Answer>): Promise<Answer> {
  const hub = getHub();
  const tries = createBackoff(FIRST_PAUSE_MS);
  for (;;) {
    try {
      return await request();
    } catch (failure) {
      if (isRefused(failure) || getHub() !== hub) throw failure;
    }
    await Promise.race([tries.pause(), waitForConnection()]);
  }
}

/**
 * Most answers arrive sooner. Until then, the page may close without a question: a request that was
 * just sent arrives anyway.
 */
const WARN_AFTER_MS = 1_000;

/** For a change that would be lost with the page. The browser asks before closing the page until the answer arrives. */
export async function warnOnCloseUntil<Answer>(answer: Promise<Answer>): Promise<Answer> {
  const dueAt = performance.now() + WARN_AFTER_MS;
  const release = warnBeforeUnload(() => !navigator.onLine || performance.now() > dueAt);
  try {
    return await answer;
  } finally {
    release();
  }
}

type ReliableOptions = {
  /** True if the failure is the server's answer, and false if the answer was lost. */
  readonly isAnswer?: (failure: unknown) => boolean;
  /**
   * False if sending the change again could undo it, as with a vote. If the answer gets lost after the
   * change was sent, this rejects.
   */
  readonly mayRepeat?: boolean;
};

/**
 * Use this for a change that must not be forgotten. If the connection is lost before the answer, sends it again on
 * reconnect. Rejects if the server refuses, and after a sign-out. For hub commands, use `reliableCommand`; for HTTP
 * requests, `requestReliably`.
 */
export const sendReliably = (change: () => Promise<unknown>, options: ReliableOptions = {}): Promise<void> =>
  warnOnCloseUntil(sendAcrossConnections(change, options));

/** Like `sendReliably`, for an HTTP request. Its answer can be lost while the live connection stays. */
export const requestReliably = (request: () => Promise<unknown>): Promise<void> =>
  sendReliably(() => retryUntilAnswered(request));

async function sendAcrossConnections(
  change: () => Promise<unknown>,
  { isAnswer = isRefused, mayRepeat = true }: ReliableOptions,
): Promise<void> {
  const hub = getHub();
  for (let mayHaveWorked = false; ; ) {
    try {
      await change();
      return;
    } catch (failure) {
      if (isAnswer(failure)) {
        // A change that worked the first time may be refused the second time.
        if (mayHaveWorked) return;
        throw failure;
      }
      const isSent = getFailureKind(failure) !== 'unsent';
      if (isSent && !mayRepeat) throw failure;
      mayHaveWorked ||= isSent;
      if (hub.state !== 'Connected') await waitForConnection();
      // The user has signed out.
      if (getHub() !== hub) throw failure;
    }
  }
}
