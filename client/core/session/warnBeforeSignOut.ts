import { combineStops } from '../listeners.ts';
import { notifyOtherWindows, subscribeOtherWindows } from '../platform/otherWindows.ts';

/**
 * Other windows answer immediately, unless the device is very busy. With a longer wait, the sign-out
 * button would seem not to work.
 */
const ANSWER_TIMEOUT_MS = 500;

const unsent = new Set<() => boolean>();
const hasUnsentHere = () => [...unsent].some(hasUnsent => hasUnsent());

/** True if signing out would delete unsent text, here or in the user's other windows. Those are signed out, too. */
export const wouldDeleteUnsent = async (): Promise<boolean> =>
  hasUnsentHere() ||
  new Promise(resolve => {
    const stop = subscribeOtherWindows('unsent', message => message === 'held' && resolve(true));
    notifyOtherWindows('unsent', 'asked');
    setTimeout(() => {
      stop();
      resolve(false);
    }, ANSWER_TIMEOUT_MS);
  });

/** Makes the settings ask before a sign-out, while `hasUnsent` returns true. Returns a function that stops this. */
export function warnBeforeSignOut(hasUnsent: () => boolean): () => void {
  unsent.add(hasUnsent);
  return combineStops([
    subscribeOtherWindows(
      'unsent',
      message => message === 'asked' && hasUnsent() && notifyOtherWindows('unsent', 'held'),
    ),
    () => unsent.delete(hasUnsent),
  ]);
}
