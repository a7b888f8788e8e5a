import { subscribePageReturn } from '../backoff.ts';
import { combineStops } from '../listeners.ts';
import { getMsSince } from '../time/getMsSince.ts';
import { checkConnection, emitWake } from './chatHub.ts';
import { emitLongSleep, emitMissed, emitSlept } from './missed.ts';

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

  const updateConnected = async () => {
    const isAlive = await checkConnection();
    if (isAlive) setConnected(true);
    return isAlive;
  };

  const wake = (isAsleep: boolean) => {
    emitWake();
    if (isAsleep) emitSlept(updateConnected());
    else if (getMsSince(lastMissedAt) < 8_000) return;
    lastMissedAt = Date.now();
    emitMissed('sleep');
  };
  const check = () => {
    if (!checkForSleep()) return;
    if (document.hidden) void updateConnected();
    else wake(true);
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
    if (await updateConnected()) emitMissed('return');
  };
  window.addEventListener('online', onOnline, { signal });
  return combineStops([
    () => clearInterval(checking),
    () => listening.abort(),
    subscribePageReturn(() => wake(checkForSleep())),
  ]);
}
