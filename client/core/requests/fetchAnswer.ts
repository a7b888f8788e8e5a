import { startTimeout } from '../async.ts';
import { createListeners } from '../listeners.ts';
import { type Credentials, findLivingConnection, send, waitForFreeConnection } from './connections.ts';

const noAnswer = createListeners();

/** Calls back when a response takes so long that connections may have died. Returns a function that unsubscribes. */
export const subscribeNoAnswer = noAnswer.add;

type ServerAnswer = {
  readonly status: number;
  readonly ok: boolean;
  readonly statusText: string;
  readonly body: string;
};

/** Time limit for everything except uploads. Includes the response's body. */
const MAX_MS = 30_000;

type FetchOptions = {
  /**
   * Only for requests that can be sent twice. After this long without a response, the request is sent again over a
   * connection that is known to be alive. The first request keeps waiting, because the server may only be slow.
   * The first response counts.
   */
  readonly againAfterMs?: number;
};

/** Sends a request and waits for the whole response, up to a time limit. Rejects like `fetch` if there is none. */
export function fetchAnswer(url: string, options: RequestInit, { againAfterMs }: FetchOptions = {}) {
  const attempts = new Set<AbortController>();
  const keepOnly = (kept?: AbortController) => {
    for (const attempt of attempts) if (attempt !== kept) attempt.abort();
  };
  let cancelRetry: () => void = () => undefined;
  let cancelTimeout: () => void = () => undefined;

  const answer = new Promise<ServerAnswer>((resolve, reject) => {
    async function attemptRequest(connection?: Promise<Credentials>): Promise<void> {
      const attempt = new AbortController();
      const { signal } = attempt;
      attempts.add(attempt);
      try {
        const credentials = connection && (await connection);
        signal.throwIfAborted();
        if (attempts.size === 1) retryLater();
        // With the browser's cache, the second request would wait for the first.
        const response = await send(url, { ...options, credentials, cache: 'no-store', signal });
        signal.throwIfAborted();
        cancelRetry();
        keepOnly(attempt);
        const { status, ok, statusText } = response;
        resolve({ status, ok, statusText, body: await response.text() });
      } catch (error) {
        attempts.delete(attempt);
        if (attempts.size === 0) reject(error);
      }
    }

    function retryLater(): void {
      if (againAfterMs === undefined) return;
      const sentAt = performance.now();
      cancelRetry = startTimeout(againAfterMs, () => {
        noAnswer.emit();
        void attemptRequest(findLivingConnection(sentAt));
      });
    }

    cancelTimeout = startTimeout(MAX_MS, () =>
      reject(new TypeError('Failed to fetch: the server did not answer in time.')),
    );
    void attemptRequest(againAfterMs === undefined ? undefined : waitForFreeConnection());
  });
  return answer.finally(() => {
    cancelRetry();
    cancelTimeout();
    keepOnly();
  });
}
