import type { GameMove } from '#contract/places/tableGames.ts';
import type { TableReplica } from '#rules/tablegames/tableReplica.ts';

/** How long other clients wait for a player's own client to end an overdue turn, before they report it. */
const TIMEOUT_GRACE_MS = 4_000;

/** The action that this client takes for an overdue turn. */
type OverdueTurn =
  | { readonly act: 'move'; readonly move: GameMove }
  | { readonly act: 'resign' }
  | { readonly act: 'claim'; readonly applied: number };

/**
 * Returns what this client should do if the current turn is overdue, or null. The player's own client makes a move for
 * them, or resigns. Other clients report the turn to the server.
 */
export function findOverdueTurn(replica: TableReplica, serverNow: number): OverdueTurn | null {
  const { turn, myTurn, applied, engine, state } = replica;
  const deadline = replica.deadline();
  if (turn === null || deadline === null || !engine) return null;
  if (!myTurn) return serverNow >= deadline + TIMEOUT_GRACE_MS ? { act: 'claim', applied } : null;
  if (serverNow < deadline) return null;
  const move = engine.timeoutMove(state);
  return move ? { act: 'move', move } : { act: 'resign' };
}

/** Identifies one turn. Includes the game's seed, because a rematch at the same table reaches the same number of moves. */
export const getTurnKey = ({ table, applied }: TableReplica): string =>
  `${table.tableId} ${table.seed} ${applied}`;
