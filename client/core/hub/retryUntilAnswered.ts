import { createBackoff, PATIENT } from '../backoff.ts';
import { warnBeforeUnload } from '../platform/reloadApp.ts';
import { getFailureKind, isRefused } from '../requests/failure.ts';
import { getHub, waitForConnection } from './chatHub.ts';

const FIRST_PAUSE_MS = 1_000;

/** What the owner of a request has to do with its further tries. */
export type RetryOptions = {
  /** Called after every try that has failed. */
  readonly onFailure?: () => unknown;
  /** False once nobody needs the answer any more, or somebody has asked anew: then there is no further try. */
  readonly isWanted?: () => boolean;
};

/**
 * Makes a request until the server answers. Only for what may be done twice. Fails when the server refuses, and when the
 * live connection is lost: at its return everybody asks anew. Without this, a single lost answer would leave something
 * missing while all seems well.
 */
export async function retryUntilAnswered<Answer>(
  request: () => Promise<Answer>,
  { onFailure, isWanted = () => true }: RetryOptions = {},
): Promise<Answer> {
  const tries = createBackoff(FIRST_PAUSE_MS, PATIENT);
  const isWorthIt = () => isWanted() && getHub().state === 'Connected';
  for (;;) {
    try {
      return await request();
    } catch (error) {
      onFailure?.();
      if (isRefused(error) || !isWorthIt()) throw error;
      await tries.pause();
      if (!isWorthIt()) throw error;
    }
  }
}

/** The same for what cannot be decided without an answer, however many connections are lost. Fails also after a sign-out. */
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

/** An answer usually comes at once. Until then, closing needs no question: what was sent arrives without the page. */
const ANSWERED_WITHIN_MS = 1_000;

/** For a change that would be lost with the page: while it has no answer, the browser asks before the page closes. */
export async function warnOnCloseUntil<Answer>(answer: Promise<Answer>): Promise<Answer> {
  const dueAt = performance.now() + ANSWERED_WITHIN_MS;
  const release = warnBeforeUnload(() => !navigator.onLine || performance.now() > dueAt);
  try {
    return await answer;
  } finally {
    release();
  }
}

type LastingOptions = {
  /** Whether a failure is the server's answer, and no lost one. */
  readonly isAnswer?: (failure: unknown) => boolean;
  /** Not for what a second time would take back, such as a vote: once it may have arrived, a lost answer is a failure. */
  readonly mayRepeat?: boolean;
};

/**
 * Makes a change that must not be forgotten: when the connection is away, or dies before the answer, it is made again at
 * the next one. Fails only when the server refuses.
 */
export const sendReliably = (change: () => Promise<unknown>, options: LastingOptions = {}): Promise<void> =>
  warnOnCloseUntil(acrossConnections(change, options));

/** The same for a request over HTTP, whose answer may get lost while the live connection stays. */
export const requestReliably = (request: () => Promise<unknown>): Promise<void> =>
  sendReliably(() => retryUntilAnswered(request));

async function acrossConnections(
  change: () => Promise<unknown>,
  { isAnswer = isRefused, mayRepeat = true }: LastingOptions,
): Promise<void> {
  const hub = getHub();
  for (let mayHaveWorked = false; ; ) {
    try {
      await change();
      return;
    } catch (failure) {
      if (isAnswer(failure)) {
        // What has worked the first time may be refused the second time.
        if (mayHaveWorked) return;
        throw failure;
      }
      const isSent = getFailureKind(failure) !== 'unsent';
      if (isSent && !mayRepeat) throw failure;
      mayHaveWorked ||= isSent;
      if (hub.state !== 'Connected') await waitForConnection();
      // Somebody has signed out.
      if (getHub() !== hub) throw failure;
    }
  }
}
