import type { ShowcaseFamily } from '../showcaseKit.ts';
import { figTree } from './figTree.ts';
import { mailbox } from './mailbox.ts';
import { photoBooth } from './photoBooth.ts';

/** The guestbook mailbox, the photo booth and the growing fig. */
export const keepsakes: ShowcaseFamily = showcase => ({
  builders: {
    mailbox: mailbox(showcase),
    photoBooth: photoBooth(showcase),
    figTree: figTree(showcase),
  },
});
