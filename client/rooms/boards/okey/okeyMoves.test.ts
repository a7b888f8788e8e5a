/*
 * Runs the move helpers and the opening check against the real rules engines. States start from a
 * seeded deal, and hands, table and wild tile are then replaced, so each case depends on tiles
 * written in the test. Expected refusals are the texts that the user sees.
 */
import { expect, test } from 'vitest';
import { type Okey101State, okey101Engine } from '#rules/tablegames/okey/okey101Rules.ts';
import { okeyEngine } from '#rules/tablegames/okey/okeyRules.ts';
import { tiles, written } from '#rules/tablegames/okey/okeyTiles.fixture.ts';
import { finishingTiles, layOnMeldMove, okeyMoveError } from './okeyMoves.ts';
import { checkOkeyOpening } from './rack/okeyOpening.ts';

/** Red fives are wild, and the fake jokers count as red fives. */
const joker = { color: 0, number: 5 };
/**
 * The tests count on this deal leaving seat 0 on turn in the discard phase.
 */
const START = { seed: 3, players: 4 };

/**
 * Replaces only the hand of seat 0; the others keep their dealt tiles. Any meld on the table marks
 * every seat as opened.
 */
function playing(hand: string, melds: readonly string[] = []): Okey101State {
  const state = okey101Engine.init(START);
  return {
    ...state,
    joker,
    hands: state.hands.with(0, tiles(hand)),
    table: melds.map(tiles),
    opened: state.opened.map(() => melds.length > 0),
  };
}

test('explains why a move is not allowed', () => {
  const state = { ...okeyEngine.init(START), phase: 'draw' as const };
  const discard = { type: 'discard', tile: state.hands[0]?.[0] ?? 0 } as const;
  // A spectator is refused before the rules are asked. The other two refusals come from the
  // engine: seat 0 is on turn but hasn't drawn, and seat 1 isn't on turn.
  const errors = [null, 0, 1].map(seat => okeyMoveError({ game: 'okey', state }, seat, discard));
  expect(errors).toEqual(['Spectating', 'must draw first', 'not your turn']);
  expect(okeyMoveError({ game: 'okey', state }, 0, { type: 'draw', from: 'pile' })).toBeNull();
});

test('finds the tiles that can end a game of Okey', () => {
  const state = okeyEngine.init(START);
  // Without b13, the other 14 tiles form melds: r5 is wild and extends the run k9 to k12.
  const hand = tiles('b1 b2 b3 r8 y8 k8 y1 y2 y3 k9 k10 k11 k12 r5 b13');
  const ready = { ...state, joker, hands: state.hands.with(0, hand) };
  expect(written(finishingTiles(ready, 0))).toBe('b13');
  expect(finishingTiles({ ...ready, phase: 'draw' }, 0)).toEqual([]);
  expect(finishingTiles(ready, 1)).toEqual([]);
});

// Each run from 10 to 13 is worth 46, and a pair adds no points. In the last row the wild r5 can't
// follow 13, so it goes in front as a 9: 55 + 46 = 101.
test.each([
  ['r10 r11 r12 r13', 'y10 y11 y12 y13', '92 points', 'opening needs 101 points, got 92'],
  ['r10 r11 r12 r13', 'k1 k1', '46 points', 'Lay either melds or pairs, not both'],
  ['r10 r11 r12 r13', 'k1 b8', '46 points', 'A staged meld is not valid'],
  ['r10 r12 r5 r13 r11', 'y10 y11 y12 y13', '101 points', null],
])(
  'counts the points of the melds %s and %s, and checks whether they can be played',
  (one, other, points, reason) => {
    const staged = [one, other].map(tiles);
    // The extra b3 isn't staged, so the opening doesn't empty the hand.
    const state = playing(`${one} ${other} b3`);
    const opening = checkOkeyOpening(state, 0, staged);
    expect([`${opening.points} points`, opening.reason]).toEqual([points, reason]);
    expect(opening.move === null).toBe(reason !== null);
    expect(checkOkeyOpening(state, 0, []).reason).toBe('Stage some tiles');
  },
);

test('adds a tile where it was dropped, or else wherever it fits', () => {
  const state = playing('b2 b6 r5 b9 k1', ['b3 b4 b5', 'b8 joker b10']);
  const [b2 = 0, b6 = 0, , b9 = 0, k1 = 0] = state.hands[0] ?? [];
  const at = (meld: number, tile: number, target?: number) =>
    layOnMeldMove(state, { seat: 0, meld, tile }, target);
  // Without a target the end is tried first; b2 doesn't fit after b5, so the start is used.
  expect(at(0, b2)).toMatchObject({ type: 'addToMeld', position: 'start' });
  // Dropping on the first tile prefers the start, but b6 fits only at the end.
  expect(at(0, b6, state.table[0]?.[0])).toMatchObject({ type: 'addToMeld', position: 'end' });
  expect(at(0, k1)).toBeNull();
  // A fake joker only counts as a red five, never as the nine in between.
  expect(at(1, b9, state.table[1]?.[1])).toBeNull();
  // Here a real red five stands for the nine, so dropping b9 on it takes the wild tile in
  // exchange.
  const withWild = { ...state, table: [tiles('b8 r5 b10')] };
  expect(layOnMeldMove(withWild, { seat: 0, meld: 0, tile: b9 }, withWild.table[0]?.[1])).toEqual({
    type: 'swapJoker',
    meld: 0,
    jokerTile: tiles('r5')[0],
    withTile: b9,
  });
});
