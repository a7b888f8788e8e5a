import type { ShowcaseFamily } from './showcaseKit.ts';

/** The guestbook mailbox, the photo booth and the growing fig. */
export const keepsakes: ShowcaseFamily = () => ({ builders: {} });
