import { useEffect, useState } from 'react';
import { type RoomTable, tableIndexForSeat } from '#rules/rooms/roomTable.ts';
import { type GameInPlay, getPlayerView } from '#rules/tablegames/gameInPlay.ts';
import type { TableReplica } from '#rules/tablegames/tableReplica.ts';
import type { LoungeSession } from '../../session/loungeSession.ts';

const CHECK_EVERY_MS = 250;

/** The game table where the user sits, updated several times a second. */
export type SeatedTable = {
  readonly tableId: number;
  readonly place: RoomTable;
  /** Index of the user's seat in the room. */
  readonly seat: number;
  /** Undefined until the server has sent the state of the table. */
  readonly replica: TableReplica | undefined;
  /** The game without anything that is hidden from this user. Stays the same object until a move is made. */
  readonly view: GameInPlay | null;
  /** Current time on the server, in milliseconds since the epoch. */
  readonly serverNow: number;
  /** Whole seconds until the turn ends. */
  readonly secondsLeft: number;
  /** User IDs by seat. */
  readonly occupants: ReadonlyMap<number, string>;
};

const views = new WeakMap<object, GameInPlay>();

/**
 * Returns the game without anything that is hidden from this user, because a spectator's replica contains the whole game.
 * Null for a table that was closed while waiting for players.
 */
export function getVisibleGame({ table, state, view, myPlayerIndex }: TableReplica): GameInPlay | null {
  if (!state || !view || !table.playerUserIds?.length) return null;
  const known = views.get(state);
  if (known) return known;
  const visible = myPlayerIndex === null ? getPlayerView(view, null) : view;
  views.set(state, visible);
  return visible;
}

type TableSession = Pick<LoungeSession, 'self' | 'avatars' | 'tables' | 'clockOffset'>;

function findSeatedTable(session: TableSession, tables: readonly RoomTable[]): SeatedTable | null {
  const { avatars, clockOffset } = session;
  const ownSeat = session.self?.seat ?? null;
  const tableId = tableIndexForSeat(tables, ownSeat);
  const place = tableId === null ? undefined : tables[tableId];
  if (tableId === null || !place || ownSeat === null) return null;
  const sitting = [...avatars.values()].flatMap(({ seat, userId }) =>
    seat === null ? [] : [[seat, userId] as const],
  );
  const replica = session.tables.get(tableId);
  const serverNow = performance.now() + clockOffset;
  return {
    tableId,
    place,
    seat: ownSeat,
    replica,
    view: replica ? getVisibleGame(replica) : null,
    serverNow,
    secondsLeft: Math.max(0, Math.ceil(((replica?.deadline() ?? 0) - serverNow) / 1000)),
    occupants: new Map(sitting),
  };
}

/** Returns null if the user isn't at a game table. */
export function useSeatedTable(session: LoungeSession, tables: readonly RoomTable[]): SeatedTable | null {
  const [seated, setSeated] = useState<SeatedTable | null>(null);
  useEffect(() => {
    const update = () => setSeated(findSeatedTable(session, tables));
    session.onTables = update;
    update();
    const timer = setInterval(update, CHECK_EVERY_MS);
    return () => {
      clearInterval(timer);
      session.onTables = () => undefined;
    };
  }, [session, tables]);
  return seated;
}
