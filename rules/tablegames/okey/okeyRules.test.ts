/*
 * Plays four-player Okey through the engine's functions, up to both ways a game can end. The tests
 * share one fixed deal whose okey is replaced by red 5. The engine returns new states instead of
 * changing old ones, so a test can try an illegal move first and then go on from the same state.
 */
import { expect, test } from 'vitest';
import { isWinningOkeyHand, type OkeyState, okeyEngine } from './okeyRules.ts';
import { tiles } from './okeyTiles.fixture.ts';

/** Red 5 is wild. */
const OKEY = { color: 0, number: 5 };
/**
 * Overrides the okey that follows from the dealt indicator, so that written hands can use r5 as
 * the wild tile.
 */
const START: OkeyState = { ...okeyEngine.init({ seed: 3, players: 4 }), joker: OKEY };

/**
 * Gives seat 0 this hand and leaves the other hands and the pile as dealt, so the same id can
 * occur twice on this table.
 */
function withHand(hand: string): OkeyState {
  return { ...START, hands: START.hands.with(0, tiles(hand)) };
}

test.each([
  ['melds', 'r1 r2 r3 r4 y7 b7 k7 b9 b10 b11 b12 k1 k2 k3', true],
  ['melds with both wild tiles', 'r1 r2 r5 r4 y7 b7 r5 b9 b10 b11 b12 k1 k2 k3', true],
  ['seven pairs', 'r1 r1 y3 y3 b9 b9 k2 k2 k13 k13 joker joker y8 y8', true],
  ['six pairs, a tile and a wild one', 'r1 r1 y3 y3 b9 b9 k2 k2 k13 k13 y11 y11 y8 r5', true],
  ['five pairs and four tiles', 'r1 r1 y3 y3 b9 b9 k2 k2 k13 k13 y11 b1 y8 r7', false],
  ['a wild tile left over', 'r1 y1 b1 k1 r7 y7 b7 k7 r9 y9 b9 k9 r5 b13', false],
  ['fewer tiles', 'r1 r2 r3', false],
])('a hand of %s (%s) wins: %s', (_, hand, wins) => {
  expect(isWinningOkeyHand(tiles(hand), OKEY)).toBe(wins);
});

test('the first player starts with a discard, and the next one can take it', () => {
  const [tile = 0] = START.hands[0] ?? [];
  expect(START.hands.map(hand => hand.length)).toEqual([15, 14, 14, 14]);
  expect(() => okeyEngine.apply(START, 0, { type: 'draw', from: 'pile' })).toThrow(
    'Illegal move: must discard',
  );

  const second = okeyEngine.apply(START, 0, { type: 'discard', tile });
  expect(okeyEngine.legalMoves(second)).toEqual([
    { type: 'draw', from: 'pile' },
    { type: 'draw', from: 'discard' },
  ]);
  expect(() => okeyEngine.apply(second, 1, { type: 'discard', tile })).toThrow(
    'Illegal move: must draw first',
  );

  const third = okeyEngine.apply(second, 1, { type: 'draw', from: 'discard' });
  expect(third.hands[1]?.at(-1)).toBe(tile);
  expect(third.discards).toEqual([[], [], [], []]);
  expect(() => okeyEngine.apply(third, 1, { type: 'discard', tile: 106 })).toThrow(
    'Illegal move: tile 106 not in hand',
  );
});

test('a player wins by laying down the one tile that is not part of a meld', () => {
  const state = withHand('r1 r2 r3 r4 y7 b7 k7 b9 b10 b11 b12 k1 k2 k3 y13');
  const [spare = 0, needed = 0] = tiles('y13 r2');
  // The fifteen discards come first in the list, so the slice leaves just the finishing moves.
  // Without r2, the rest would include y13 and no wild tile, so it can't be split.
  expect(okeyEngine.legalMoves(state).slice(15)).toEqual([{ type: 'finish', tile: spare }]);
  expect(() => okeyEngine.apply(state, 0, { type: 'finish', tile: needed })).toThrow(
    'Illegal move: hand does not finish',
  );

  const won = okeyEngine.apply(state, 0, { type: 'finish', tile: spare });
  expect(won.result).toEqual({ kind: 'win', winner: 0, reason: 'finished' });
  expect(okeyEngine.turn(won)).toBeNull();
  expect(okeyEngine.legalMoves(won)).toEqual([]);
  expect(() => okeyEngine.apply(won, 0, { type: 'discard', tile: needed })).toThrow(
    'Illegal move: game over',
  );
});

test('the game is a draw if all turns time out until the pile is empty', () => {
  let state = START;
  // A drawn tile goes to the end of the hand and is discarded again at once, so each turn after
  // the first takes one tile off the pile.
  while (!state.result) state = okeyEngine.apply(state, state.turn, okeyEngine.timeoutMove(state));
  expect(state.result).toEqual({ kind: 'draw', reason: 'draw pile exhausted' });
  // At the end, 56 tiles in the hands, 49 discards and the indicator make 106.
  const onTable = [...state.hands, ...state.discards, [state.indicator]].flat();
  expect(onTable.sort((a, b) => a - b)).toEqual(Array.from({ length: 106 }, (_, id) => id));
});

test('players see their own hand, and only the number of tiles in the other hands', () => {
  const view = okeyEngine.view(START, 2);
  expect(view.hands[2]).toEqual(START.hands[2]);
  expect(view.hands[0]).toEqual(new Array(15).fill(-1));
  expect(view.pile).toEqual(new Array(48).fill(-1));
  // It is seat 0's turn, so seat 2 sees fifteen hidden tiles there. Each is listed as a discard,
  // but none as a finish.
  expect(okeyEngine.legalMoves(view)).toHaveLength(15);
});
