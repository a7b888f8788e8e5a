/*
 * Replays a chess snapshot with one logged move, then feeds a second move to the replica as an
 * event or has the user prepare it. The tests vary copies of two shared constants, so no case
 * affects the next. Receiving advances the state and the record together, while preparing only
 * calculates.
 */
import { describe, expect, test } from 'vitest';
import type { TableMovedEvent, TableSnapshot } from '#contract/places/tableGames.ts';
import { TableReplica } from './tableReplica.ts';

const ALICE = 'A11CE';
const BOB = 'b0b';

/** A game of chess after 1. e4. */
const TABLE: TableSnapshot = {
  tableId: 0,
  revision: 3,
  serverTime: '2025-01-01T12:00:05Z',
  game: 'chess',
  seed: 1,
  status: 'playing',
  players: 2,
  playerUserIds: [ALICE, BOB],
  playerSeats: [4, 5],
  moves: [{ index: 0, seat: 0, move: { from: 12, to: 28 }, nextSeat: 1 }],
  nextSeat: 1,
  turnStartedAt: '2025-01-01T12:00:00Z',
  moveSeconds: 30,
  result: null,
  ranked: false,
};

/**
 * Fits TABLE exactly: index 1 equals the one applied move, and seat 1 is to move.
 */
const REPLY: TableMovedEvent = {
  tableId: 0,
  index: 1,
  seat: 1,
  move: { from: 52, to: 36 },
  nextSeat: 0,
  serverTime: '2025-01-01T12:00:10Z',
  outcome: null,
};

test('an announced move advances the game and starts the next turn', () => {
  const replica = new TableReplica(TABLE, BOB);
  expect(replica).toMatchObject({ applied: 1, turn: 1, myTurn: true });
  // The turn's start plus 30 seconds; the snapshot's own serverTime plays no part.
  expect(replica.deadline()).toBe(Date.parse('2025-01-01T12:00:30Z'));

  expect(replica.receive(REPLY)).toBe('ok');
  expect(replica).toMatchObject({ applied: 2, turn: 0, myTurn: false });
  expect(replica.deadline()).toBe(Date.parse('2025-01-01T12:00:40Z'));
  // Replaying the extended log must give the same state as applying the move live.
  expect(new TableReplica(replica.table, BOB).state).toEqual(replica.state);

  // Index 1 is now below the applied count of 2, so the repeat returns before it reaches the log.
  expect(replica.receive(REPLY)).toBe('stale');
  expect(replica.table.moves).toHaveLength(2);
});

test('a move that ends the game finishes the table', () => {
  const outcome = { kind: 'win', winner: 1, reason: 'checkmate' } as const;
  const replica = new TableReplica(TABLE, ALICE);
  replica.receive({ ...REPLY, outcome });
  expect(replica).toMatchObject({ turn: null, result: outcome, table: { status: 'finished' } });
});

// Each fault throws at a different check. The last move is legal, but the engine gives the turn to
// 0, not 1. The count stays at 1 because it rises only after all checks.
test.each([
  ['a gap in the log', { index: 2 }],
  ['an illegal move', { move: { from: 52, to: 20 } }],
  ['another next player', { nextSeat: 1 }],
])('asks for the whole table after %s, and no longer follows the game', (_, fault) => {
  const replica = new TableReplica(TABLE, BOB);
  expect(replica.receive({ ...REPLY, ...fault })).toBe('resync');
  expect(replica).toMatchObject({ desynced: true, applied: 1, turn: null, myTurn: false });
  expect(replica.receive(REPLY)).toBe('resync');
  expect(() => replica.prepare(REPLY.move)).toThrow('It is not your turn.');
});

test('a snapshot that cannot be replayed is out of sync from the start', () => {
  const unknownGame: TableSnapshot = JSON.parse(JSON.stringify({ ...TABLE, game: 'poker' }));
  // The first entry must have index 0, so replaying this log throws inside the constructor, which
  // sets the flag.
  const gap = { ...TABLE, moves: TABLE.moves.map(entry => ({ ...entry, index: 1 })) };
  for (const table of [unknownGame, gap]) expect(new TableReplica(table, BOB).desynced).toBe(true);
});

test('a table that is waiting for players has no game yet', () => {
  const replica = new TableReplica({ ...TABLE, status: 'waiting', moves: [], turnStartedAt: null }, BOB);
  expect(replica).toMatchObject({ state: null, view: null, turn: null, result: null, desynced: false });
  expect(replica.deadline()).toBeNull();
  expect(replica.receive(REPLY)).toBe('resync');
});

describe('preparing a move', () => {
  test('preparing a move returns the data for the server, and keeps the state until the server announces the move', () => {
    const replica = new TableReplica(TABLE, BOB.toUpperCase());
    const before = replica.state;
    expect(replica.prepare(REPLY.move)).toEqual({
      expectedIndex: 1,
      move: REPLY.move,
      nextSeat: 0,
      outcome: null,
    });
    // Compares references: preparing must leave the very same state object in place.
    expect(replica.state).toBe(before);
    expect(() => replica.prepare({ from: 52, to: 20 })).toThrow('Illegal move: ');
  });

  test.each([
    ['the player who is not to move', ALICE],
    ['a spectator', 'eve'],
  ])('a move cannot be prepared by %s', (_, userId) => {
    expect(() => new TableReplica(TABLE, userId).prepare(REPLY.move)).toThrow('It is not your turn.');
  });
});
