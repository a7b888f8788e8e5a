import { listeners } from '../listeners.ts';

const silence = listeners();

/** Calls back when a request has to be made again for want of an answer. Gives the function that stops it. */
export const onSilence = silence.add;

/** A server's answer, with its whole body. */
type ServerAnswer = {
  readonly status: number;
  readonly ok: boolean;
  readonly statusText: string;
  readonly body: string;
};

/** For everything but uploads. It covers the answer's body too. */
const LIMIT_MS = 30_000;

/** As many connections as a browser keeps to one server. */
const KEPT_CONNECTIONS = 6;

type Asking = {
  /**
   * For requests that may be made twice: after this long without an answer they are. A browser goes on using
   * connections that have died in silence, and waits minutes on each. So the request is made on all the others, and as
   * long again later all those are closed, which leaves only new ones. A network that is still away swallows these too:
   * there is one more every now and then.
   */
  readonly againAfterMs?: number;
};

/** Sends a request and waits for its whole answer, but not for ever. Fails like `fetch` when there is none. */
export function fetchAnswer(url: string, options: RequestInit, { againAfterMs }: Asking = {}) {
  const attempts = new Set<AbortController>();
  const timers: ReturnType<typeof setTimeout>[] = [];
  const later = (ms: number, run: () => void) => timers.push(setTimeout(run, ms));
  const keepOnly = (kept?: AbortController) => {
    for (const attempt of attempts) if (attempt !== kept) attempt.abort();
  };

  const answer = new Promise<ServerAnswer>((resolve, reject) => {
    async function ask(): Promise<void> {
      const attempt = new AbortController();
      attempts.add(attempt);
      try {
        // From its cache a browser would let the second request wait for the first.
        const response = await fetch(url, { ...options, cache: 'no-store', signal: attempt.signal });
        if (attempt.signal.aborted) return;
        for (const timer of timers.splice(1)) clearTimeout(timer);
        keepOnly(attempt);
        const { status, ok, statusText } = response;
        resolve({ status, ok, statusText, body: await response.text() });
      } catch (error) {
        if (!attempt.signal.aborted) reject(error);
      }
    }

    later(LIMIT_MS, () => reject(new TypeError('Failed to fetch: the server did not answer in time.')));
    if (againAfterMs !== undefined) {
      later(againAfterMs, () => {
        while (attempts.size < KEPT_CONNECTIONS) void ask();
        silence.call();
      });
      later(2 * againAfterMs, () => {
        keepOnly();
        void ask();
      });
      for (let ms = 4 * againAfterMs; ms < LIMIT_MS; ms += 2 * againAfterMs) later(ms, ask);
    }
    void ask();
  });
  return answer.finally(() => {
    for (const timer of timers) clearTimeout(timer);
    keepOnly();
  });
}
