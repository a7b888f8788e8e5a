import { useRef, useState } from 'react';
import { errorText } from '#core/errorText.ts';

type Action = () => Promise<unknown>;

/** What is done at a table, and why that failed. */
export function useTableActions() {
  const [error, setError] = useState('');
  // The state is late for a second press within the same moment.
  const isActing = useRef(false);

  async function attempt(action: Action): Promise<void> {
    try {
      await action();
      setError('');
    } catch (failure) {
      setError(errorText(failure, 'Table action failed.'));
    }
  }
  return {
    error,
    attempt,
    /** For what the user does themselves: one thing at a time. */
    async act(action: Action): Promise<void> {
      if (isActing.current) return;
      isActing.current = true;
      await attempt(action);
      isActing.current = false;
    },
  };
}
