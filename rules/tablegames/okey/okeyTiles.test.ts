/*
 * Pins down the numbering of the tiles, the choice of the okey and the deal. The expected tiles
 * depend on the exact order of shuffling and dealing, so a change to either breaks them.
 */
import { expect, test } from 'vitest';
import { dealOkeyTiles, decodeOkeyTile, okeyOf } from './okeyTiles.ts';

test('decodes the ids of tiles, and rejects other numbers', () => {
  expect([51, 52, 104].map(decodeOkeyTile)).toEqual([
    { color: 3, number: 13, fakeJoker: false },
    { color: 0, number: 1, fakeJoker: false },
    { color: 0, number: 0, fakeJoker: true },
  ]);
  for (const id of [106, -1, 2.5, Number.NaN]) {
    expect(() => decodeOkeyTile(id)).toThrow(`Illegal move: no tile ${id}`);
  }
});

test('the okey follows the indicator, with 1 after 13', () => {
  expect(okeyOf(12)).toEqual({ color: 0, number: 1 });
  // 30 is 2 × 13 + 4, so it is blue 5, and the okey is blue 6.
  expect(okeyOf(30)).toEqual({ color: 2, number: 6 });
});

test('a seed deals the same tiles on every device', () => {
  const deal = dealOkeyTiles(2026, [15, 14, 14, 14]);
  expect(deal.hands[0]).toEqual([13, 94, 72, 38, 59, 11, 80, 96, 99, 8, 70, 90, 47, 51, 20]);
  expect(deal.pile.slice(0, 3)).toEqual([105, 57, 92]);
  expect(deal.indicator).toBe(48);
  // 106 tiles, less 57 in the hands and the indicator.
  expect(deal.pile).toHaveLength(48);
});

test('a fake joker is never the indicator', () => {
  // The last three tiles of this shuffle are 28 and the fake jokers.
  const deal = dealOkeyTiles(1016, [22, 21, 21, 21]);
  expect(deal.indicator).toBe(28);
  expect(deal.pile.slice(-2)).toEqual([105, 104]);
});
