import { useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';

/**
 * Like `useAction`, for something in a room that other people can change too. `current` identifies it, such as the current
 * film. An error disappears when `current` changes.
 */
export function useRoomAction(current: string | null) {
  const action = useAction();
  const [last, setLast] = useState(current);
  if (current !== last) {
    setLast(current);
    action.setOutcome(null);
  }
  return action;
}
