import { expect, test } from 'vitest';
import { seededRandom } from '../seededRandom.ts';
import { isOkeyPair, meldOf, partitionMelds } from './okeyMelds.ts';
import { tiles, written } from './okeyTiles.fixture.ts';
import { decodeOkeyTile, isWildTile } from './okeyTiles.ts';

/** Red 5 is wild, and the fake jokers are red fives. */
const OKEY = { color: 0, number: 5 };
const [WILD = 0, OTHER_WILD = 0] = tiles('r5 r5');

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
])('the tiles %s are a %s worth %i points', (hand, kind, points) => {
  expect(meldOf(tiles(hand), OKEY)).toEqual({ kind, points });
});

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

test('the same tile does not count twice', () => {
  expect(meldOf([0, 0, 52], OKEY)).toBeNull();
  expect(isOkeyPair([0, 0], OKEY)).toBe(false);
});

test.each([
  ['b7 b7', true],
  ['b7 r5', true],
  ['r5 r5', true],
  ['joker joker', true],
  ['joker k5', false],
  ['b7 y7', false],
  ['b7 b7 r5', false],
])('%s is a pair: %s', (hand, pair) => {
  expect(isOkeyPair(tiles(hand), OKEY)).toBe(pair);
});

test.each([
  ['r1 r2 r3 r4 r6 r7 r8', 'r1 r2 r3 r4 | r6 r7 r8'],
  ['b8 y8 r8 r9 r10 r11', 'r8 y8 b8 | r9 r10 r11'],
  ['r1 r2 r5 y9 k9 r5', 'r1 r2 r5 | y9 k9 r5'],
  ['b7 r5 b9', 'b7 r5 b9'],
  ['r12 r13 r5', 'r5 r12 r13'],
  ['r4 joker r6', 'r4 joker r6'],
  ['r7 y7 b7 k7 r5', null],
  ['r7 y7 b7 r8', null],
  ['r5 r5', null],
])('%s splits into %s', (hand, melds) => {
  expect(partitionMelds(tiles(hand), OKEY)?.map(written).join(' | ') ?? null).toBe(melds);
});

test('splits hands exactly like a brute-force search', () => {
  const random = seededRandom(101);
  let split = 0;
  for (let round = 0; round < 100; round++) {
    // Four neighbouring numbers, so that many hands can be split. They include 1 or 13, so that runs with wild tiles
    // reach the end of the range.
    const lowest = random() < 0.5 ? 1 : 10;
    const drawn = new Set(random() < 0.3 ? [WILD] : [WILD, OTHER_WILD]);
    const size = 6 + Math.floor(random() * 4);
    while (drawn.size < size) {
      drawn.add(Math.floor(random() * 8) * 13 + lowest - 1 + Math.floor(random() * 4));
    }
    const hand = [...drawn];
    const expected = firstSplit(hand);
    const melds = partitionMelds(hand, OKEY);
    expect(melds?.map(written) ?? null, written(hand)).toEqual(expected?.map(written) ?? null);
    if (!melds) continue;
    expect(melds.flat().sort()).toEqual(hand.sort());
    split++;
  }
  expect(split).toBeGreaterThan(10);
});

/**
 * Splits a hand into melds by brute force: tries every meld that contains the lowest tile, and splits the remaining tiles in
 * the same way. Returns null if that's impossible.
 */
function firstSplit(hand: readonly number[]): number[][] | null {
  if (hand.length === 0) return [];
  const others = hand.filter(tile => !isWild(tile)).sort((a, b) => (a % 52) - (b % 52));
  const rows = [...rowsOf(others, hand.filter(isWild))]
    .filter(row => row.includes(others[0] ?? -1) && meldOf(row, OKEY))
    .map(row => ({ row, rank: rankOf(row) }))
    .sort((a, b) => (a.rank < b.rank ? -1 : 1));
  for (const { row } of rows) {
    const rest = firstSplit(hand.filter(tile => !row.includes(tile)));
    if (rest) return [row, ...rest];
  }
  return null;
}

/** Returns every way to lay some of the tiles in a row: wild tiles anywhere, the others in their order. */
function* rowsOf(others: readonly number[], wilds: readonly number[]): Generator<number[]> {
  yield [];
  for (const [at, tile] of others.entries()) {
    for (const row of rowsOf(others.slice(at + 1), wilds)) yield [tile, ...row];
  }
  const [wild, ...otherWilds] = wilds;
  if (wild === undefined) return;
  for (const row of rowsOf(others, otherWilds)) yield [wild, ...row];
}

/**
 * Melds with a lower rank are tried first. Runs are sorted by the number of wild tiles at their start, and groups by their
 * colours. After that, shorter melds come before longer ones, and normal tiles before wild ones.
 */
function rankOf(meld: readonly number[]): string {
  const places = meld.map(tile => (isWild(tile) ? 'w' : 't')).join('');
  if (meldOf(meld, OKEY)?.kind === 'run') return `run ${places.indexOf('t')} ${places}`;
  const colors = meld
    .filter(tile => !isWild(tile))
    .reduce((sum, tile) => sum + 2 ** decodeOkeyTile(tile).color, 0);
  return `set ${colors.toString(16)} ${places}`;
}

function isWild(tile: number): boolean {
  return isWildTile(tile, OKEY);
}
