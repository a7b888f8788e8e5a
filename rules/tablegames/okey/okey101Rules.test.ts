/*
 * Tests the rules of 101 Okey by applying moves to tables built by hand, from opening to the final
 * ranking. `tableWith` puts a chosen hand and melds into a dealt start state, `lay` plays an
 * `openMelds` move on it, and `written` turns the resulting tiles back into text. The other
 * players keep their dealt hands unless a test replaces them.
 */
import { describe, expect, test } from 'vitest';
import { type Okey101State, okey101Engine } from './okey101Rules.ts';
import { tiles, written } from './okeyTiles.fixture.ts';

/** Red 5 is wild, and the fake jokers are red fives. */
const OKEY = { color: 0, number: 5 };
/**
 * Fixing the joker keeps the expected points independent of what the seed deals. The game starts
 * in the `play` phase, so these moves need no draw first.
 */
const START: Okey101State = { ...okey101Engine.init({ seed: 3, players: 4 }), joker: OKEY };
/**
 * The two copies of red 5. A meld written with one `r5` holds the first, so `OTHER_WILD` is a real
 * joker that isn't in that meld.
 */
const [WILD = 0, OTHER_WILD = 0] = tiles('r5 r5');

/** Returns a table where it is the first player's turn, with this hand. `opened` applies to all players. */
function tableWith(hand: string, { melds = [], opened = true }: { melds?: string[]; opened?: boolean } = {}) {
  return {
    ...START,
    hands: START.hands.with(0, tiles(hand)),
    table: melds.map(tiles),
    opened: START.opened.map(() => opened),
  };
}

function lay(state: Okey101State, melds: readonly string[]): Okey101State {
  return okey101Engine.apply(state, 0, { type: 'openMelds', melds: melds.map(tiles) });
}

describe('opening', () => {
  const hand = 'r10 r11 r12 r13 y10 y11 y12 y13 b3 b4 b5 r8 y8 b8 r1 r1 y2 y2 b7 b7 k9 k9 k1 r5 k6';
  const state = tableWith(hand, { opened: false });
  // Each run is worth 10 + 11 + 12 + 13 = 46, so the two give 92, which is too few. The blue run
  // adds 3 + 4 + 5 = 12 and brings the total to 104.
  const tens = ['r10 r11 r12 r13', 'y10 y11 y12 y13'];
  // One pair short of five. The wild `r5` can complete a pair with `k1`, but `k6` can't.
  const pairs = ['r1 r1', 'y2 y2', 'b7 b7', 'k9 k9'];

  test.each([
    ['104 points', [...tens, 'b3 b4 b5']],
    ['five pairs', [...pairs, 'k1 r5']],
  ])('players can open with %s', (_, melds) => {
    const opened = lay(state, melds);
    expect(opened.table.map(written)).toEqual(melds);
    // Laying melds doesn't end the turn, and only the player who opened is marked as open.
    expect(opened).toMatchObject({ opened: [true, false, false, false], turn: 0, phase: 'play' });
    expect(opened.hands[0]).toHaveLength(tiles(hand).length - melds.flatMap(tiles).length);
  });

  // One pair among longer melds is judged as a meld, so it fails even though the others reach 104
  // points. Tiles are taken from the hand before melds are checked, so `y1 y2 y3` is refused for
  // its first missing tile, `y1`, which has number 13.
  test.each([
    ['opening needs 101 points, got 92', tens],
    ['need 5 pairs to open', pairs],
    ['invalid pair', [...pairs, 'k1 k6']],
    ['invalid meld', [...tens, 'b3 b4 b5', 'r1 r1']],
    ['invalid meld', [...tens, 'r8 y8 k6']],
    ['tile 13 not in hand', ['y1 y2 y3']],
    ['no melds', []],
  ])('refuses to open: %s', (reason, melds) => {
    expect(() => lay(state, melds)).toThrow(`Illegal move: ${reason}`);
  });

  test('players have to open before they can add to melds or take jokers', () => {
    for (const type of ['addToMeld', 'swapJoker']) {
      // The table has no melds here, so this also shows that `opened` is checked before the meld
      // is looked up.
      expect(() => okey101Engine.apply(state, 0, { type, meld: 0 })).toThrow('Illegal move: open first');
    }
  });
});

