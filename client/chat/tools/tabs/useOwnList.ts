import { useEffect, useState } from 'react';

/** A list that belongs to the user, read when it is shown. Null until it is there; one that cannot be read is empty. */
export function useOwnList<Item extends { readonly id: string | number }>(
  read: () => Promise<readonly Item[]>,
) {
  const [items, setItems] = useState<readonly Item[] | null>(null);
  useEffect(() => {
    let isShown = true;
    void read()
      .catch(() => [])
      .then(list => isShown && setItems(list));
    return () => {
      isShown = false;
    };
  }, [read]);
  const forget = (gone: Item) => setItems(list => list?.filter(({ id }) => id !== gone.id) ?? null);
  return { items, forget };
}
