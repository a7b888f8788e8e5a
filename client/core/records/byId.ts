type Identified = { readonly id: string };

const maps = new WeakMap<readonly Identified[], ReadonlyMap<string, Identified>>();

/** For looking up records by id: one map for all who show the same list. */
export function indexById<Item extends Identified>(list: readonly Item[]): ReadonlyMap<string, Item> {
  // Each list has a map of its own items.
  const map =
    (maps.get(list) as ReadonlyMap<string, Item> | undefined) ?? new Map(list.map(item => [item.id, item]));
  maps.set(list, map);
  return map;
}
