/** The entry at a fraction, from 0 to 1, of a list's length: a random one unless the fraction is given. */
export function randomItem<const Item>(list: readonly [Item, ...Item[]], fraction = Math.random()): Item {
  return list[Math.min(Math.floor(fraction * list.length), list.length - 1)] ?? list[0];
}

/** A whole number from 0 to n - 1. */
export const randomIndex = (n: number): number => Math.floor(Math.random() * n);
