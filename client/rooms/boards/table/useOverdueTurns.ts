/*
 * Checks after each render whether the current turn is overdue and, if so, sends what
 * `overdueTurn` decided: a move, a resignation or a timeout claim.
 */
import { useEffect, useRef } from 'react';
import type { LoungeSession } from '../../session/loungeSession.ts';
import { overdueTurn, turnKey } from './overdueTurn.ts';
import type { SeatedTable } from './useSeatedTable.ts';

type OverdueOptions = {
  readonly session: Pick<LoungeSession, 'tableMove' | 'resign' | 'timeout'>;
  readonly seated: SeatedTable;
  attempt(action: () => Promise<unknown>): void;
};

/** Ends turns that last too long, each with one attempt. */
export function useOverdueTurns({ session, seated, attempt }: OverdueOptions): void {
  // Key of the last turn this client tried to end. It is set before the request starts, so the
  // next renders, several a second, don't repeat the request, even if it fails.
  const ended = useRef('');
  useEffect(() => {
    const { tableId, replica, serverNow, isLost } = seated;
    if (!replica || isLost || ended.current === turnKey(replica)) return;
    const overdue = overdueTurn(replica, serverNow);
    if (!overdue) return;
    ended.current = turnKey(replica);
    attempt(() => {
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
}
