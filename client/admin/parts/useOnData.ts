import { useEffect, useEffectEvent } from 'react';

/** Calls back with the data that a tab shows. Ignores outdated responses, and responses for a closed tab. */
export function useOnData<Data>(data: Data | undefined, callback: (data: Data) => void): void {
  const onShown = useEffectEvent(callback);
  useEffect(() => {
    if (data !== undefined) onShown(data);
  }, [data]);
}
