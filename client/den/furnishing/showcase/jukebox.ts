import type { ShowcaseFamily } from './showcaseKit.ts';

/** The jukebox. */
export const jukebox: ShowcaseFamily = () => ({ builders: {} });
