/** Returns a random entry of a list, or the entry at this fraction of its length, from 0 to 1. */
export function randomItem<const Item>(list: readonly [Item, ...Item[]], fraction = Math.random()): Item {
  return list[Math.min(Math.floor(fraction * list.length), list.length - 1)] ?? list[0];
}

export const randomIndex = (n: number): number => Math.floor(Math.random() * n);
