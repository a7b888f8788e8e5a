import { singleFlight, withTimeout } from '../async.ts';
import { subscribePageReturn } from '../backoff.ts';
import { combineStops } from '../listeners.ts';
import { Failure, UNREACHABLE_TEXT } from '../requests/failure.ts';
import { getMsSince } from '../time/getMsSince.ts';
import { delayRequestsUntil, emitWake, getHub, hardReconnect, pingHub, reconnectNow } from './chatHub.ts';
import { emitLongSleep, emitMissed, emitSlept } from './missed.ts';

/**
 * Checks the connection and replaces it if it is dead. Calls made during a check share it, because a second check would
 * close the new connection.
 */
const checkConnection = singleFlight(async () => {
  if (getHub().state !== 'Connected') reconnectNow();
  else if (!(await pingHub())) await hardReconnect();
});

/**
 * Rejects if there is no response within `ms`, after `repair` has taken care of the connection. The
 * request may still have worked.
 */
async function rejectIfSlow<Answer>(
  ms: number,
  answer: Promise<Answer>,
  repair: () => Promise<void>,
): Promise<Answer> {
  const timeout = new Failure('unknown', UNREACHABLE_TEXT);
  try {
    return await withTimeout(ms, answer, timeout);
  } catch (failure) {
    if (failure === timeout) await repair();
    throw failure;
  }
}

/** After this long without a response, the connection is checked. */
export const CHECK_AFTER_MS = 3_000;

/** After this long without a response, the request fails, even if the server answers other requests. */
export const REQUEST_TIMEOUT_MS = 30_000;

/**
 * For requests the user has just made. If the connection is dead, rejects within seconds, long before the hub
 * client notices. If it is already lost, reconnects immediately. Also rejects if a working connection brings
 * no response for too long.
 */
export async function checkConnectionIfSlow<Answer>(answer: Promise<Answer>): Promise<Answer> {
  reconnectNow();
  const timer = setTimeout(checkConnection, navigator.onLine ? CHECK_AFTER_MS : 0);
  try {
    // After a sleep, this timeout can end before the timer above has started a check. So it checks the connection, too.
    return await rejectIfSlow(REQUEST_TIMEOUT_MS, answer, checkConnection);
  } finally {
    clearTimeout(timer);
  }
}

/** Longer than it takes to detect and close a dead connection. */
export const REPLACE_AFTER_MS = 20_000;

/**
 * Like `checkConnectionIfSlow`, for requests that must not arrive twice, such as a message. The server may answer
 * everything else and still carry out this request later. So the connection is replaced: after that, nothing sent
 * over the old one can arrive.
 */
export const replaceConnectionIfSlow = <Answer>(
  answer: Promise<Answer>,
  replace = hardReconnect,
): Promise<Answer> => rejectIfSlow(REPLACE_AFTER_MS, checkConnectionIfSlow(answer), replace);

/** Someone who closes their laptop for longer than this has left. */
const LONG_SLEEP_MS = 10 * 60_000;

/**
 * Watches the hub: detects connections that died while the device slept, and reacts to changes of the network. Calls
 * `setConnected` with whether the hub can be used. Returns a function that stops it.
 */
export function superviseHub(setConnected: (connected: boolean) => void): () => void {
  let lastCheckAt = Date.now();
  let lastMissedAt = 0;

  /** Returns true if nothing has called this for a while: the device slept, or the page was frozen. Reports long sleeps. */
  const checkForSleep = () => {
    const gap = getMsSince(lastCheckAt);
    lastCheckAt = Date.now();
    // After the clock was set back, the gap is infinite, which doesn't mean a long sleep.
    if (gap > LONG_SLEEP_MS && Number.isFinite(gap)) emitLongSleep();
    return gap > 25_000;
  };

  const verifyConnection = async () => {
    const alive = await pingHub();
    setConnected(alive);
    if (!alive) await hardReconnect();
    return alive;
  };
  const probe = () => {
    const isAlive = verifyConnection();
    delayRequestsUntil(isAlive);
    return isAlive;
  };

  const wake = (isAsleep: boolean) => {
    emitWake();
    if (isAsleep) emitSlept(probe());
    else if (getMsSince(lastMissedAt) < 8_000) return;
    lastMissedAt = Date.now();
    emitMissed('sleep');
  };
  /** True if the page woke before the user returned to it, and the connection hasn't answered yet. */
  let isUnverified = false;
  const check = async () => {
    if (!checkForSleep()) return;
    if (!document.hidden) return wake(true);
    isUnverified = true;
    await probe();
    isUnverified = false;
  };
  const checking = setInterval(check, 10_000);
  const listening = new AbortController();
  const { signal } = listening;
  // A laptop may wake without an event for the page, and the user may click or type before the timer's next check.
  for (const press of ['pointerdown', 'keydown'])
    window.addEventListener(press, check, { signal, capture: true, passive: true });
  window.addEventListener('offline', () => setConnected(false), { signal });
  const onOnline = async () => {
    emitWake();
    // The live connection can survive a short outage, but requests made in the meantime have failed.
    if (await probe()) emitMissed('return');
  };
  window.addEventListener('online', onOnline, { signal });
  return combineStops([
    () => clearInterval(checking),
    () => listening.abort(),
    subscribePageReturn(() => {
      const isAsleep = checkForSleep() || isUnverified;
      isUnverified = false;
      wake(isAsleep);
    }),
  ]);
}
