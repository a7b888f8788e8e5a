/*
 * Checks that a cache for two values drops the one that was read or written longest ago.
 */
import { expect, test } from 'vitest';
import { createRecentCache } from './recentCache.ts';

test('drops the least recently used value', () => {
  const cache = createRecentCache<number>(2);
  let made = 0;
  const ask = (key: string) => {
    made += 1;
    return cache.getOrCreate(key, () => made);
  };
  // `made` counts requests, so a hit shows an older number. The second `a` is a hit and moves
  // behind `b`, so `c` pushes out `b`. The last `b` is made again as 6 and pushes out `c`.
  expect(['a', 'b', 'a', 'c', 'a', 'b'].map(ask)).toEqual([1, 2, 1, 4, 1, 6]);
  expect(cache.get('c')).toBeUndefined();
});
