import { lazyComponent } from '#core/lazy/lazyComponent.ts';

/** Parts of a room that aren't always needed, and are therefore loaded later. */
export const lazyParts = {
  /** The games, for users who sit at a table. */
  tableGames: lazyComponent(() => import('../boards/TableGames.tsx')),

  /** The photos and the guestbook of a den. */
  memories: lazyComponent(() => import('../memories/PhotoCountdown.tsx')),
};
