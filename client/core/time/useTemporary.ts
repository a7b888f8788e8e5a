import { useEffect, useState } from 'react';

/**
 * Returns a value that disappears after `ms`, such as a notice, and a function that shows a new one. Showing an equal
 * value restarts the timer.
 */
export function useTemporary<Shown>(ms: number) {
  const [latest, setLatest] = useState<{ readonly shown: Shown } | null>(null);
  useEffect(() => {
    if (!latest) return;
    const timer = setTimeout(setLatest, ms, null);
    return () => clearTimeout(timer);
  }, [latest, ms]);
  return [latest?.shown, (shown: Shown) => setLatest({ shown })] as const;
}
