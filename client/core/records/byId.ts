type Identified = { readonly id: string };

const maps = new WeakMap<readonly Identified[], ReadonlyMap<string, Identified>>();

/** Returns a map of records by id. All callers with the same list share one map. */
export function indexById<Item extends Identified>(list: readonly Item[]): ReadonlyMap<string, Item> {
  // The map of a list always contains the items of that list, so the type is right.
  const map =
    (maps.get(list) as ReadonlyMap<string, Item> | undefined) ?? new Map(list.map(item => [item.id, item]));
  maps.set(list, map);
  return map;
}
