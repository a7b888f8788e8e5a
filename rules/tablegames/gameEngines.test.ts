/*
 * Runs one set of tests against every registered engine: a random game must replay to an equal
 * state, and input that isn't a legal move must be refused with the expected kind of error.
 * `playAtRandom` drives an engine through `turn`, `legalMoves` and `apply`, and its log then feeds
 * a `TableReplica`, which has to reach the same state. States are deep-frozen along the way, so a
 * rule that changes its input throws. The last test covers lookups of unknown ids.
 */
import { describe, expect, test } from 'vitest';
import type { TableMoveEntry, TableSnapshot } from '#contract/places/tableGames.ts';
import type { GameEngine } from './gameEngine.ts';
import { engineFor, GAME_ENGINES, gameTitle } from './gameEngines.ts';
import { seededRandom } from './seededRandom.ts';
import { TableReplica } from './tableReplica.ts';

/** Freezes a value and everything in it, so that any change throws. */
function frozen<T>(value: T): T {
  // Parts that a new state shares with an earlier one are already frozen, so they are skipped and
  // only new values are walked.
  if (typeof value === 'object' && value !== null && !Object.isFrozen(value)) {
    Object.freeze(value);
    Object.values(value).forEach(frozen);
  }
  return value;
}

/** Plays up to 200 random moves. The states are frozen, so an engine that changes one fails. */
function playAtRandom(engine: GameEngine, seed: number, players: number) {
  const random = seededRandom(seed);
  const moves: TableMoveEntry[] = [];
  let state = frozen(engine.init({ seed, players }));
  for (let seat = engine.turn(state); seat !== null && moves.length < 200; seat = engine.turn(state)) {
    const legal = engine.legalMoves(state);
    // With no legal moves the index is 0, which gives `undefined` and is reported as a stuck
    // engine.
    const move = legal[Math.floor(random() * legal.length)];
    if (!move) throw new Error(`${engine.title} is stuck`);
    state = frozen(engine.apply(state, seat, move));
    // `index` is the length before the push, so the log counts from 0 without gaps. `nextSeat` is
    // read after the move, and is null if that move ended the game.
    moves.push({ index: moves.length, seat, move, nextSeat: engine.turn(state) });
  }
  return { state, moves };
}

const ENGINES: readonly GameEngine[] = Object.values(GAME_ENGINES);

/**
 * Each entry is tried on every engine in its first two states, so a new one must be illegal in all
 * of them.
 */
const BAD_MOVES: readonly unknown[] = [
  null,
  undefined,
  Number.NaN,
  7,
  'e2e4',
  [],
  [12, 28],
  {},
  { from: 12 },
  { from: '12', to: '28' },
  { from: [12], to: [28] },
  { from: Number.NaN, to: Number.POSITIVE_INFINITY },
  { from: -1, to: 1e308 },
  { from: 'bar', to: 'off' },
  { path: null },
  { path: '4033' },
  { path: { length: 2 } },
  { path: [1e308, Number.NaN] },
  { type: 'draw' },
  { type: 'draw', from: 'sleeve' },
  { type: 'discard' },
  { type: 'discard', tile: Number.NaN },
  { type: 'discard', tile: [3] },
  { type: 'finish', tile: 1e308 },
  { type: 'openMelds' },
  { type: 'openMelds', melds: 'all' },
  { type: 'openMelds', melds: [null, 5, {}] },
  { type: 'openMelds', melds: [[null, '1', 1e308]] },
  { type: 'addToMeld', meld: -1, tile: null },
  { type: 'swapJoker', meld: {}, jokerTile: 104 },
];

describe.each(ENGINES)('$title', engine => {
  const [players = 0] = engine.playerCounts;

  test('a replica built from the seed and the log has the same state', () => {
    // As signed 32-bit integers, the two large seeds would turn negative, so a replica that
    // handled them differently would deal another game.
    for (const seed of [1, 2 ** 31 + 7, 2 ** 32 - 1]) {
      const { state, moves } = playAtRandom(engine, seed, players);
      const sent: TableSnapshot = JSON.parse(
        JSON.stringify({ game: engine.id, status: 'playing', seed, players, moves }),
      );
      const replica = new TableReplica(sent, 'someone');
      expect(replica).toMatchObject({ desynced: false, applied: moves.length });
      expect(replica.state).toEqual(state);
    }
  });

  test('rejects huge and deeply nested moves with a short error', () => {
    const state = engine.init({ seed: 5, players });
    // The nesting and length would show in the message if an engine echoed its input. The pattern
    // allows 60 characters after the prefix.
    const deep = JSON.parse(`${'['.repeat(5000)}${']'.repeat(5000)}`);
    const long = new Array(100_000).fill([]);
    const moves = [deep, long, { from: deep, to: 'x'.repeat(10_000) }, { path: long }];
    for (const move of [...moves, { type: 'openMelds', melds: long }, { type: 'discard', tile: deep }]) {
      expect(() => engine.apply(state, engine.turn(state) ?? 0, move)).toThrow(/^Illegal move: .{0,60}$/);
    }
  });

  test('rejects everything that is not a legal move, without changing the state', () => {
    const start = frozen(engine.init({ seed: 5, players }));
    const seat = engine.turn(start) ?? 0;
    const [first] = engine.legalMoves(start);
    const second = frozen(engine.apply(start, seat, first));
    for (const state of [start, second]) {
      for (const move of BAD_MOVES) {
        // The second argument of `expect` names the failing move. `NaN` and infinity appear as
        // null there.
        expect(() => engine.apply(state, engine.turn(state) ?? 0, move), JSON.stringify(move)).toThrow(
          /^Illegal move: /,
        );
      }
    }
    // `first` is legal, so only the seat can be the reason for the refusal.
    for (const other of [(seat + 1) % players, -1, Number.NaN]) {
      expect(() => engine.apply(start, other, first)).toThrow('Illegal move: not your turn');
    }
  });
});

test('an unknown game has no engine, and its title is "Game"', () => {
  // 'constructor' would find an inherited property if the id were used as an object key.
  expect(['poker', 'constructor', null].map(engineFor)).toEqual([null, null, null]);
  expect(['okey101', 'poker', null].map(gameTitle)).toEqual(['101 Okey', 'Game', 'Game']);
});