describe('after opening', () => {
  test('players can lay a single meld or pair, but never their last tile', () => {
    const state = tableWith('b3 b4 b5 k9 k9 y1');
    // Once open, a run worth 12 and then a single pair are enough, because the targets of 101
    // points and five pairs no longer apply.
    expect(lay(lay(state, ['b3 b4 b5']), ['k9 k9']).hands[0]).toEqual(tiles('y1'));
    expect(() => lay(tableWith('b3 b4 b5'), ['b3 b4 b5'])).toThrow(
      'Illegal move: must keep a tile to discard',
    );
  });

  test('players can add a tile at either end of a meld, if it fits', () => {
    const state = tableWith('b2 b6 k1', { melds: ['b3 b4 b5', 'k9 k9'] });
    const [below = 0, above = 0] = tiles('b2 b6');
    const add = (from: Okey101State, tile: unknown, position: string, meld: unknown = 0) =>
      okey101Engine.apply(from, 0, { type: 'addToMeld', meld, tile, position });

    expect(add(add(state, below, 'start'), above, 'end').table[0]).toEqual(tiles('b2 b3 b4 b5 b6'));
    // Tiles are read in their order on the table, so 3, 4, 5, 2 is not a run.
    expect(() => add(state, below, 'end')).toThrow('Illegal move: tile does not fit');
    expect(() => add(state, [below], 'start')).toThrow('Illegal move: tile object not in hand');
    // Meld 1 is a pair, which can't be changed, and 2 is past the end. The string '0' would index
    // the first meld if the type weren't checked.
    for (const meld of [1, 2, -1, 0.5, Number.NaN, '0', null]) {
      expect(() => add(state, below, 'start', meld)).toThrow('Illegal move: no such meld');
    }
  });

  // A swap must keep the kind and points of the meld. In the group of nines, red and blue are both
  // missing, so blue 9 fits and the meld stays worth 27. The fake joker, tile 104, counts as red
  // 5, so a real red 5 can replace it although that tile is wild.
  test.each([
    ['the tile a wild one stands for', 'b3 r5 b5', WILD, 'b4', 'b3 b4 b5'],
    ['any missing colour of a group', 'k9 y9 r5', WILD, 'b9', 'k9 y9 b9'],
    ['a wild tile for a fake joker', 'r4 joker r6', 104, 'r5', 'r4 r5 r6'],
  ])('the joker can be exchanged for %s', (_, meld, jokerTile, withTile, swapped) => {
    const state = tableWith(`${withTile} k1`, { melds: [meld] });
    const next = okey101Engine.apply(state, 0, {
      type: 'swapJoker',
      meld: 0,
      jokerTile,
      withTile: tiles(withTile)[0],
    });
    expect(next.table.map(written)).toEqual([swapped]);
    expect(next.hands[0]).toEqual([...tiles('k1'), jokerTile]);
  });

  // Blue 6 fails because 3, 4, 6 is no meld at all. The last three cases name a joker from
  // elsewhere, an ordinary tile of the meld, and no tile.
  test.each([
    ['tile is not what the joker represents', 'b3 b4 r5', WILD, 'b6'],
    // With the yellow 2, the run of 1, 2 and 3 would become a group of twos, which is also worth 6.
    ['tile is not what the joker represents', 'r5 b2 r5', WILD, 'y2'],
    ['not a joker in that meld', 'b3 b4 r5', OTHER_WILD, 'b5'],
    ['not a joker in that meld', 'b3 b4 b5', tiles('b5')[0], 'b5'],
    ['not a joker in that meld', 'b3 b4 r5', null, 'b5'],
  ])('does not exchange a joker: %s in %s', (reason, meld, jokerTile, withTile) => {
    const state = tableWith(`${withTile} k1`, { melds: [meld] });
    const move = { type: 'swapJoker', meld: 0, jokerTile, withTile: tiles(withTile)[0] };
    expect(() => okey101Engine.apply(state, 0, move)).toThrow(`Illegal move: ${reason}`);
  });
});

describe('the end', () => {
  test('the game ends when a player discards their last tile, and the tiles of the others count against them', () => {
    const state: Okey101State = {
      ...tableWith('k1'),
      hands: [tiles('k1'), tiles('b10 r5'), tiles('joker y2'), tiles('b3 b4')],
      opened: [true, true, true, false],
    };
    const [tile = 0] = tiles('k1');
    const ended = okey101Engine.apply(state, 0, { type: 'discard', tile });
    // Player 1 holds 10 plus 30 for the wild tile. Player 2 holds 5 for the fake joker plus 2.
    // Player 3 never opened, so 3 + 4 gets another 101.
    expect(ended.penalties).toEqual([0, 40, 7, 108]);
    expect(ended.result).toEqual({ kind: 'ranking', order: [0, 2, 1, 3], reason: 'finished' });
    expect(okey101Engine.turn(ended)).toBeNull();

    // In the player's own view the other hands are hidden and count as 0, so the trial move yields
    // a ranking whose order may differ. Only its kind and reason are compared.
    const seen = okey101Engine.apply(okey101Engine.view(state, 0), 0, { type: 'discard', tile });
    expect(seen.result).toMatchObject({ kind: 'ranking', reason: 'finished' });
  });

  test('the game also ends when the pile is empty, and players with equal penalties keep their order', () => {
    let state = START;
    while (!state.result) state = okey101Engine.apply(state, state.turn, okey101Engine.timeoutMove(state));
    expect(state.result).toMatchObject({ kind: 'ranking', reason: 'draw pile exhausted' });

    const [tile = 0] = tiles('k1');
    const hands = [tiles('k1 k7'), tiles('b6'), tiles('y7'), tiles('r7')];
    const ended = okey101Engine.apply({ ...START, hands, pile: [] }, 0, { type: 'discard', tile });
    // Nobody has opened, so each gets 101 extra: 107 for player 1 and 108 for the others. The sort
    // is stable, which leaves 0, 2 and 3 in seat order.
    expect(ended.result).toMatchObject({ order: [1, 0, 2, 3] });
  });
});
