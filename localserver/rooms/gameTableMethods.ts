/*
 * Lets people in a room set up, play and end games at its tables. The methods find the caller's
 * room and table, check the caller's part in the game, and then replace the table through
 * changeTable or abandon, so a table object read before such a call is out of date after it.
 * SetupTable only prepares a game, and handleSeatChange starts it once the players sit. The number
 * of moves played tells whether a client's move or timeout report is about the current turn.
 */
import type { GameMove, GameResult } from '#contract/places/tableGames.ts';
import { type Check, flag, number, oneOf } from '#rules/checks.ts';
import { tableIndexForSeat } from '#rules/rooms/roomTable.ts';
import { engineFor, GAME_ENGINES, GAME_ORDER, MOVE_SECONDS } from '#rules/tablegames/gameEngines.ts';
import { Refusal } from '../checks.ts';
import {
  abandon,
  changeTable,
  createIdleTable,
  getSnapshot,
  handleSeatChange,
  isOverdue,
} from './gameTables.ts';
import { getVisit, type RoomCaller, roomMethod } from './methods.ts';
import type { GameTable } from './room.ts';

/**
 * The id is also the index in room.tables, because setTables numbers the tables by position. An
 * index outside the list, such as -1, ends in the 404.
 */
function getTable(caller: RoomCaller, tableId: number): GameTable {
  const table = getVisit(caller).room.tables[tableId];
  if (!table) throw new Refusal(404, 'That table is gone.');
  return table;
}

/** Returns the table if the caller sits at it. */
function getOwnTable(caller: RoomCaller, tableId: number): GameTable {
  const { room, avatar } = getVisit(caller);
  const table = getTable(caller, tableId);
  if (tableIndexForSeat(room.tablePlaces, avatar.seat) !== tableId)
    throw new Refusal(403, 'Sit down at the table first.');
  return table;
}

/**
 * Gives the position in turn order, not the seat in the room: with playerSeats 6 and 7, the person
 * on 7 has index 1. It is -1 for people who don't play, and for everyone before a game has
 * started.
 */
const playerIndex = ({ playerUserIds = [] }: GameTable, userId: string) => playerUserIds.indexOf(userId);

/** Accepts any object, because the game's rules check the move later. */
const moveCheck: Check<GameMove> = value => {
  if (typeof value !== 'object' || value === null) throw new Refusal(400, "That isn't a valid move.");
  return value as GameMove;
};

/** The server ignores what the client says about the outcome of a move, because the rules decide it. */
const nextSeatCheck: Check<number | null> = () => null;
const outcomeCheck: Check<GameResult | null> = () => null;

/**
 * Lets the engine apply a move for the caller, records it and sends it to the room. Here `seat` is
 * the index in turn order, the same kind of number as nextSeat.
 */
function play(caller: RoomCaller, table: GameTable, move: GameMove) {
  const { database, user } = caller;
  const { room } = getVisit(caller);
  const engine = engineFor(table.game);
  const seat = playerIndex(table, user.id);
  if (!engine || table.status !== 'playing' || seat < 0 || seat !== table.nextSeat)
    throw new Refusal(403, 'It is not your turn.');
  let state: unknown;
  try {
    // If the engine throws, changeTable isn't reached, so the move isn't recorded and nobody is
    // notified.
    state = engine.apply(table.state, seat, move);
  } catch (failure) {
    throw new Refusal(400, failure instanceof Error ? failure.message : 'Illegal move.');
  }
  // The index is the count before this move is added: the first move gets 0, and the next
  // TableMove must then expect 1.
  const entry = { index: table.moves.length, seat, move, nextSeat: engine.turn(state) };
  const outcome = engine.result(state);
  const serverTime = new Date().toISOString();
  // Uses changeTable because it sends nothing. The room gets the short TableMoved event below
  // instead of a whole table.
  changeTable(room, table, {
    state,
    moves: [...table.moves, entry],
    nextSeat: entry.nextSeat,
    turnStartedAt: serverTime,
    result: outcome,
    status: outcome ? 'finished' : 'playing',
  });
  const { tableId } = table;
  database.lounge.sendToRoom(room.id, 'TableMoved', { ...entry, tableId, serverTime, outcome });
}

export const tableMethods = {
  GetTables: roomMethod([], caller => getVisit(caller).room.tables.map(getSnapshot)),

  SetupTable: roomMethod(
    [number, oneOf(...GAME_ORDER), oneOf('fast', 'normal', 'slow'), flag],
    (caller, tableId, game, speed, ranked) => {
      const { database } = caller;
      const { room } = getVisit(caller);
      const table = getOwnTable(caller, tableId);
      if (table.status === 'playing') throw new Refusal(409, 'A game is already in progress at this table.');
      // Takes the first player count that the game lists, or 2 if it lists none.
      const [players = 2] = GAME_ENGINES[game].playerCounts;
      // Building on an idle table clears the moves, players and result of the previous game.
      changeTable(room, createIdleTable(tableId), {
        game,
        players,
        ranked,
        status: 'waiting',
        moveSeconds: MOVE_SECONDS[speed],
      });
      // People may already be seated, so the game can start right here. Otherwise this announces
      // the seats chosen for the players.
      handleSeatChange(database, room);
      // The table is looked up again, because the calls above have replaced the object in the
      // room.
      return getSnapshot(getTable(caller, tableId));
    },
  ),

  CloseTable: roomMethod([number], (caller, tableId) => {
    const table = getOwnTable(caller, tableId);
    if (table.status === 'playing') throw new Refusal(409, 'A game is already in progress at this table.');
    // Closing an idle or finished table does nothing and isn't an error.
    if (table.status !== 'waiting') return;
    abandon(caller.database, getVisit(caller).room, table, null, 'The table was closed');
  }),

  TableResign: roomMethod([number], (caller, tableId) => {
    const table = getTable(caller, tableId);
    const loser = playerIndex(table, caller.user.id);
    if (table.status !== 'playing' || loser < 0) throw new Refusal(403, "You aren't playing at this table.");
    // When the time runs out, the player's own client makes a move for them. If the rules have none, it resigns.
    const isLate = loser === table.nextSeat && isOverdue(table);
    abandon(caller.database, getVisit(caller).room, table, loser, isLate ? 'Ran out of time' : 'Resigned');
  }),

  // Every client at the table reports an overdue move, so repeated reports are not errors.
  TableTimeout: roomMethod([number, number], (caller, tableId, applied) => {
    const table = getTable(caller, tableId);
    const { status, moves, nextSeat } = table;
    // `applied` is the number of moves the reporter has seen. If 3 were played and the report says
    // 2, that turn is already over. After the first valid report the status is 'finished', so
    // later ones stop here.
    if (status !== 'playing' || nextSeat === null || applied !== moves.length) return;
    if (!isOverdue(table)) throw new Refusal(409, 'There is still time for this move.');
    abandon(caller.database, getVisit(caller).room, table, nextSeat, 'Ran out of time');
  }),

  TableMove: roomMethod(
    [number, number, moveCheck, nextSeatCheck, outcomeCheck],
    (caller, tableId, expectedIndex, move, _nextSeat, _outcome) => {
      const table = getTable(caller, tableId);
      // A move that is sent twice counts once: the first copy raises the length from 4 to 5, and
      // the second still expects 4.
      if (expectedIndex !== table.moves.length) throw new Refusal(409, 'It is not your turn.');
      play(caller, table, move);
    },
  ),
};
