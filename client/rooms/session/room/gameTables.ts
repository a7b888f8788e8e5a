/*
 * Maintains a replica of each game table in `room.tables` and sends the user's table commands.
 * Whole snapshots go through `receiveTable`, while single moves go to the existing replica, which
 * can ask for a resync. After changes, `room.onTables` is called.
 */
import type { TableSnapshot } from '#contract/places/tableGames.ts';
import { singleFlight } from '#core/async.ts';
import { TableReplica } from '#rules/tablegames/tableReplica.ts';
import type { LoungeSessionSetup, RoomTables } from '../loungeSession.ts';
import { subscribeRoomEvents } from '../subscribeRoomEvents.ts';
import type { RoomLink } from './link.ts';
import type { RoomState } from './state.ts';

type Commands = Omit<RoomTables, keyof RoomState>;

/** True if a replica has played all moves of the server's snapshot, so that the game doesn't have to be replayed. */
const isInStep = ({ table, state, applied, desynced }: TableReplica, snapshot: TableSnapshot): boolean =>
  !desynced &&
  state !== null &&
  table.seed === snapshot.seed &&
  table.game === snapshot.game &&
  applied === snapshot.moves.length;

/** The game tables of the room. Each game is replayed locally from the moves that the server has accepted. */
export function createRoomTables(
  link: RoomLink,
  room: RoomState,
  { userId }: Pick<LoungeSessionSetup, 'userId'>,
) {
  const { hub } = link;
  const { tables } = room;

  const followServerTime = (serverTime: string) => {
    // Adding `performance.now()` to this offset later gives the approximate server time. The
    // travel time of the message isn't subtracted.
    room.clockOffset = Date.parse(serverTime) - performance.now();
  };

  function receiveTable(snapshot: TableSnapshot) {
    const replica = tables.get(snapshot.tableId);
    // Snapshots can come from events and from answers, so an older one may arrive late. An equal
    // revision is still accepted.
    if (link.isOver || (replica && replica.table.revision > snapshot.revision)) return;
    followServerTime(snapshot.serverTime);
    // A replica in step keeps its played state and only takes over the table data. Otherwise a new
    // one is built from the snapshot.
    if (replica && isInStep(replica, snapshot)) replica.table = snapshot;
    else tables.set(snapshot.tableId, new TableReplica(snapshot, userId));
    room.onTables();
  }

  const resyncTables = singleFlight(async () => {
    if (!link.isUp()) return;
    await link.attempt(async () => {
      for (const snapshot of (await hub.invoke('GetTables')) ?? []) {
        // Removed first, because `receiveTable` would otherwise keep a desynced replica whose
        // revision is higher than the snapshot's.
        if (tables.get(snapshot.tableId)?.desynced) tables.delete(snapshot.tableId);
        receiveTable(snapshot);
      }
    });
  });

  subscribeRoomEvents(hub, {
    RoomTables(snapshots) {
      if (link.isOver) return;
      const ids = new Set(snapshots.map(({ tableId }) => tableId));
      // This event lists all tables of the room, so a table that isn't in it no longer exists.
      for (const id of tables.keys()) if (!ids.has(id)) tables.delete(id);
      for (const snapshot of snapshots) receiveTable(snapshot);
      // `receiveTable` notifies only for snapshots it accepts, so this call covers tables that
      // were merely removed.
      room.onTables();
    },
    TableChanged: receiveTable,
    TableMoved(event) {
      const replica = tables.get(event.tableId);
      // A move can't be applied without a replica. The table then appears with its next snapshot.
      if (link.isOver || !replica) return;
      followServerTime(event.serverTime);
      if (replica.receive(event) === 'resync') void resyncTables();
      room.onTables();
    },
  });

  const command = <Answer>(ask: () => Promise<Answer>) =>
    link.command('Reconnect to the lounge before using the table.', ask);

  const commands: Commands = {
    resyncTables,
    setupTable: (tableId, game, speed, ranked) =>
      command(async () => {
        const table = await hub.invoke('SetupTable', tableId, game, speed, ranked);
        // The answer is shown at once. If the same snapshot also arrives as an event, the revision
        // check and `isInStep` make the repetition harmless.
        if (table) receiveTable(table);
      }),
    closeTable: tableId => command(() => hub.invoke('CloseTable', tableId)),
    resign: tableId => command(() => hub.invoke('TableResign', tableId)),
    timeout: (tableId, applied) => command(() => hub.invoke('TableTimeout', tableId, applied)),
    async tableMove(tableId, move) {
      const replica = tables.get(tableId);
      if (!replica) throw new Error('This table is not running a game.');
      // The replica works out the move's index, the next seat and the outcome from its local
      // state, and the server receives them together with the move.
      const { expectedIndex, nextSeat, outcome } = replica.prepare(move);
      await command(() => hub.invoke('TableMove', tableId, expectedIndex, move, nextSeat, outcome));
    },
  };

  return {
    commands,
    forget() {
      tables.clear();
      // The tables are cleared in any case, but a session that is over no longer notifies the
      // page.
      if (!link.isOver) room.onTables();
    },
  };
}
