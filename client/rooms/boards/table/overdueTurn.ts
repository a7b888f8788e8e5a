import type { GameMove } from '#contract/places/tableGames.ts';
import type { TableReplica } from '#rules/tablegames/tableReplica.ts';

/** How long others wait for a player whose own client should have moved. */
const TIMEOUT_GRACE_MS = 4_000;

/** What this client does about a turn that has lasted too long. */
type OverdueTurn =
  | { readonly act: 'move'; readonly move: GameMove }
  | { readonly act: 'resign' }
  | { readonly act: 'claim'; readonly applied: number };

/** Whether the time of the player on turn is over: the user's own client moves for them, or gives the game up. */
export function overdueTurn(replica: TableReplica, serverNow: number): OverdueTurn | null {
  const { turn, myTurn, applied, engine, state } = replica;
  const deadline = replica.deadline();
  if (turn === null || deadline === null || !engine) return null;
  if (!myTurn) return serverNow >= deadline + TIMEOUT_GRACE_MS ? { act: 'claim', applied } : null;
  if (serverNow < deadline) return null;
  const move = engine.timeoutMove(state);
  return move ? { act: 'move', move } : { act: 'resign' };
}

/** Names one turn: rematches at the same table reach the same number of moves. */
export const turnKey = ({ table, applied }: TableReplica): string =>
  `${table.tableId} ${table.seed} ${applied}`;
