import { whenOverdue } from '../async.ts';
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

/** How long answers take at present. Asking a slow server ever more would only make it slower. */
let usualMs = 0;
const noteDuration = (ms: number) => {
  usualMs = (usualMs + Math.min(ms, 10_000)) / 2;
};

/** All that the page waits for now: more than a browser has connections for would only queue. */
let waiting = 0;

/** Sends a request and waits for its whole answer, but not for ever. Fails like `fetch` when there is none. */
export function fetchAnswer(url: string, options: RequestInit, { againAfterMs }: Asking = {}) {
  const attempts = new Set<AbortController>();
  const timers = new Set<ReturnType<typeof setTimeout>>();
  const startedAt = performance.now();
  let isAnswered = false;
  let stopWaiting: () => void = () => undefined;

  const later = (ms: number, run: () => void) => timers.add(setTimeout(run, ms));
  const keepOnly = (kept?: AbortController) => {
    for (const attempt of attempts) if (attempt !== kept) attempt.abort();
  };

  const answer = new Promise<ServerAnswer>((resolve, reject) => {
    async function ask(): Promise<void> {
      const attempt = new AbortController();
      const askedAt = performance.now();
      attempts.add(attempt);
      waiting += 1;
      try {
        // From its cache a browser would let the second request wait for the first.
        const response = await fetch(url, { ...options, cache: 'no-store', signal: attempt.signal });
        if (attempt.signal.aborted) return;
        isAnswered = true;
        noteDuration(performance.now() - askedAt);
        keepOnly(attempt);
        const { status, ok, statusText } = response;
        resolve({ status, ok, statusText, body: await response.text() });
      } catch (error) {
        if (!attempt.signal.aborted) reject(error);
      } finally {
        waiting -= 1;
      }
    }

    /** Runs once that many waits have passed without an answer, however long a wait is by then. */
    function afterWaits(count: number, run: () => void): void {
      const left = count * Math.max(againAfterMs ?? 0, 2 * usualMs) - (performance.now() - startedAt);
      if (left > 0) later(left, () => afterWaits(count, run));
      else if (!isAnswered) run();
    }
    function keepAsking(waits: number): void {
      afterWaits(waits, () => {
        void ask();
        keepAsking(waits + 2);
      });
    }

    stopWaiting = whenOverdue(LIMIT_MS, () =>
      reject(new TypeError('Failed to fetch: the server did not answer in time.')),
    );
    if (againAfterMs !== undefined) {
      // To doubt the live connection costs the server next to nothing, so this does not wait for longer answers.
      later(againAfterMs, () => {
        if (!isAnswered) silence.call();
      });
      afterWaits(1, () => {
        while (waiting < KEPT_CONNECTIONS) void ask();
      });
      afterWaits(2, () => {
        keepOnly();
        void ask();
        keepAsking(4);
      });
    }
    void ask();
  });
  return answer.finally(() => {
    stopWaiting();
    for (const timer of timers) clearTimeout(timer);
    keepOnly();
  });
}
