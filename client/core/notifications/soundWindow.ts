import { getHub, subscribeHubLost, subscribeHubUp } from '../hub/chatHub.ts';
import { combineStops } from '../listeners.ts';
import { subscribeUserActive } from './focus.ts';

const LOCK = 'quorvel.sounds';

let isSounding = true;

/**
 * True if this window plays the sounds for all windows of the app in this browser. That is the window that was used last,
 * because browsers may refuse sounds in a window that was never touched. If windows can't use locks, each one plays sounds.
 */
export const isSoundWindow = (): boolean => isSounding;

/** Makes sure that only one of the app's windows plays sounds. Returns a function that stops it. */
export function startSoundWindow(): () => void {
  const { locks } = navigator as { readonly locks?: LockManager };
  if (!locks) return () => undefined;
  /** Aborting this releases the lock, or cancels the request for it. */
  let lockRequest: AbortController | null = null;

  function releaseLock() {
    lockRequest?.abort();
    lockRequest = null;
  }

  async function requestLock(how: { readonly steal: boolean }) {
    releaseLock();
    isSounding = false;
    const mine = new AbortController();
    const { signal } = mine;
    lockRequest = mine;
    const hold = () => {
      isSounding = lockRequest === mine;
      return new Promise<void>(resolve => {
        if (signal.aborted) resolve();
        signal.addEventListener('abort', () => resolve());
      });
    };
    try {
      await locks?.request(LOCK, how.steal ? how : { signal }, hold);
    } catch (failure) {
      if (lockRequest !== mine) return;
      // Another window was used and has taken the lock. Wait until that window closes. Any other error means that
      // this browser offers no locks.
      if (failure instanceof DOMException && failure.name === 'AbortError')
        void requestLock({ steal: false });
      else isSounding = true;
    }
  }

  const isConnected = () => getHub().state === 'Connected';
  /** This window was used while offline, so it takes the lock on reconnect. */
  let wasUsedOffline = false;
  const handleUse = () => {
    if (!isConnected()) wasUsedOffline = true;
    else if (!isSounding) void requestLock({ steal: true });
  };
  const handleConnect = () => {
    void requestLock({ steal: wasUsedOffline });
    wasUsedOffline = false;
  };
  const inputListeners = new AbortController();
  for (const press of ['pointerdown', 'keydown'])
    addEventListener(press, handleUse, { capture: true, passive: true, signal: inputListeners.signal });
  if (isConnected()) handleConnect();
  return combineStops([
    // The user may also return to the window without clicking in the page. That only counts after an earlier click, because
    // browsers may refuse all sounds before the first one.
    subscribeUserActive(isHere => {
      if (isHere && navigator.userActivation?.hasBeenActive) handleUse();
    }),
    subscribeHubLost(() => {
      // If all windows lose their connection, one that was never touched may reconnect first. So
      // this one takes the lock back.
      wasUsedOffline ||= isSounding;
      // Another window may still be connected, and can then play the sounds. A ring that has started here continues.
      releaseLock();
    }),
    subscribeHubUp(handleConnect),
    () => {
      inputListeners.abort();
      releaseLock();
      isSounding = true;
    },
  ]);
}
