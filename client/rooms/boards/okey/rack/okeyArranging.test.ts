/*
 * Checks the functions that arrange tiles: moving and refilling rack slots, finding melds in a
 * hand, and ordering a staged meld. Racks are written as text with a dot for each gap, so a case
 * reads as the rack before and after.
 */
import { expect, test } from 'vitest';
import { tiles, written } from '#rules/tablegames/okey/okeyTiles.fixture.ts';
import { orderStagedMeld } from './okeyOpening.ts';
import { autoArrangeRack, groupOkeyHand, moveRackTile, type Rack, rackSlots } from './okeyRack.ts';

/** Red sevens are wild. */
const okey = { color: 0, number: 7 };

const textOf = (rack: Rack) => rack.map(tile => (tile === null ? '.' : written([tile]))).join(' ');
/**
 * Strips the dots to get the tile ids, then hands them out again to the names in order.
 */
const rackOf = (text: string): Rack => {
  const ids = tiles(text.replaceAll(/\. ?/g, '').trim());
  return text.split(' ').map(name => (name === '.' ? null : (ids.shift() ?? null)));
};

// In the second row, lifting b1 leaves gaps at slots 3 and 4. Slot 3 is nearer to slot 1, so r2
// and r3 move right by one.
test.each([
  ['to a gap', 'r1 r2 . .', 0, 3, '. r2 . r1'],
  ['onto a tile, which makes room towards the nearest gap', 'r1 r2 r3 . b1', 4, 1, 'r1 b1 r2 r3 .'],
  ['towards the gap that it has just left', 'r1 r2 r3', 0, 2, 'r2 r3 r1'],
  ['from a gap, which changes nothing', 'r1 . r2', 1, 2, 'r1 . r2'],
])('moves a tile %s', (_, before, from, to, after) => {
  expect(textOf(moveRackTile(rackOf(before), from, to))).toBe(after);
});

test('new tiles go into the first gaps, and played tiles leave gaps', () => {
  const [r1 = 0, r2 = 0, b5 = 0, k9 = 0] = tiles('r1 r2 b5 k9');
  // r1 was played, so slots 0 and 1 are free for b5 and k9, while r2 stays in slot 2.
  expect(rackSlots([null, r1, r2], [r2, b5, k9]).slice(0, 4)).toEqual([b5, k9, r2, null]);
  expect(rackSlots([], [])).toHaveLength(30);
});

test.each([
  ['a hand of melds', 'r3 r4 r5 b9 k9 y9 k1 k2 k3 k4 y11 y12 y13 r7', ''],
  ['a hand with one tile left over', 'r3 r4 r5 b9 k9 y9 k1 k2 k3 k4 y11 y12 y13 b2', 'b2'],
  ['any other hand, without using wild tiles', 'r3 r4 r5 b9 k9 y9 k1 k5 y2 r7 b12', 'k1 k5 y2 r7 b12'],
])('finds the melds in %s', (_, hand, rest) => {
  const found = groupOkeyHand(tiles(hand), okey);
  expect(written(found.rest).split(' ').sort()).toEqual(rest.split(' ').sort());
  // The default sort compares ids as text, which is enough because both sides are sorted alike.
  expect([...found.melds.flat(), ...found.rest].sort()).toEqual(tiles(hand).sort());
});

test('puts gaps between melds, keeps each meld in one row, and keeps every tile', () => {
  const hand = tiles('r1 r2 r3 r4 r5 b1 b2 b3 b4 b5 k9 k10 k11 k12 k13 y8');
  const rack = textOf(autoArrangeRack(hand, okey));
  // The second run and its gap end at slot 11. Five more tiles would pass the 15 slots of the row,
  // so slots 12 to 14 stay empty too.
  expect(rack).toMatch(/^r1 r2 r3 r4 r5 \. b1 b2 b3 b4 b5 \. \. \. \. k9 k10 k11 k12 k13 \. y8( \.)+$/);
});

// A wild tile first fills a hole, as in r4 r7 r6. Left over, it is tried at the end and then in
// front, as with b12 b13. The fake joker counts as a plain red seven.
test.each([
  ['r4 r7 r6', 'r4 r7 r6'],
  ['r6 r4 r7', 'r4 r7 r6'],
  ['b13 r7 b12', 'r7 b12 b13'],
  ['r5 b5 k5', 'r5 b5 k5'],
  ['joker r8 r6', 'r6 joker r8'],
  ['r4 r4 r7', null],
  ['b2 b4 b6', null],
  ['b2 b2', 'b2 b2'],
  ['b2 k2', null],
])('arranges the staged tiles %s as %s', (staged, ordered) => {
  const meld = orderStagedMeld(tiles(staged), okey);
  expect(meld && written(meld)).toBe(ordered);
});
