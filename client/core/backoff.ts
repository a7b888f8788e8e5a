import { combineStops } from './listeners.ts';
import { subscribeWindowEvent } from './page/windowEvents.ts';
import { getMsSince } from './time/getMsSince.ts';

/** Calls back when the page comes to the front, also with its phone or laptop. Gives the function that ends it. */
export function subscribePageReturn(callback: () => void): () => void {
  const end = new AbortController();
  const { signal } = end;
  const onFront = () => {
    if (!document.hidden) callback();
  };
  window.addEventListener('focus', onFront, { signal });
  window.addEventListener('pageshow', onFront, { signal });
  document.addEventListener('visibilitychange', onFront, { signal });
  // This may come before the page counts as visible.
  return combineStops([() => end.abort(), subscribeWindowEvent('quorvel:native-wake', callback)]);
}

/** A press, waking and the return of the network: each may be the moment from which on things work again. */
function onHope(callback: () => void): () => void {
  const end = new AbortController();
  const options = { signal: end.signal, capture: true };
  window.addEventListener('click', callback, options);
  window.addEventListener('online', callback, options);
  return combineStops([() => end.abort(), subscribePageReturn(callback)]);
}

/** Nothing is asked for more often than this, whatever gives hope. */
const APART_MS = 3_000;

/** Somebody may be waiting. */
const IMPATIENT = { growth: 1.5, longestMs: 15_000 };
/** For what the page does for itself. */
export const PATIENT: typeof IMPATIENT = { growth: 2, longestMs: 30_000 };

/**
 * The pauses between tries that the page makes by itself: each is longer than the last, and hope ends it early. After
 * `stop` a pause never ends, nor does it once another has begun.
 */
export function createBackoff(firstMs: number, { growth, longestMs } = IMPATIENT) {
  const nothing = () => undefined;
  let nextMs = firstMs;
  /** When the last pause ended. A try may take long, and then nothing is gained by waiting after it. */
  let triedAt: number | undefined;
  let isStopped = false;
  let dropPause: () => void = nothing;
  let hurry: () => void = nothing;
  return {
    pause(): Promise<void> {
      const ms = nextMs;
      const beganAt = Date.now();
      nextMs = Math.min(growth * ms, longestMs);
      dropPause();
      return new Promise(resolve => {
        if (isStopped) return;
        let timer = setTimeout(end, ms);
        hurry = () => {
          clearTimeout(timer);
          timer = setTimeout(
            end,
            Math.min(ms - getMsSince(beganAt), APART_MS - getMsSince(triedAt ?? beganAt)),
          );
        };
        const stopHoping = onHope(hurry);
        dropPause = () => {
          clearTimeout(timer);
          stopHoping();
          hurry = nothing;
        };
        function end() {
          dropPause();
          triedAt = Date.now();
          resolve();
        }
      });
    },
    /** Something else gives hope. */
    hurry: () => hurry(),
    /** Something has worked: the next pause is a short one. */
    reset(): void {
      nextMs = firstMs;
      triedAt = undefined;
    },
    stop(): void {
      isStopped = true;
      dropPause();
    },
  };
}
