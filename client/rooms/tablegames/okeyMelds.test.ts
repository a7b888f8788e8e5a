/*
 * Checks which tiles count as a run, a group or a pair, and what a meld is worth. The order of the
 * tiles matters, because a wild tile takes its value from its place.
 */
import { expect, test } from 'vitest';
import { tiles } from './okey/okeyTiles.fixture.ts';
import { isOkeyPair, meldOf } from './okeyMelds.ts';

/** Red 5 is wild, and the fake jokers are red fives. */
const OKEY = { color: 0, number: 5 };

// Two wild tiles before b13 stand for 11 and 12, so the run is worth 36. After b13 they would be
// 14 and 15, so the tiles become a group: 3 × 13 = 39.
test.each([
  ['r11 r12 r13', 'run', 36],
  ['r4 joker r6', 'run', 15],
  ['r5 r5 b13', 'run', 36],
  ['b13 r5 r5', 'group', 39],
  ['r5 r5 b5', 'run', 12],
  ['b5 r5 r5', 'run', 18],
  ['y1 y2 y3 y4 y5 y6 y7 y8 y9 y10 y11 y12 y13', 'run', 91],
  ['joker y5 b5 k5', 'group', 20],
  ['k9 r5 y9', 'group', 27],
])('%s is a %s worth %i', (hand, kind, points) => {
  expect(meldOf(tiles(hand), OKEY)).toEqual({ kind, points });
});

// In the case below 1, the wild tile before b1 would have to be 0.
test.each([
  ['past 13', 'r12 r13 r1'],
  ['falling', 'b7 b6 b5'],
  ['below 1', 'r5 b1 b2'],
  ['of two colours', 'b7 b8 y9'],
  ['of two tiles', 'b7 b8'],
  ['one colour twice', 'r7 r7 b7'],
  ['five tiles of a number', 'r7 y7 b7 k7 r5'],
  ['wild tiles alone', 'r5 r5'],
])('no meld: %s', (_, hand) => {
  expect(meldOf(tiles(hand), OKEY)).toBeNull();
});

// These are the numbers of tiles, not values: the same number twice is one tile used twice,
// whereas 'b7 b7' stands for two different tiles.
test('one tile is not two', () => {
  expect(meldOf([0, 0, 52], OKEY)).toBeNull();
  expect(isOkeyPair([0, 0], OKEY)).toBe(false);
});

// A fake joker isn't wild: it counts as red 5, so it pairs with another joker but not with k5.
test.each([
  ['b7 b7', true],
  ['b7 r5', true],
  ['r5 r5', true],
  ['joker joker', true],
  ['joker k5', false],
  ['b7 y7', false],
  ['b7 b7 r5', false],
])('%s a pair: %s', (hand, pair) => {
  expect(isOkeyPair(tiles(hand), OKEY)).toBe(pair);
});
