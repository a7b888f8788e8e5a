import { lazyComponent } from '#core/lazyComponent.ts';

/** What an open room shows only now and then, and so loads late. */
export const lateParts = {
  /** The games at its tables, once the user sits at one. */
  tableGames: lazyComponent(() => import('../boards/TableGames.tsx')),

  /** A den's photos and guestbook. */
  memories: lazyComponent(() => import('../memories/PhotoCountdown.tsx')),
};
