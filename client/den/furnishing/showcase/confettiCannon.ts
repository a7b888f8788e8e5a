import type { ShowcaseFamily } from './showcaseKit.ts';

/** The confetti cannon. */
export const confettiCannon: ShowcaseFamily = () => ({ builders: {} });
