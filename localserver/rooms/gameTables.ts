import { randomInt } from 'node:crypto';
import type { TableSnapshot } from '#contract/places/tableGames.ts';
import type { RoomTable } from '#rules/rooms/roomTable.ts';
import { engineFor, MOVE_SECONDS } from '#rules/tablegames/gameEngines.ts';
import type { Database } from '../database.ts';
import { getFloorPlan } from './floorPlan.ts';
import type { GameTable, Room } from './room.ts';

export const createIdleTable = (tableId: number): GameTable => ({
  tableId,
  revision: 0,
  game: null,
  seed: 0,
  status: 'idle',
  players: 0,
  playerSeats: [],
  moves: [],
  nextSeat: null,
  turnStartedAt: null,
  moveSeconds: MOVE_SECONDS.normal,
  result: null,
  ranked: false,
  state: null,
});

/** Converts a table to the form that clients get, with the server's current time. */
export const getSnapshot = ({ state, ...table }: GameTable): TableSnapshot => ({
  ...table,
  serverTime: new Date().toISOString(),
});

/** Sets up the tables that the room has now. Games continue if their table is still in the same place. */
export function setTables(database: Database, room: Room) {
  const { tables, tablePlaces } = room;
  room.tableRevision += 1;
  room.tablePlaces = getFloorPlan(database, room.id).tables;
  room.tables = room.tablePlaces.map(({ centre, armchairs }, tableId) => {
    const before = tablePlaces.findIndex(one => one.centre.x === centre.x && one.centre.z === centre.z);
    const table = tables[before] ?? createIdleTable(tableId);
    const seatNow = (seat: number) => armchairs[tablePlaces[before]?.armchairs.indexOf(seat) ?? 0] ?? seat;
    const playerSeats = table.playerSeats.map(seatNow);
    return { ...table, tableId, playerSeats, revision: room.tableRevision };
  });
}

/** Changes a table without notifying anyone. */
export function changeTable(room: Room, table: GameTable, change: Partial<GameTable>): GameTable {
  room.tableRevision += 1;
  const changed = { ...table, ...change, revision: room.tableRevision };
  room.tables = room.tables.map(one => (one.tableId === table.tableId ? changed : one));
  return changed;
}

function announceTable(database: Database, room: Room, table: GameTable, change: Partial<GameTable>) {
  const changed = changeTable(room, table, change);
  database.lounge.sendToRoom(room.id, 'TableChanged', getSnapshot(changed));
  return changed;
}

/**
 * Returns the seats of a game's players in turn order. Two players sit opposite each other, on the pair of seats where more
 * people already sit. With four players, the turn always passes to a neighbour.
 */
function getPlayerSeats(
  { armchairs }: Pick<RoomTable, 'armchairs'>,
  players: number,
  isTaken: (seat: number) => boolean,
): readonly number[] {
  const [south = 0, north = 0, west = 0, east = 0] = armchairs;
  if (players === 4) return [south, east, north, west];
  const people = (pair: readonly number[]) => pair.filter(isTaken).length;
  return people([west, east]) > people([south, north]) ? [west, east] : [south, north];
}

/** Called when someone sits down or gets up. Games start when all their players are there. */
export function handleSeatChange(database: Database, room: Room) {
  const userOn = new Map<number | null, string>(
    database.lounge.getPeople(room.id).map(({ userId, visit }) => [visit.avatar.seat, userId]),
  );
  for (const table of room.tables) {
    const place = room.tablePlaces[table.tableId];
    if (table.status !== 'waiting' || !place) continue;
    const playerSeats = getPlayerSeats(place, table.players, seat => userOn.has(seat));
    const playerUserIds = playerSeats.flatMap(seat => userOn.get(seat) ?? []);
    if (playerUserIds.length === table.players) start(database, room, table, { playerSeats, playerUserIds });
    else if (playerSeats.join() !== table.playerSeats.join())
      announceTable(database, room, table, { playerSeats });
  }
}

function start(
  database: Database,
  room: Room,
  table: GameTable,
  players: Pick<GameTable, 'playerSeats' | 'playerUserIds'>,
) {
  const engine = engineFor(table.game);
  if (!engine) return;
  const seed = randomInt(2 ** 32);
  const state = engine.init({ seed, players: table.players });
  announceTable(database, room, table, {
    ...players,
    seed,
    state,
    status: 'playing',
    nextSeat: engine.turn(state),
    turnStartedAt: new Date().toISOString(),
  });
}

export const isOverdue = ({ turnStartedAt, moveSeconds }: GameTable): boolean =>
  Date.parse(turnStartedAt ?? '') + moveSeconds * 1000 <= Date.now();

/** Ends a game early, for example when a player resigns. */
export const abandon = (
  database: Database,
  room: Room,
  table: GameTable,
  loser: number | null,
  reason: string,
) =>
  announceTable(database, room, table, {
    status: 'finished',
    nextSeat: null,
    turnStartedAt: null,
    result: { kind: 'abandoned', loser, reason },
  });
