import { once } from '../async.ts';

/** Whether this browser plays every element at full volume, whatever is asked of it: so do iPhones. */
export const isVolumeFixed = once(() => {
  // Without elements, nothing is played either.
  if (!('Audio' in globalThis)) return false;
  const probe = new Audio();
  probe.volume = 0.5;
  return probe.volume === 1;
});
