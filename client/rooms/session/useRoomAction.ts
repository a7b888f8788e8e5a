import { useEffect, useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import type { LoungeSession } from './loungeSession.ts';

/**
 * Returns a function that runs an action in a room, and the action's outcome. `concerned` identifies what the action
 * changes, such as the current film. An error disappears when `concerned` changes, and after the next join, because
 * the user can then try again.
 */
export function useRoomAction(session: LoungeSession | null, concerned: string | null = null) {
  const action = useAction();
  const { setOutcome } = action;
  const [last, setLast] = useState(concerned);
  if (concerned !== last) {
    setLast(concerned);
    setOutcome(null);
  }
  useEffect(() => session?.subscribeJoined(() => setOutcome(null)), [session, setOutcome]);
  return action;
}

export type RunAction = ReturnType<typeof useAction>['run'];
