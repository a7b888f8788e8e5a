import { useEffect, useState } from 'react';

/** Whether something has just happened, such as a text being copied, and the way to say that it has. */
export function useBriefly(ms: number) {
  const [latest, setLatest] = useState<object | null>(null);
  useEffect(() => {
    if (!latest) return;
    const timer = setTimeout(setLatest, ms, null);
    return () => clearTimeout(timer);
  }, [latest, ms]);
  return [latest !== null, () => setLatest({})] as const;
}
