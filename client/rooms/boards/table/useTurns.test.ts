// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { TableSnapshot } from '#contract/places/tableGames.ts';
import { type ActionTarget, useAction } from '#core/actions/useAction.ts';
import { renderHook } from '#core/testing/renderHook.ts';
import { TableReplica } from '#rules/tablegames/tableReplica.ts';
import type { SeatedTable } from './useSeatedTable.ts';
import { useTurns } from './useTurns.ts';

const NOON = Date.parse('2030-01-01T12:00:00Z');
const DEADLINE = NOON + 30_000;
const E4 = { from: 12, to: 28 };

/**
 * Ann has index 0, so `nextSeat` makes it her turn. It began at noon and lasts 30 seconds, which
 * gives `DEADLINE`.
 */
const chess: TableSnapshot = {
  tableId: 0,
  revision: 1,
  serverTime: new Date(NOON).toISOString(),
  game: 'chess',
  seed: 7,
  status: 'playing',
  players: 2,
  playerUserIds: ['ann', 'bob'],
  playerSeats: [6, 7],
  moves: [],
  nextSeat: 0,
  turnStartedAt: new Date(NOON).toISOString(),
  moveSeconds: 30,
  result: null,
  ranked: false,
};

/** Joins a game of chess in which it's Ann's turn. The test decides when the server responds. */
function sit(userId: string) {
  // The order of these keys is the order of the counts that `at` returns: moves, resignations,
  // timeouts.
  const session = {
    tableMove: vi.fn(() => Promise.resolve()),
    resign: vi.fn(() => Promise.resolve()),
    timeout: vi.fn(() => Promise.resolve()),
  };
  const replica = new TableReplica(chess, userId);
  let seated = { tableId: 0, replica, serverNow: NOON } as SeatedTable;
  // Uses the real `useAction`, so the tests also cover how an action in progress holds back
  // another one for the same turn.
  const table = renderHook(() => {
    const { run } = useAction();
    const act = (changed: ActionTarget, action: () => Promise<void>) => run({ changed }, action);
    return useTurns({ session, seated, act });
  });
  return {
    session,
    // Reads `current` when called, so the move uses the function from the latest render.
    play: () => table.current()(E4),
    /**
     * Updates the table to this time. Returns how often the client has sent a move, resigned, and
     * reported a timeout so far.
     */
    async at(serverNow: number) {
      seated = { ...seated, serverNow };
      table.rerender();
      // Lets promise callbacks that are already queued run before the calls are counted.
      await Promise.resolve();
      return Object.values(session).map(({ mock }) => mock.calls.length);
    },
  };
}

test('a player does not resign if their move is still being sent when the time runs out', async () => {
  const { session, play, at } = sit('ann');
  // This promise never settles, so the move stays in progress for the whole test.
  session.tableMove.mockReturnValueOnce(new Promise(() => undefined));
  void play();
  expect(await at(DEADLINE)).toEqual([1, 0, 0]);
  expect(await at(DEADLINE + 9_000)).toEqual([1, 0, 0]);
});

test('resigns when the time runs out without a move', async () => {
  const { at } = sit('ann');
  // The limit is exact: nothing happens one millisecond before the deadline, and Ann resigns at
  // the deadline itself.
  expect(await at(DEADLINE - 1)).toEqual([0, 0, 0]);
  expect(await at(DEADLINE)).toEqual([0, 1, 0]);
});

test('reports another player’s overdue turn once', async () => {
  const { at } = sit('bob');
  // Bob's client reports Ann's turn only four seconds after the deadline. By the last check that
  // request has been answered, so it is the memory of the ended turn that prevents a second
  // report.
  expect(await at(DEADLINE + 3_999)).toEqual([0, 0, 0]);
  expect(await at(DEADLINE + 4_000)).toEqual([0, 0, 1]);
  expect(await at(DEADLINE + 9_000)).toEqual([0, 0, 1]);
});
