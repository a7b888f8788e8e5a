import type { ShowcaseFamily } from '../showcaseKit.ts';
import { grandfatherClock } from './grandfatherClock.ts';
import { lavaLamp } from './lavaLamp.ts';
import { starProjector } from './starProjector.ts';

/** The lava lamp, the star projector and the grandfather clock. */
export const curiosities: ShowcaseFamily = showcase => ({
  builders: {
    lavaLamp: lavaLamp(showcase),
    planetarium: starProjector(showcase),
    grandfatherClock: grandfatherClock(showcase),
  },
});
