import type { LoungeHubEvents, LoungeHubMethods } from '#contract/loungeHub.ts';
import { createLatestCheck, ignoreFailure, wait, withTimeout } from '#core/async.ts';
import { openHub } from '#core/hub/openHub.ts';
import { createListeners } from '#core/listeners.ts';
import type { LoungeSession, LoungeSessionSetup } from './loungeSession.ts';
import { createRoomChat } from './room/chat.ts';
import { createRoomDoors } from './room/doors.ts';
import { createRoomTables } from './room/gameTables.ts';
import { createRoomLink } from './room/link.ts';
import { createRoomPeople } from './room/people.ts';
import { RoomState } from './room/state.ts';
import { createRoomTelevision } from './room/television.ts';
import { subscribeRoomEvents } from './subscribeRoomEvents.ts';

const JOIN_TIMEOUT_MS = 15_000;
const REJOINS = 20;
const REJOIN_PAUSE_MS = 1_500;

/** Returns the milliseconds to wait before the next attempt to reconnect. */
const roomRetryDelay = (retriesMade: number) => Math.min(500 * 2 ** Math.min(retriesMade, 6), 30_000);

/**
 * Creates the session of a room without connecting it. Subscribe to the events of its connection before calling `start`.
 */
export function createLoungeSession(setup: LoungeSessionSetup): LoungeSession {
  const { channelId, userId, joinMethod = 'Join', status, exit } = setup;
  const hub = openHub<LoungeHubMethods, LoungeHubEvents>('/hubs/lounge', roomRetryDelay);
  const link = createRoomLink(hub, setup);
  const room = new RoomState(hub);
  const people = createRoomPeople(link, room, setup);
  const chat = createRoomChat(link, room, setup);
  const television = createRoomTelevision(link, room, setup);
  const tables = createRoomTables(link, room, setup);
  const startJoining = createLatestCheck();
  const joined = createListeners();

  /** Clears the data of the room, because the server sends everything again after a join. */
  function forgetRoom() {
    for (const part of [chat, television, people, tables]) part.forget();
  }

  async function join() {
    status('Joining lounge...');
    television.joining();
    chat.forget();
    const avatars = await withTimeout(
      JOIN_TIMEOUT_MS,
      hub.invoke(joinMethod, channelId),
      new Error('Joining timed out. Close and reopen the lounge to retry.'),
    );
    if (link.isOver) return;
    people.joined(avatars);
    status('');
    joined.emit();
    await people.sendFlags();
  }

  /** Joins again after a reconnect. If the connection breaks in the meantime, the next reconnect starts over. */
  async function rejoin() {
    const isLatest = startJoining();
    for (let attempt = 1; link.isUp() && isLatest(); attempt += 1) {
      try {
        return await join();
      } catch (failure) {
        if (link.isOver || !isLatest()) return;
        if (attempt === REJOINS) return link.report(failure, true);
        status('Reconnecting...');
        await wait(REJOIN_PAUSE_MS);
      }
    }
  }

  function handleConnectionLost() {
    if (link.isOver) return;
    forgetRoom();
    status('Reconnecting...');
  }

  /** Restarts a connection that has closed and doesn't reconnect by itself. */
  async function restart() {
    await wait(2_000);
    while (!link.isOver && hub.state === 'Disconnected') await hub.start().catch(() => wait(5_000));
    if (link.isUp()) await rejoin();
  }

  function closeRoom() {
    if (link.isOver) return;
    forgetRoom();
    // Don't reconnect, or two windows would keep replacing each other.
    link.isOver = true;
    exit();
  }

  hub.onreconnecting(handleConnectionLost);
  hub.onreconnected(() => void rejoin());
  hub.onclose(() => {
    handleConnectionLost();
    if (!link.isOver) void restart();
  });
  subscribeRoomEvents(hub, { LoungeSessionEnded: closeRoom, LoungeSessionReplaced: closeRoom });

  return Object.assign(room, {
    channelId,
    userId,
    joinMethod,
    ...people.commands,
    ...chat.commands,
    ...television.commands,
    ...createRoomDoors(link, room, joinMethod),
    ...tables.commands,
    subscribeJoined: joined.add,

    async start() {
      await hub.start();
      if (link.isOver) await hub.stop();
      else await join();
    },

    async stop() {
      link.isOver = true;
      forgetRoom();
      await ignoreFailure(hub.stop(), 'the room is closed either way');
    },
  });
}
