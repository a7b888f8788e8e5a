import { useEffect, useEffectEvent } from 'react';

/** Calls back with the data that a tab shows. Outdated answers and answers for a closed tab are ignored. */
export function useOnData<Data>(data: Data | undefined, callback: (data: Data) => void): void {
  const onShown = useEffectEvent(callback);
  useEffect(() => {
    if (data !== undefined) onShown(data);
  }, [data]);
}
