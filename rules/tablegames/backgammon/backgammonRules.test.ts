/*
 * Plays backgammon positions through the engine and compares the legal moves, turn changes and
 * results. Most positions are built by hand from a few checkers, then read as short "from-to"
 * strings or advanced by applying moves. They share the seed and roll count of one started game,
 * so the dice that follow a finished turn are predictable.
 */
import { expect, test } from 'vitest';
import { type BackgammonState, backgammonEngine, backgammonMovesFrom } from './backgammonRules.ts';

const start = backgammonEngine.init({ seed: 2024, players: 2 });

/** Point → number of checkers. Negative for player 1. */
type Checkers = Readonly<Record<number, number>>;

/** Returns a game where player 0 is to move with these dice. Checkers that are missing on the board were borne off. */
function game(checkers: Checkers, dice: readonly number[], bar: readonly number[] = [0, 0]): BackgammonState {
  const points = Array.from({ length: 24 }, (_, point) => checkers[point] ?? 0);
  // Whatever is neither on the board nor on the bar counts as borne off. With { 0: 1, 12: -15 },
  // player 0 has 14 off and player 1 has none.
  const off = [1, -1].map((sign, player) =>
    points.reduce((left, count) => left - Math.max(0, sign * count), 15 - (bar[player] ?? 0)),
  );
  return { ...start, points, bar, off, dice, roll: dice };
}

/**
 * This order, the bar first and then rising points, is also the order of the expected move lists.
 */
const STARTS = ['bar' as const, ...Array.from({ length: 24 }, (_, point) => point)];

const movesOf = (state: BackgammonState) =>
  STARTS.flatMap(from => backgammonMovesFrom(state, from)).map(({ from, to }) => `${from}-${to}`);

test('player 0 has the first roll, which is on the table from the start', () => {
  expect(start).toMatchObject({ turn: 0, dice: [4, 6], roll: [4, 6], rolls: 1, passed: [] });
  expect(movesOf(start)).toEqual(['5-1', '7-3', '7-1', '12-8', '12-6', '23-19', '23-17']);
});

// In the first case, 12-6 and 12-11 each leave the other die blocked by the two checkers on point
// 5, so the larger die must be played. In the third, only 12-10 leads to a second move, 10-4.
test.each([
  ['only the larger die when either can be used, but not both', { 12: 1, 5: -2 }, [6, 1], ['12-6']],
  ['the smaller die when the larger is blocked', { 12: 1, 6: -2, 5: -2 }, [6, 1], ['12-11']],
  ['only the start that uses both dice', { 12: 1, 7: 1, 6: -2, 1: -2 }, [6, 2], ['12-10']],
  ['bearing off from the farthest point with a larger die', { 4: 1, 2: 1 }, [6, 6, 6, 6], ['4-off']],
  ['no bearing off nearer checkers with a larger die', { 5: 1, 2: 1 }, [4], ['5-1']],
  ['no bearing off with a checker outside home', { 6: 1, 2: 1 }, [3], ['6-3']],
])('backgammon allows %s', (_, checkers, dice, moves) => {
  expect(movesOf(game(checkers, dice))).toEqual(moves);
});

test('a checker on the bar has to enter before anything else moves', () => {
  // The 4 would enter on point 20, which two checkers block. The 2 enters on point 22 and hits the
  // single checker there.
  const state = game({ 12: 1, 20: -2, 22: -1 }, [4, 2], [1, 0]);
  expect(movesOf(state)).toEqual(['bar-22']);
  expect(backgammonMovesFrom(state, 12)).toEqual([]);
  const entered = backgammonEngine.apply(state, 0, { from: 'bar', to: 22 });
  expect(entered).toMatchObject({ bar: [0, 1], dice: [4], turn: 0 });
  expect(entered.points[22]).toBe(1);
  expect(movesOf(entered)).toEqual(['12-8', '22-18']);
});

test('a double is four moves, then the other player rolls', () => {
  let state = game({ 23: 2, 0: -2 }, [1, 1, 1, 1]);
  for (const [from, to] of [
    [23, 22],
    [22, 21],
    [21, 20],
  ]) {
    state = backgammonEngine.apply(state, 0, { from, to });
    expect(state.turn).toBe(0);
  }
  expect(backgammonEngine.apply(state, 0, { from: 20, to: 19 })).toMatchObject({
    turn: 1,
    rolls: 2,
    passed: [],
  });
});

test('skips a player who is shut out on the bar, and shows what they rolled', () => {
  // Player 1 enters on points 0 to 5, one for each value of a die, and player 0 holds them all.
  // Player 1's roll is therefore passed and player 0 rolls again, which takes the count from 1 to
  // 3.
  const shutOut = game({ 0: 2, 1: 2, 2: 2, 3: 2, 4: 2, 5: 2, 12: 1 }, [1], [0, 1]);
  const state = backgammonEngine.apply(shutOut, 0, { from: 12, to: 11 });
  expect(state).toMatchObject({ turn: 0, rolls: 3, passed: [{ seat: 1, dice: [4, 6] }], dice: [2, 2, 2, 2] });
});

test.each([
  ['single game (1 point)', { 0: 1, 12: -14 }, [0, 0]],
  ['gammon (2 points)', { 0: 1, 12: -15 }, [0, 0]],
  ['backgammon (3 points)', { 0: 1, 5: -1, 12: -14 }, [0, 0]],
  ['backgammon (3 points)', { 0: 1, 12: -14 }, [0, 1]],
])('bearing off the last checker ends the game immediately: %s', (reason, checkers, bar) => {
  // One die is still unplayed after this move, but the win clears the dice instead of continuing
  // the turn.
  const over = backgammonEngine.apply(game(checkers, [6, 1], bar), 0, { from: 0, to: 'off' });
  expect(backgammonEngine.result(over)).toEqual({ kind: 'win', winner: 0, reason });
  expect(over).toMatchObject({ turn: null, dice: [] });
});
