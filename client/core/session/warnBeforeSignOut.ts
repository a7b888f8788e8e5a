import { combineStops } from '../listeners.ts';
import { notifyOtherWindows, subscribeOtherWindows } from '../platform/otherWindows.ts';

/** Other windows answer at once, unless the machine is very busy. Longer, signing out would seem not to have begun. */
const ANSWERED_WITHIN_MS = 500;

const unsent = new Set<() => boolean>();
const isHoldingHere = () => [...unsent].some(isHolding => isHolding());

/** Whether signing out would delete what somebody has written and not sent. It ends their other windows, too. */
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

/** Lets the settings ask before a sign-out that deletes something. Gives its end. */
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
