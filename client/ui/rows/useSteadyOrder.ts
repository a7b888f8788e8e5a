import { useMemo, useState } from 'react';

/**
 * For what one chooses from: while it is open, what is new comes to the end, and nothing changes its order. A press or the
 * Enter key is meant for what stood there.
 */
export function useSteadyOrder<Item extends { readonly key: string }>(
  latest: readonly Item[],
): readonly Item[] {
  const [order] = useState(() => new Set<string>());
  return useMemo(() => {
    const byKey = new Map(latest.map(item => [item.key, item]));
    for (const { key } of latest) order.add(key);
    return [...order].flatMap(key => byKey.get(key) ?? []);
  }, [order, latest]);
}
