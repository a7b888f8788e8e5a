import { useEffect, useRef } from 'react';
import type { GameMove } from '#contract/places/tableGames.ts';
import { type ActionTarget, ALWAYS_RUN } from '#core/actions/useAction.ts';
import type { LoungeSession } from '../../session/loungeSession.ts';
import { findOverdueTurn, getTurnKey } from './overdueTurn.ts';
import type { SeatedTable } from './useSeatedTable.ts';

/** Time between two attempts to end the same turn. */
const RETRY_MS = 4_000;

type TurnsOptions = {
  /** Does nothing while an earlier action with the same `changed` is in progress. */
  act(changed: ActionTarget, action: () => Promise<void>): Promise<unknown>;
  readonly session: Pick<LoungeSession, 'tableMove' | 'resign' | 'timeout'>;
  readonly seated: SeatedTable;
};

/** Ends overdue turns, and tries again until they have ended. Returns a function that makes a move for the user. */
export function useTurns({ session, seated, act }: TurnsOptions): (move: GameMove) => Promise<unknown> {
  const { tableId, replica, serverNow, isLost } = seated;
  const turn = replica ? getTurnKey(replica) : '';
  const chosen = useRef<{ readonly turn: string; readonly move: GameMove } | null>(null);
  const lastAttempt = useRef({ turn: '', at: 0 });

  useEffect(() => {
    // Tries again immediately after reconnecting, because the last request may never have arrived.
    if (isLost) lastAttempt.current = { turn: '', at: 0 };
    if (!replica || isLost) return;
    const overdue = findOverdueTurn(replica, serverNow);
    if (!overdue) return;
    if (lastAttempt.current.turn === turn && serverNow < lastAttempt.current.at + RETRY_MS) return;
    lastAttempt.current = { turn, at: serverNow };
    if (overdue.act === 'claim') {
      // Reports the turn again even if an earlier report is still waiting for a response, which may never come.
      void act(ALWAYS_RUN, () => session.timeout(tableId, overdue.applied));
      return;
    }
    // Does nothing while a move for this turn is being sent, because the player has made that move in time.
    void act(turn, () => {
      // If the connection dropped before a move arrived, sends that move again, because the player made it in time.
      const lost = chosen.current?.turn === turn ? chosen.current.move : null;
      chosen.current = null;
      const move = lost ?? (overdue.act === 'move' ? overdue.move : null);
      return move ? session.tableMove(tableId, move) : session.resign(tableId);
    });
  });

  // Identifies the action by its turn, because the same player's next move may come before the
  // response to the previous one.
  return move =>
    act(turn, () => {
      chosen.current = { turn, move };
      return session.tableMove(tableId, move);
    });
}
