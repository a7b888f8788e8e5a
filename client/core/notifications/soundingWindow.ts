import { getHub, subscribeHubLost, subscribeHubUp } from '../hub/chatHub.ts';
import { combineStops } from '../listeners.ts';
import { subscribeUserActive } from './focus.ts';

const LOCK = 'quorvel.sounds';

let isSounding = true;

/**
 * Whether this window sounds for all that the user has open in this browser: it was used last. The first one may never have
 * been touched, and then browsers refuse it every sound. Where windows cannot agree, each sounds.
 */
export const isSoundingWindow = (): boolean => isSounding;

/** Has the windows agree from now on. Gives the function that ends it. */
export function startSoundingWindow(): () => void {
  const { locks } = navigator as { readonly locks?: LockManager };
  if (!locks) return () => undefined;
  /** Ends what this window holds, or waits for. */
  let turn: AbortController | null = null;

  function end() {
    turn?.abort();
    turn = null;
  }

  async function begin(how: { readonly steal: boolean }) {
    end();
    isSounding = false;
    const mine = new AbortController();
    const { signal } = mine;
    turn = mine;
    const hold = () => {
      isSounding = turn === mine;
      return new Promise<void>(resolve => {
        if (signal.aborted) resolve();
        signal.addEventListener('abort', () => resolve());
      });
    };
    try {
      await locks?.request(LOCK, how.steal ? how : { signal }, hold);
    } catch (failure) {
      if (turn !== mine) return;
      // Another window was used, and this one follows when that one closes. Or the browser gives no locks here.
      if (failure instanceof DOMException && failure.name === 'AbortError') void begin({ steal: false });
      else isSounding = true;
    }
  }

  const isConnected = () => getHub().state === 'Connected';
  /** Used last when there was no connection: it takes the lock at the next one. */
  let isUsed = false;
  const use = () => {
    if (!isConnected()) isUsed = true;
    else if (!isSounding) void begin({ steal: true });
  };
  const connect = () => {
    void begin({ steal: isUsed });
    isUsed = false;
  };
  const listening = new AbortController();
  for (const press of ['pointerdown', 'keydown'])
    addEventListener(press, use, { capture: true, passive: true, signal: listening.signal });
  if (isConnected()) connect();
  return combineStops([
    // One also comes back without a press in the page. Before its first one, browsers may refuse it every sound.
    subscribeUserActive(isHere => {
      if (isHere && navigator.userActivation?.hasBeenActive) use();
    }),
    subscribeHubLost(() => {
      // All may be lost at once, and one that was never touched be back first.
      isUsed ||= isSounding;
      // Another window hears more of the server. What rings here already goes on ringing.
      end();
    }),
    subscribeHubUp(connect),
    () => {
      listening.abort();
      end();
      isSounding = true;
    },
  ]);
}
