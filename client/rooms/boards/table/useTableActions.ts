import { useRef, useState } from 'react';
import { errorText } from '#core/errorText.ts';

type Action = () => Promise<unknown>;

export type TableActions = ReturnType<typeof useTableActions>;

/** What is done at a table, and why that failed. */
export function useTableActions() {
  const [error, setError] = useState('');
  const underWay = useRef(new Set<string>());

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
    forgetError: () => setError(''),
    attempt,
    /** For what the user does themselves: a second press does nothing while the first is under way. */
    async act(name: string, action: Action): Promise<void> {
      if (underWay.current.has(name)) return;
      underWay.current.add(name);
      await attempt(action);
      underWay.current.delete(name);
    },
  };
}
