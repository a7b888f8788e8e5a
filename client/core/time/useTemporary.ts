import { useEffect, useState } from 'react';

/** Something that goes by itself after a while, such as a notice, and the way to show it: each time anew. */
export function useTemporary<Shown>(ms: number) {
  const [latest, setLatest] = useState<{ readonly shown: Shown } | null>(null);
  useEffect(() => {
    if (!latest) return;
    const timer = setTimeout(setLatest, ms, null);
    return () => clearTimeout(timer);
  }, [latest, ms]);
  return [latest?.shown, (shown: Shown) => setLatest({ shown })] as const;
}
