import type { ShowcaseFamily } from './showcaseKit.ts';

/** The fish tank. */
export const fishTank: ShowcaseFamily = () => ({ builders: {} });
