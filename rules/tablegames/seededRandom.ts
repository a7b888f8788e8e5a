/**
 * The only source of randomness for table games. The server and all clients get the same numbers from a table's seed, so
 * replaying the log leads to the same tiles and dice.
 */

/**
 * Returns a function that produces the sequence for a seed. Each call returns the next number, from 0 up to but not
 * including 1. Only the low 32 bits of the seed count.
 */
export function seededRandom(seed: number): () => number {
  let state = seed | 0;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** Returns the dice after this many earlier rolls: two values, or four equal ones for a double. */
export function rollDice(seed: number, rolls: number): readonly number[] {
  const random = seededRandom(seed ^ Math.imul(rolls + 1, 0x9e3779b1));
  const first = 1 + Math.floor(random() * 6);
  const second = 1 + Math.floor(random() * 6);
  return first === second ? [first, first, first, first] : [first, second];
}
