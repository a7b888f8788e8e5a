import { startTimeout } from '../async.ts';
import { createListeners } from '../listeners.ts';
import { type Credentials, livingConnection, roomForMore, send } from './connections.ts';

const silence = createListeners();

/** Calls back when an answer takes so long that connections may have died. Gives the function that stops it. */
export const subscribeNoAnswer = silence.add;

/** A server's answer, with its whole body. */
type ServerAnswer = {
  readonly status: number;
  readonly ok: boolean;
  readonly statusText: string;
  readonly body: string;
};

/** For everything but uploads. It covers the answer's body too. */
const LIMIT_MS = 30_000;

type Asking = {
  /**
   * For requests that may be made twice: after this long without an answer, another is sent on a connection that is known
   * to live. The first goes on waiting, since the server may only be slow, and whichever is answered first counts.
   */
  readonly againAfterMs?: number;
};

/** Sends a request and waits for its whole answer, but not for ever. Fails like `fetch` when there is none. */
export function fetchAnswer(url: string, options: RequestInit, { againAfterMs }: Asking = {}) {
  const attempts = new Set<AbortController>();
  const keepOnly = (kept?: AbortController) => {
    for (const attempt of attempts) if (attempt !== kept) attempt.abort();
  };
  let stopDoubt: () => void = () => undefined;
  let stopWaiting: () => void = () => undefined;

  const answer = new Promise<ServerAnswer>((resolve, reject) => {
    async function ask(connection?: Promise<Credentials>): Promise<void> {
      const attempt = new AbortController();
      const { signal } = attempt;
      attempts.add(attempt);
      try {
        const credentials = connection && (await connection);
        signal.throwIfAborted();
        if (attempts.size === 1) doubtLater();
        // From its cache a browser would let the second request wait for the first.
        const response = await send(url, { ...options, credentials, cache: 'no-store', signal });
        signal.throwIfAborted();
        stopDoubt();
        keepOnly(attempt);
        const { status, ok, statusText } = response;
        resolve({ status, ok, statusText, body: await response.text() });
      } catch (error) {
        attempts.delete(attempt);
        if (attempts.size === 0) reject(error);
      }
    }

    function doubtLater(): void {
      if (againAfterMs === undefined) return;
      const sentAt = performance.now();
      stopDoubt = startTimeout(againAfterMs, () => {
        silence.call();
        void ask(livingConnection(sentAt));
      });
    }

    stopWaiting = startTimeout(LIMIT_MS, () =>
      reject(new TypeError('Failed to fetch: the server did not answer in time.')),
    );
    void ask(againAfterMs === undefined ? undefined : roomForMore());
  });
  return answer.finally(() => {
    stopDoubt();
    stopWaiting();
    keepOnly();
  });
}
