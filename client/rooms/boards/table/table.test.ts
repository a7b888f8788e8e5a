/*
 * Checks the table's logic without rendering: overdue turns, the visible game, turn keys, sound
 * cues and result titles. Each test builds a snapshot with tableOf, wraps it in a replica as seen
 * by one user, and passes the time in as a number, so nothing waits on a real clock.
 */
import { expect, test } from 'vitest';
import type { GameId, GameResult, TableSnapshot } from '#contract/places/tableGames.ts';
import { TableReplica } from '#rules/tablegames/tableReplica.ts';
import { getWinner, tableResultTitle } from '../panel/tableResultTitle.ts';
import { findOverdueTurn, getTurnKey } from './overdueTurn.ts';
import { getTableCues, getTableSoundState } from './tableCues.ts';
import { getVisibleGame } from './useSeatedTable.ts';

const NOON = Date.parse('2030-01-01T12:00:00Z');
const USERS = ['ann', 'bob', 'cem', 'dee'];

/**
 * Games whose id starts with okey get four players and the others two, with users and seats cut to
 * match. `change` is spread last, so it overrides any default.
 */
function tableOf(game: GameId, change: Partial<TableSnapshot> = {}): TableSnapshot {
  const players = game.startsWith('okey') ? 4 : 2;
  return {
    tableId: 0,
    revision: 1,
    serverTime: new Date(NOON).toISOString(),
    game,
    seed: 7,
    status: 'playing',
    players,
    playerUserIds: USERS.slice(0, players),
    playerSeats: [6, 7, 8, 9].slice(0, players),
    moves: [],
    nextSeat: 0,
    turnStartedAt: new Date(NOON).toISOString(),
    moveSeconds: 30,
    result: null,
    ranked: false,
    ...change,
  };
}
/**
 * The user id decides the point of view: ann is player 0, bob is player 1, and a name that isn't
 * in USERS is a spectator.
 */
const seenBy = (userId: string, ...table: Parameters<typeof tableOf>) =>
  new TableReplica(tableOf(...table), userId);

/**
 * The exact deadline of the first turn: it starts at NOON and lasts moveSeconds, 30.
 */
const LATE = NOON + 30_000;

// The cases sit on both sides of each limit. Ann, whose turn it is, does nothing 1 ms before the
// deadline and acts at the deadline itself; other clients wait 4,000 ms more before they claim. In
// chess no move is made for her, so she resigns.
test.each([
  ['ann', 'chess', LATE - 1, null],
  ['ann', 'chess', LATE, { act: 'resign' }],
  ['ann', 'backgammon', LATE, { act: 'move', move: { from: expect.anything(), to: expect.anything() } }],
  ['ann', 'okey', LATE, { act: 'move', move: { type: 'discard', tile: expect.any(Number) } }],
  ['bob', 'chess', LATE + 3_999, null],
  ['bob', 'chess', LATE + 4_000, { act: 'claim', applied: 0 }],
  ['a spectator', 'chess', LATE + 4_000, { act: 'claim', applied: 0 }],
] as const)('chooses what the client of %s does about Ann’s turn in %s', (userId, game, now, overdue) => {
  expect(findOverdueTurn(seenBy(userId, game), now)).toEqual(overdue);
});

test('a finished table shows its last game, and a table that was closed before a game started shows none', () => {
  // Both tables are finished; only the empty list of users marks the one where no game started.
  const finished = { status: 'finished', nextSeat: null } as const;
  expect(getVisibleGame(seenBy('ann', 'okey', { ...finished, playerUserIds: [] }))).toBeNull();
  expect(getVisibleGame(seenBy('ann', 'okey', finished))).toMatchObject({ game: 'okey' });
});

test('the first turns of a game and its rematch have different keys', () => {
  expect(getTurnKey(seenBy('ann', 'chess'))).not.toBe(getTurnKey(seenBy('ann', 'chess', { seed: 8 })));
});

test('a move, a capture, and the start and end of a game have different sounds', () => {
  const replica = seenBy('bob', 'chess');
  let before = getTableSoundState(replica);
  // Compares with the state at the previous call and then moves `before` on, so each call covers
  // what has happened since the last one.
  const cues = () => {
    const now = getTableSoundState(replica);
    const soundCues = getTableCues(before, now);
    before = now;
    return soundCues;
  };
  // Even indexes are moves of player 0 and odd ones of player 1, so the calls must count up from 0
  // without gaps.
  const play = (index: number, from: number, to: number) =>
    replica.receive({
      tableId: 0,
      index,
      seat: index % 2,
      move: { from, to },
      nextSeat: 1 - (index % 2),
      serverTime: new Date(NOON).toISOString(),
      outcome: null,
    });
  expect(cues()).toEqual({});
  play(0, 12, 28);
  expect(cues()).toEqual({ now: 'move' });
  // Puts a piece on square 35, which the next move takes. No cues are read in between, so the
  // capture is found across two moves.
  play(1, 51, 35);
  play(2, 28, 35);
  expect(cues()).toEqual({ now: 'capture' });
  // Leaves `before` as it was, so all three results are compared with the same running game. The
  // replica belongs to bob, player 1, so winner 1 sounds like a win and winner 0 like a loss.
  const end = (result: GameResult) => {
    replica.table = { ...replica.table, status: 'finished', result };
    return getTableCues(before, getTableSoundState(replica));
  };
  expect(end({ kind: 'win', winner: 1, reason: 'checkmate' })).toEqual({ later: 'win' });
  expect(end({ kind: 'win', winner: 0, reason: 'checkmate' })).toEqual({ later: 'lose' });
  expect(end({ kind: 'abandoned', loser: 0, reason: 'Resigned' })).toEqual({ later: 'end' });
  // The replica is finished by now, and the new seed makes this a different game at the same
  // table.
  const rematch = getTableSoundState(seenBy('bob', 'chess', { seed: 8 }));
  expect(getTableCues(getTableSoundState(replica), rematch)).toEqual({ now: 'start' });
});

test.each<[GameResult | null, string | undefined, string | undefined]>([
  [null, undefined, undefined],
  [
    { kind: 'win', winner: 1, reason: 'checkmate' },
    'bob won by checkmate',
    'Set up the table again for a rematch',
  ],
  [{ kind: 'draw', reason: 'stalemate' }, 'Draw', 'stalemate'],
  [{ kind: 'ranking', order: [2, 0, 1, 3], reason: 'finished' }, 'cem won', 'finished'],
  [{ kind: 'abandoned', loser: 0, reason: 'Resigned' }, 'ann left the game', 'Resigned'],
  [{ kind: 'abandoned', loser: null, reason: '' }, 'The table was closed', 'Nobody started the game'],
])('describes how a game ended: %j', (result, title, detail) => {
  // Names come from USERS by index, so a ranking that begins with 2 is won by cem. Without a
  // result the headline is null, and both lines are undefined.
  const headline = tableResultTitle(result, player => USERS[player] ?? '');
  expect([headline?.title, headline?.detail]).toEqual([title, detail]);
});

test.each([
  ['the other player', 2, 0, 1],
  ['nobody at a table of four', 4, 0, undefined],
  ['nobody if the table was closed', 2, null, undefined],
] as const)('if a player leaves, the winner is %s', (_, playerCount, loser, winner) => {
  // With two players the winner is 1 - loser; with four, or with no loser, nobody can be named.
  expect(getWinner({ kind: 'abandoned', loser, reason: 'Resigned' }, playerCount)).toBe(winner);
});
