import { useState } from 'react';

/** What a card is doing, and what it has to say about it. */
export function useCardWork() {
  const [busy, setBusy] = useState(false);
  const [info, setInfo] = useState<string | null>(null);
  const [error, setError] = useState<string | null>(null);
  return {
    busy,
    info,
    error,
    tell: setInfo,
    fail: setError,
    /** Runs an action, during which the card begins no other. The last failure is over. */
    async work(action: () => Promise<unknown>) {
      setBusy(true);
      setError(null);
      try {
        await action();
      } finally {
        setBusy(false);
      }
    },
  };
}

export type CardWork = Pick<ReturnType<typeof useCardWork>, 'busy' | 'info' | 'error' | 'work'>;
