import { combineStops } from './listeners.ts';
import { subscribeWindowEvent } from './page/windowEvents.ts';
import { getMsSince } from './time/getMsSince.ts';

/**
 * Calls back when the page comes to the front, including when the phone or laptop wakes. Returns a
 * function that unsubscribes.
 */
export function subscribePageReturn(callback: () => void): () => void {
  const end = new AbortController();
  const { signal } = end;
  const callIfVisible = () => {
    if (!document.hidden) callback();
  };
  window.addEventListener('focus', callIfVisible, { signal });
  window.addEventListener('pageshow', callIfVisible, { signal });
  document.addEventListener('visibilitychange', callIfVisible, { signal });
  // `quorvel:native-wake` may arrive before the page counts as visible, so the callback runs without that check.
  return combineStops([() => end.abort(), subscribeWindowEvent('quorvel:native-wake', callback)]);
}

/**
 * Calls back on a click or key, when the user returns to the page and when the network returns, because requests that
 * failed before may work then.
 */
function subscribeRetryMoment(callback: () => void): () => void {
  const end = new AbortController();
  const options = { signal: end.signal, capture: true };
  for (const moment of ['click', 'keydown', 'online']) window.addEventListener(moment, callback, options);
  return combineStops([() => end.abort(), subscribePageReturn(callback)]);
}

const MIN_GAP_MS = 3_000;

/** The default: shorter pauses, because the user may be waiting. */
const USER_WAITS = { growth: 1.5, longestMs: 15_000 };
/** Longer pauses, for requests that the page makes by itself. */
export const PATIENT: typeof USER_WAITS = { growth: 2, longestMs: 30_000 };

/**
 * Use this for the pauses between tries while the server is offline. Each pause is longer than the last. It ends early on a
 * click or key, when the user returns to the page and when the network returns, because the next try may work then. A
 * pause never resolves after `stop`, or after the next one has started.
 */
export function createBackoff(firstMs: number, { growth, longestMs } = USER_WAITS) {
  let nextMs = firstMs;
  /**
   * When the last pause ended, and with it the last try started. An early retry only waits until `MIN_GAP_MS` after that.
   */
  let triedAt: number | undefined;
  let isStopped = false;
  let dropPause: () => void = () => undefined;
  return {
    pause(): Promise<void> {
      const ms = nextMs;
      const startedAt = Date.now();
      nextMs = Math.min(growth * ms, longestMs);
      dropPause();
      return new Promise(resolve => {
        if (isStopped) return;
        let timer = setTimeout(end, ms);
        const retrySoon = () => {
          clearTimeout(timer);
          timer = setTimeout(
            end,
            Math.min(ms - getMsSince(startedAt), MIN_GAP_MS - getMsSince(triedAt ?? startedAt)),
          );
        };
        const unsubscribe = subscribeRetryMoment(retrySoon);
        dropPause = () => {
          clearTimeout(timer);
          unsubscribe();
        };
        function end() {
          dropPause();
          triedAt = Date.now();
          resolve();
        }
      });
    },
    /** Call this when a try has worked, so that the next pause is short again. */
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
