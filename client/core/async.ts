/** The shared cures for waits and races. After every `await`, ask whether what began it is still there. */

/** Superseded answers: `const isLatest = begin()` before a request, `if (!isLatest()) return;` after it. */
export function createLatestCheck(): () => () => boolean {
  let newest = 0;
  return () => {
    newest += 1;
    const mine = newest;
    return () => mine === newest;
  };
}

/** Calls that arrive while one runs share its outcome. */
export function singleFlight<Result>(run: () => Promise<Result>): () => Promise<Result> {
  let running: Promise<Result> | null = null;
  return () => {
    running ??= run().finally(() => {
      running = null;
    });
    return running;
  };
}

/** The first call runs; every later one gives the same result. */
export function once<Result>(run: () => Result): () => Result {
  let done: { readonly result: Result } | null = null;
  return () => {
    done ??= { result: run() };
    return done.result;
  };
}

/** Steps that must not overlap: each begins when the one before has settled, even if that one failed. */
export function createQueue(): <Result>(step: () => Promise<Result>) => Promise<Result> {
  let last: Promise<unknown> = Promise.resolve();
  return step => {
    const mine = last.then(step, step);
    last = mine;
    return mine;
  };
}

/** One run a key at a time: whatever is asked for during a run is done by one more run after it. */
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

/** Runs once the calls have paused for `ms`, with the last call's arguments. Its owner cancels it when it goes. */
export function debounce<Args extends readonly unknown[]>(run: (...args: Args) => void, ms: number) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const call = (...args: Args) => {
    clearTimeout(timer);
    timer = setTimeout(run, ms, ...args);
  };
  return Object.assign(call, { cancel: () => clearTimeout(timer) });
}

/** Timers by key: `restart` begins a key's wait anew, and `end` runs once that key has been left alone for `ms`. */
export function createIdleTimers(ms: number) {
  const running = new Map<string, ReturnType<typeof setTimeout>>();
  /** Whether the key was waiting. */
  const cancel = (key: string) => {
    clearTimeout(running.get(key));
    return running.delete(key);
  };
  return {
    restart(key: string, end: () => void): void {
      cancel(key);
      running.set(
        key,
        setTimeout(() => {
          running.delete(key);
          end();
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

/** Until the page makes its next frame. */
export const nextFrame = () => new Promise(resolve => requestAnimationFrame(resolve));

/** A timer that comes so late tells of a busy page, which needs about as long to hear all that has come meanwhile. */
const CATCH_UP_MS = 100;

/**
 * Calls back when an answer is overdue; gives the function that ends the wait. A page that draws its first picture of a
 * 3D room hears nothing for seconds, and the timer first of all: what came in time must not count as late.
 */
export function startTimeout(ms: number, giveUp: () => void): () => void {
  const dueAt = performance.now() + ms;
  let timer = setTimeout(() => {
    if (performance.now() < dueAt + CATCH_UP_MS) giveUp();
    else timer = setTimeout(giveUp, CATCH_UP_MS);
  }, ms);
  return () => clearTimeout(timer);
}

/** The promise's outcome, or a rejection when it takes longer than `ms`. */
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

/** Tries until `attempt` gives true, waiting `pauseMs` after each that does not. */
export async function retry(pauseMs: number, attempt: () => Promise<boolean>): Promise<void> {
  while (!(await attempt())) await wait(pauseMs);
}

/** For a failure that nobody needs to hear of. `why` is for the reader, and for the console. */
export function ignoreFailure(promise: Promise<unknown>, why: string): Promise<void> {
  return promise.then(
    () => undefined,
    error => console.debug(`Ignored, since ${why}:`, error),
  );
}
