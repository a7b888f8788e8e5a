import { combineStops } from '../listeners.ts';
import { notifyOtherWindows, subscribeOtherWindows } from '../platform/otherWindows.ts';

/**
 * Other windows answer immediately, unless the device is very busy. With a longer wait, the sign-out
 * button would seem not to work.
 */
const ANSWERED_WITHIN_MS = 500;

const unsent = new Set<() => boolean>();
const isHoldingHere = () => [...unsent].some(isHolding => isHolding());

/** True if signing out would delete unsent text, here or in the user's other windows. Those are signed out, too. */
export const wouldDeleteUnsent = async (): Promise<boolean> =>
  isHoldingHere() ||
  new Promise(resolve => {
    const stop = subscribeOtherWindows('unsent', word => word === 'held' && resolve(true));
    notifyOtherWindows('unsent', 'asked');
    setTimeout(() => {
      stop();
      resolve(false);
    }, ANSWERED_WITHIN_MS);
  });

/** Makes the settings ask before a sign-out, while `hasUnsent` returns true. Returns a function that stops this. */
export function warnBeforeSignOut(isHolding: () => boolean): () => void {
  unsent.add(isHolding);
  return combineStops([
    subscribeOtherWindows(
      'unsent',
      word => word === 'asked' && isHolding() && notifyOtherWindows('unsent', 'held'),
    ),
    () => unsent.delete(isHolding),
  ]);
}
