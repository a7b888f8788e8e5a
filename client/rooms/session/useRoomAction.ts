import { useEffect, useState } from 'react';
import { useAction } from '#core/asking/useAction.ts';
import type { LoungeSession } from './loungeSession.ts';

/**
 * What somebody does in a room, and how it went. A failure goes with what it concerned, such as the film that played, and
 * with the next join: what the lost connection refused can be asked again.
 */
export function useRoomAction(session: LoungeSession | null, concerned: string | null = null) {
  const action = useAction();
  const { setOutcome } = action;
  const [last, setLast] = useState(concerned);
  if (concerned !== last) {
    setLast(concerned);
    setOutcome(null);
  }
  useEffect(() => session?.hearJoined(() => setOutcome(null)), [session, setOutcome]);
  return action;
}

export type RunAction = ReturnType<typeof useAction>['run'];
