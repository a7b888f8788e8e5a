import { useEffect, useRef } from 'react';
import type { GameMove } from '#contract/places/tableGames.ts';
import type { ActionTarget } from '#core/actions/useAction.ts';
import type { LoungeSession } from '../../session/loungeSession.ts';
import { findOverdueTurn, getTurnKey } from './overdueTurn.ts';
import type { SeatedTable } from './useSeatedTable.ts';

type TurnsOptions = {
  /** Does nothing while an earlier action with the same `changed` is in progress. */
  act(changed: ActionTarget, action: () => Promise<void>): Promise<unknown>;
  readonly session: Pick<LoungeSession, 'tableMove' | 'resign' | 'timeout'>;
  readonly seated: SeatedTable;
};

/** Ends overdue turns. Returns a function that makes a move for the user. */
export function useTurns({ session, seated, act }: TurnsOptions): (move: GameMove) => Promise<unknown> {
  const { tableId, replica, serverNow } = seated;
  const turn = replica ? getTurnKey(replica) : '';
  /** The last turn that this client has tried to end. Each turn gets one attempt. */
  const ended = useRef('');

  useEffect(() => {
    const overdue = replica ? findOverdueTurn(replica, serverNow) : null;
    if (!overdue || ended.current === turn) return;
    ended.current = turn;
    // Does nothing while a move for this turn is being sent, because the player has made that move in time.
    void act(turn, () => {
      switch (overdue.act) {
        case 'move':
          return session.tableMove(tableId, overdue.move);
        case 'resign':
          return session.resign(tableId);
        case 'claim':
          return session.timeout(tableId, overdue.applied);
      }
    });
  });

  // Identifies the action by its turn, because the same player's next move may come before the
  // response to the previous one.
  return move => act(turn, () => session.tableMove(tableId, move));
}
