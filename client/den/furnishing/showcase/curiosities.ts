import { lavaLamp } from './lavaLamp.ts';
import type { ShowcaseFamily } from './showcaseKit.ts';

/** The lava lamp, the star projector and the grandfather clock. */
export const curiosities: ShowcaseFamily = showcase => ({ builders: { lavaLamp: lavaLamp(showcase) } });
