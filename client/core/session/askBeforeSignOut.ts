import { together } from '../listeners.ts';
import { hearOtherWindows, tellOtherWindows } from '../platform/otherWindows.ts';

/** Other windows answer at once, unless the machine is very busy. Longer, signing out would seem not to have begun. */
const ANSWERED_WITHIN_MS = 500;

const unsent = new Set<() => boolean>();
const isHoldingHere = () => [...unsent].some(isHolding => isHolding());

/** Whether signing out would delete what somebody has written and not sent. It ends their other windows, too. */
export const wouldDeleteUnsent = async (): Promise<boolean> =>
  isHoldingHere() ||
  new Promise(resolve => {
    const stop = hearOtherWindows('unsent', word => word === 'held' && resolve(true));
    tellOtherWindows('unsent', 'asked');
    setTimeout(() => {
      stop();
      resolve(false);
    }, ANSWERED_WITHIN_MS);
  });

/** Lets the settings ask before a sign-out that deletes something. Gives its end. */
export function askBeforeSignOut(isHolding: () => boolean): () => void {
  unsent.add(isHolding);
  return together([
    hearOtherWindows('unsent', word => word === 'asked' && isHolding() && tellOtherWindows('unsent', 'held')),
    () => unsent.delete(isHolding),
  ]);
}
