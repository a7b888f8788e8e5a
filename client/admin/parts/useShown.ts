import { useEffect, useEffectEvent } from 'react';

/** Calls back with what a tab shows: an answer that is out of date, or comes after the tab has closed, tells nothing. */
export function useShown<Data>(data: Data | undefined, tell: (data: Data) => void): void {
  const onShown = useEffectEvent(tell);
  useEffect(() => {
    if (data !== undefined) onShown(data);
  }, [data]);
}
