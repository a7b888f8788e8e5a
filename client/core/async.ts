/**
 * Small helpers for waits and races. After every `await`, check that the view, dialog or session that was waiting is still
 * there. For server data see `loading/`, for requests that must not get lost `hub/retryUntilAnswered.ts`, and for pauses
 * while the server is offline `backoff.ts`.
 */

/**
 * Use this if only the newest of several responses counts:
 *
 *   const startLoading = createLatestCheck();
 *   const isLatest = startLoading();   // before the request
 *   if (!isLatest()) return;           // after it
 */
export function createLatestCheck(): () => () => boolean {
  let newest = 0;
  return () => {
    newest += 1;
    const id = newest;
    return () => id === newest;
  };
}

/** Calls made during a run share its result. Use `once` to keep the result for good. */
export function singleFlight<Result>(run: () => Promise<Result>): () => Promise<Result> {
  let running: Promise<Result> | null = null;
  return () => {
    running ??= run().finally(() => {
      running = null;
    });
    return running;
  };
}

/** Runs only on the first call. Later calls return the same result. */
export function once<Result>(run: () => Result): () => Result {
  let done: { readonly result: Result } | null = null;
  return () => {
    done ??= { result: run() };
    return done.result;
  };
}

/**
 * Runs steps in order: each starts when the previous one has finished, even if that failed. If one more run is enough for
 * all calls made in the meantime, use `oneAtATime`.
 */
export function createQueue(): <Result>(step: () => Promise<Result>) => Promise<Result> {
  let last: Promise<unknown> = Promise.resolve();
  return step => {
    const result = last.then(step, step);
    last = result;
    return result;
  };
}

/** Runs never overlap for the same key. All calls made during a run share one more run after it. */
export function oneAtATime(run: (key: string) => Promise<void>): (key: string) => Promise<void> {
  const running = new Map<string, Promise<void>>();
  const askedAgain = new Set<string>();

  async function runAll(key: string): Promise<void> {
    try {
      do {
        askedAgain.delete(key);
        await run(key);
      } while (askedAgain.has(key));
    } finally {
      running.delete(key);
    }
  }

  return key => {
    const current = running.get(key);
    if (current) askedAgain.add(key);
    const all = current ?? runAll(key);
    running.set(key, all);
    return all;
  };
}

/**
 * Waits for the end of a burst: runs `ms` after the last call, with its arguments. Call `cancel` on cleanup. For a separate
 * timer for each key, use `createIdleTimers`.
 */
export function debounce<Args extends readonly unknown[]>(run: (...args: Args) => void, ms: number) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const call = (...args: Args) => {
    clearTimeout(timer);
    timer = setTimeout(run, ms, ...args);
  };
  return Object.assign(call, { cancel: () => clearTimeout(timer) });
}

/** Like `debounce`, with a timer for each key: `onIdle` runs `ms` after the last `restart` with that key. */
export function createIdleTimers(ms: number) {
  const running = new Map<string, ReturnType<typeof setTimeout>>();
  /** Returns true if the key had a timer. */
  const cancel = (key: string) => {
    clearTimeout(running.get(key));
    return running.delete(key);
  };
  return {
    restart(key: string, onIdle: () => void): void {
      cancel(key);
      running.set(
        key,
        setTimeout(() => {
          running.delete(key);
          onIdle();
        }, ms),
      );
    },
    cancel,
    cancelAll: () => [...running.keys()].forEach(cancel),
  };
}

export function wait(ms: number): Promise<void> {
  return new Promise(resolve => setTimeout(resolve, ms));
}

export const nextFrame = () => new Promise(resolve => requestAnimationFrame(resolve));

/**
 * A timer that is this late shows that the page was busy. The page then needs about as long again to handle
 * what arrived in the meantime.
 */
const CATCH_UP_MS = 100;

/**
 * Calls `onTimeout` if a response takes longer than `ms`. Returns a function that cancels the timeout. For a promise, use
 * `withTimeout`. Drawing a 3D room for the first time can block the page for seconds, and then timers run before responses
 * are handled. A response that arrived in time must not count as late.
 */
export function startTimeout(ms: number, onTimeout: () => void): () => void {
  const dueAt = performance.now() + ms;
  let timer = setTimeout(() => {
    if (performance.now() < dueAt + CATCH_UP_MS) onTimeout();
    else timer = setTimeout(onTimeout, CATCH_UP_MS);
  }, ms);
  return () => clearTimeout(timer);
}

/** Settles like the promise, but rejects if that takes longer than `ms`. */
export function withTimeout<Result>(
  ms: number,
  promise: Promise<Result>,
  late: Error = new DOMException(`No answer within ${ms} ms.`, 'TimeoutError'),
): Promise<Result> {
  return new Promise((resolve, reject) => {
    const stop = startTimeout(ms, () => reject(late));
    promise.then(resolve, reject).finally(stop);
  });
}

/**
 * Logs a failure instead of rejecting. `why` is the reason why the failure is harmless, for
 * readers of the code and the log.
 */
export function ignoreFailure(promise: Promise<unknown>, why: string): Promise<void> {
  return promise.then(
    () => undefined,
    error => console.debug(`Ignored, since ${why}:`, error),
  );
}
