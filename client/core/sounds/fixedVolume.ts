import { once } from '../async.ts';

/** True if this browser plays every audio element at full volume, whatever its `volume` is. iPhones do. */
export const isVolumeFixed = once(() => {
  // Without audio elements, nothing is played anyway.
  if (!('Audio' in globalThis)) return false;
  const probe = new Audio();
  probe.volume = 0.5;
  return probe.volume === 1;
});
