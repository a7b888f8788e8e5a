type Identified = { readonly id: string | number };

/** Both come from the same server, so equal records are equal texts. */
export const isEqual = (one: unknown, other: unknown) =>
  one === other || JSON.stringify(one) === JSON.stringify(other);

/** What was known, when the new value says the same. */
export const reuseIfEqual = <Value>(known: Value, loaded: Value): Value =>
  isEqual(known, loaded) ? known : loaded;

/**
 * The list that was loaded again, with the objects already known wherever nothing changed: whatever shows an unchanged
 * record need not render again. Gives the known list itself when all is as it was.
 */
export function reuseEqualItems<Item extends Identified>(known: readonly Item[], loaded: readonly Item[]) {
  const knownById = new Map(known.map(item => [item.id, item]));
  const list = loaded.map(item => {
    const before = knownById.get(item.id);
    return before && isEqual(before, item) ? before : item;
  });
  const unchanged = list.length === known.length && list.every((item, index) => item === known[index]);
  return unchanged ? known : list;
}
