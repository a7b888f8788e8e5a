import { useEffect, useState } from 'react';

/** True once `flag` has been true for `delayMs`. For notices that shouldn't appear during a short interruption. */
export function useDelayedFlag(flag: boolean, delayMs: number): boolean {
  const [lasting, setLasting] = useState(false);
  useEffect(() => {
    if (!flag) return;
    const timer = setTimeout(() => setLasting(true), delayMs);
    return () => {
      clearTimeout(timer);
      setLasting(false);
    };
  }, [flag, delayMs]);
  return flag && lasting;
}
