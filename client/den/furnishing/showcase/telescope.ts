import type { ShowcaseFamily } from './showcaseKit.ts';

/** The telescope. */
export const telescope: ShowcaseFamily = () => ({ builders: {} });
