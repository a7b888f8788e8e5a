type Identified = { readonly id: string | number };

/** Compares values as JSON. Both come from the same server, so their fields are in the same order. */
export const isEqual = (one: unknown, other: unknown) =>
  one === other || JSON.stringify(one) === JSON.stringify(other);

/** Returns the known value if the new one is equal. */
export const reuseIfEqual = <Value>(known: Value, loaded: Value): Value =>
  isEqual(known, loaded) ? known : loaded;

/**
 * Returns the loaded list, but keeps the known object for each record that hasn't changed, so that its views don't render
 * again. Returns the known list itself if nothing has changed.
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
