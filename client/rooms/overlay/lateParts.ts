import type { ComponentType } from 'react';
import type { People } from '#chat/people.ts';
import { lazyComponent } from '#core/lazyComponent.ts';
import type { RoomTable } from '#rules/rooms/roomTable.ts';
import type { LoungeScene } from '../scene/loungeScene.ts';
import type { LoungeSession } from '../session/loungeSession.ts';

/** What the games at a room's tables are given. */
export type TableGamesProps = {
  readonly session: LoungeSession;
  /** Another one when the room is built anew: what was put into the old one is gone. */
  readonly scene: LoungeScene;
  readonly usersById: People;
  /** Of this room. A table is known by its position here. */
  readonly tables: readonly RoomTable[];
};

/** What an open room shows only now and then, and so loads late. Null: not built yet. */
export const lateParts = {
  /** The games at its tables, for whoever sits at one. */
  tableGames: null as ComponentType<TableGamesProps> | null,

  /** A den's photos and guestbook. */
  memories: lazyComponent(() => import('../memories/PhotoCountdown.tsx')),
};
