import { useState } from 'react';

/** Runs what may take a while, once at a time, and tells whether it is under way. */
export function useBusy(run: () => Promise<void>) {
  const [isBusy, setIsBusy] = useState(false);
  const start = async () => {
    if (isBusy) return;
    setIsBusy(true);
    try {
      await run();
    } finally {
      setIsBusy(false);
    }
  };
  return [isBusy, () => void start()] as const;
}
