import { useMemo, useState } from 'react';

/**
 * Keeps the order of a list while the user chooses from it, so that a press or the Enter key never chooses an item that has
 * just moved there. New items are added at the end.
 */
export function useStableOrder<Item extends { readonly key: string }>(
  latest: readonly Item[],
): readonly Item[] {
  const [order] = useState(() => new Set<string>());
  return useMemo(() => {
    const byKey = new Map(latest.map(item => [item.key, item]));
    for (const { key } of latest) order.add(key);
    return [...order].flatMap(key => byKey.get(key) ?? []);
  }, [order, latest]);
}
