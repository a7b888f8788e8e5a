import { useEffect, useState } from 'react';
import { type RoomTable, tableIndexForSeat } from '#rules/rooms/roomTable.ts';
import { type GameInPlay, viewOfPlayer } from '#rules/tablegames/gameInPlay.ts';
import type { TableReplica } from '#rules/tablegames/tableReplica.ts';
import type { LoungeSession } from '../../session/loungeSession.ts';

const LOOK_EVERY_MS = 250;

/** The game table that the user sits at, as it was a moment ago. */
export type SeatedTable = {
  readonly tableId: number;
  readonly place: RoomTable;
  /** The user's seat in the room. */
  readonly seat: number;
  /** Absent until the server has told of the table. */
  readonly replica: TableReplica | undefined;
  /** The game as the user may see it: the same until a move is made. */
  readonly view: GameInPlay | null;
  /** The server's clock. */
  readonly serverNow: number;
  /** Of the turn, whole seconds. */
  readonly secondsLeft: number;
  /** Who sits where, by seat. */
  readonly occupants: ReadonlyMap<number, string>;
  /** The connection is gone: this is how the table was before, and nothing can be done there. */
  readonly isLost: boolean;
};

const views = new WeakMap<object, GameInPlay>();

/**
 * A spectator's replica holds the whole game; what is hidden from everybody is hidden from them too. A table that was closed
 * while it waited for players has no game to show.
 */
export function visibleGame({ table, state, view, myPlayerIndex }: TableReplica): GameInPlay | null {
  if (!state || !view || !table.playerUserIds?.length) return null;
  const known = views.get(state);
  if (known) return known;
  const visible = myPlayerIndex === null ? viewOfPlayer(view, null) : view;
  views.set(state, visible);
  return visible;
}

type TableSession = Pick<LoungeSession, 'self' | 'avatars' | 'tables' | 'clockOffset'>;

/** Looks where the user sits. Without a connection they are nowhere, and stay at the table where they were. */
function seatedTable(
  session: TableSession,
  tables: readonly RoomTable[],
  before: SeatedTable | null,
): SeatedTable | null {
  const { self, avatars, clockOffset } = session;
  if (!self) return before && { ...before, isLost: true };
  const tableId = tableIndexForSeat(tables, self.seat);
  const place = tableId === null ? undefined : tables[tableId];
  if (tableId === null || !place || self.seat === null) return null;
  const sitting = [...avatars.values()].flatMap(({ seat, userId }) =>
    seat === null ? [] : [[seat, userId] as const],
  );
  const replica = session.tables.get(tableId);
  const serverNow = performance.now() + clockOffset;
  return {
    tableId,
    place,
    seat: self.seat,
    replica,
    view: replica ? visibleGame(replica) : null,
    serverNow,
    secondsLeft: Math.max(0, Math.ceil(((replica?.deadline() ?? 0) - serverNow) / 1000)),
    occupants: new Map(sitting),
    isLost: false,
  };
}

/** Follows the table that the user sits at; null while they sit at none. */
export function useSeatedTable(session: LoungeSession, tables: readonly RoomTable[]): SeatedTable | null {
  const [seated, setSeated] = useState<SeatedTable | null>(null);
  useEffect(() => {
    const look = () => {
      // There is room for one listener, and a later one may have taken it.
      session.onTables = look;
      setSeated(before => seatedTable(session, tables, before));
    };
    look();
    const timer = setInterval(look, LOOK_EVERY_MS);
    return () => {
      clearInterval(timer);
      session.onTables = () => undefined;
    };
  }, [session, tables]);
  return seated;
}
