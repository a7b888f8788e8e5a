import { retry, singleFlight, wait } from '../async.ts';
import { together } from '../listeners.ts';
import { msSince } from '../msSince.ts';
import { onSilence } from '../requests/fetchAnswer.ts';
import { hear } from '../windowEvents.ts';
import { emitWake, getHub, pingHub, startHub } from './chatHub.ts';
import { emitMissed } from './missed.ts';

/** Tears the connection down and builds it up again. Finishes when it is up; calls meanwhile share the same attempt. */
const hardReconnect = singleFlight(async () => {
  const hub = getHub();
  const stopped = hub.stop().catch(() => undefined);
  await Promise.race([stopped, wait(3_000)]);

  await retry(3_000, async () => {
    const isGivenUp = getHub() !== hub;
    if (isGivenUp || hub.state === 'Connected') return true;
    // Anything but Disconnected means that somebody else is at work on it.
    if (hub.state !== 'Disconnected') return false;
    return startHub().then(
      () => true,
      () => false,
    );
  });
});

/** Replaces the connection if it is dead. Those who doubt it together ask once, lest they tear down the new one. */
const doubt = singleFlight(async () => {
  if (!(await pingHub())) await hardReconnect();
});

/** An answer that takes longer makes one doubt the connection. */
const ANSWERED_WITHIN_MS = 3_000;

/**
 * For what a person has just done: a dead connection is found out in seconds, not when the hub client gives up on it,
 * and its end makes the answer fail.
 */
export async function answered<Answer>(answer: Promise<Answer>): Promise<Answer> {
  const late = setTimeout(doubt, navigator.onLine ? ANSWERED_WITHIN_MS : 0);
  try {
    return await answer;
  } finally {
    clearTimeout(late);
  }
}

/**
 * Watches over the hub: finds connections that died while the device slept, and follows the network. What has to happen
 * once the hub is back belongs into `subscribeHubReconnected`. `setConnected` tells the views whether the hub is usable.
 * Gives the function that ends it.
 */
export function superviseHub(setConnected: (connected: boolean) => void): () => void {
  let lastCheck = Date.now();
  let lastReload = 0;

  /** No timer and no wake event for this long: the device slept, or the page was frozen. */
  const hasSlept = () => {
    const gap = msSince(lastCheck);
    lastCheck = Date.now();
    return gap > 25_000;
  };

  const probe = async () => {
    const alive = await pingHub();
    setConnected(alive);
    if (!alive) await hardReconnect();
    return alive;
  };

  const onWake = () => {
    emitWake();
    if (hasSlept()) void probe();
    if (msSince(lastReload) < 8_000) return;
    lastReload = Date.now();
    emitMissed('sleep');
  };
  const onVisibleWake = () => {
    if (!document.hidden) onWake();
  };

  const checking = setInterval(() => {
    if (hasSlept()) void probe();
  }, 10_000);
  const listening = new AbortController();
  const { signal } = listening;
  window.addEventListener('focus', onVisibleWake, { signal });
  window.addEventListener('pageshow', onVisibleWake, { signal });
  document.addEventListener('visibilitychange', onVisibleWake, { signal });
  window.addEventListener('offline', () => setConnected(false), { signal });
  const onOnline = async () => {
    emitWake();
    // The live connection may outlast a short gap, but whatever was asked for in it has failed.
    if (await probe()) emitMissed('return');
  };
  window.addEventListener('online', onOnline, { signal });
  return together([
    () => clearInterval(checking),
    () => listening.abort(),
    // What hangs elsewhere may have died here too, where nobody would notice for half a minute.
    onSilence(() => {
      if (getHub().state === 'Connected') void doubt();
    }),
    // This may come before the page counts as visible.
    hear('quorvel:native-wake', onWake),
  ]);
}
