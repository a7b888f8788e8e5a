import { singleFlight, withTimeout } from '../async.ts';
import { subscribePageReturn } from '../backoff.ts';
import { combineStops } from '../listeners.ts';
import { subscribeServerAnswer } from '../requests/connections.ts';
import { Failure, UNREACHABLE_TEXT } from '../requests/failure.ts';
import { subscribeNoAnswer } from '../requests/fetchAnswer.ts';
import { getMsSince } from '../time/getMsSince.ts';
import { delayCallsUntil, emitWake, getHub, hardReconnect, pingHub, reconnectNow } from './chatHub.ts';
import { emitLongSleep, emitMissed, emitSlept } from './missed.ts';

/**
 * Replaces the connection if it is dead. Several calls at once share one check, since a second one would end the new
 * connection.
 */
const doubt = singleFlight(async () => {
  if (getHub().state !== 'Connected') reconnectNow();
  else if (!(await pingHub())) await hardReconnect();
});

/** Gives up after `ms`: then nobody knows whether it was done. First, `seeTo` looks after the connection. */
async function ended<Answer>(
  ms: number,
  answer: Promise<Answer>,
  seeTo: () => Promise<void>,
): Promise<Answer> {
  const isLate = new Failure('unknown', UNREACHABLE_TEXT);
  try {
    return await withTimeout(ms, answer, isLate);
  } catch (failure) {
    if (failure === isLate) await seeTo();
    throw failure;
  }
}

/** After this long without an answer, the connection is checked. */
export const ANSWERED_WITHIN_MS = 3_000;

/** If there is still no answer after this long, the request has failed, even if the server answers others. */
export const ENDED_WITHIN_MS = 30_000;

/**
 * For what a person has just done: a dead connection is detected within seconds, long before the hub client gives up on it,
 * and then the answer fails. A lost connection is tried again at once. What is never answered fails, too.
 */
export async function checkConnectionIfSlow<Answer>(answer: Promise<Answer>): Promise<Answer> {
  reconnectNow();
  const late = setTimeout(doubt, navigator.onLine ? ANSWERED_WITHIN_MS : 0);
  try {
    // After a sleep, all time is up before the connection was checked.
    return await ended(ENDED_WITHIN_MS, answer, doubt);
  } finally {
    clearTimeout(late);
  }
}

/** Longer than it takes to find and close a dead connection. */
export const DECIDED_WITHIN_MS = 20_000;

/**
 * The same for what must not arrive twice, such as a message. The server may answer everything else, and still carry this
 * out later: so the connection is replaced, after which nothing of it arrives any more.
 */
export const replaceConnectionIfSlow = <Answer>(
  answer: Promise<Answer>,
  replace = hardReconnect,
): Promise<Answer> => ended(DECIDED_WITHIN_MS, checkConnectionIfSlow(answer), replace);

/** Who closes the lid for longer has gone. */
const LONG_SLEEP_MS = 10 * 60_000;

/**
 * Watches over the hub: finds connections that died while the device slept, and follows the network. What has to be sent
 * again once the hub is back belongs into `subscribeHubReconnected`. `setConnected` tells the views whether the hub is
 * usable. Gives the function that ends it.
 */
export function superviseHub(setConnected: (connected: boolean) => void): () => void {
  let lastCheck = Date.now();
  let lastId: string | null = null;
  let lastReload = 0;

  /** No timer and no wake event for this long: the device slept, or the page was frozen. */
  const hasSlept = () => {
    const gap = getMsSince(lastCheck);
    lastCheck = Date.now();
    // A clock that was put back is no night.
    if (gap > LONG_SLEEP_MS && Number.isFinite(gap)) emitLongSleep(lastId);
    lastId = getHub().connectionId;
    return gap > 25_000;
  };

  const look = async () => {
    const alive = await pingHub();
    setConnected(alive);
    if (!alive) await hardReconnect();
    return alive;
  };
  const probe = () => {
    const isAlive = look();
    delayCallsUntil(isAlive);
    return isAlive;
  };

  const wake = (isAsleep: boolean) => {
    emitWake();
    if (isAsleep) emitSlept(probe());
    else if (getMsSince(lastReload) < 8_000) return;
    lastReload = Date.now();
    emitMissed('sleep');
  };
  /** The page has woken before its user came to it, and the connection has not answered yet. */
  let isUnsure = false;
  const check = async () => {
    if (!hasSlept()) return;
    if (!document.hidden) return wake(true);
    isUnsure = true;
    await probe();
    isUnsure = false;
  };
  const checking = setInterval(check, 10_000);
  const listening = new AbortController();
  const { signal } = listening;
  // A laptop may wake without a word to the page, and its user be faster than the timer.
  for (const press of ['pointerdown', 'keydown'])
    window.addEventListener(press, check, { signal, capture: true, passive: true });
  window.addEventListener('offline', () => setConnected(false), { signal });
  const onOnline = async () => {
    emitWake();
    // The live connection may outlast a short gap, but whatever was asked for in it has failed.
    if (await probe()) emitMissed('return');
  };
  window.addEventListener('online', onOnline, { signal });
  return combineStops([
    () => clearInterval(checking),
    () => listening.abort(),
    subscribeServerAnswer(reconnectNow),
    // When requests hang, this connection may be dead, too, which would go unnoticed for half a minute.
    subscribeNoAnswer(() => {
      if (getHub().state === 'Connected') void doubt();
    }),
    subscribePageReturn(() => {
      const isAsleep = hasSlept() || isUnsure;
      isUnsure = false;
      wake(isAsleep);
    }),
  ]);
}
