import type { ShowcaseFamily } from './showcaseKit.ts';

/** The disco floor. */
export const discoFloor: ShowcaseFamily = () => ({ builders: {} });
