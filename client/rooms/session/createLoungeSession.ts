import type { LoungeHubEvents, LoungeHubMethods } from '#contract/loungeHub.ts';
import { ignoreFailure, latestOnly, retry, wait, within } from '#core/async.ts';
import { subscribeHubReconnected } from '#core/hub/chatHub.ts';
import { subscribeSlept } from '#core/hub/missed.ts';
import { openHub } from '#core/hub/openHub.ts';
import { listeners, nextCall, together } from '#core/listeners.ts';
import { failureText } from '#core/requests/failure.ts';
import { hearRoom } from './hearRoom.ts';
import type { LoungeSession, LoungeSessionSetup } from './loungeSession.ts';
import { createRoomChat } from './room/chat.ts';
import { createRoomDoors } from './room/doors.ts';
import { createRoomTables } from './room/gameTables.ts';
import { createRoomLink } from './room/link.ts';
import { createRoomPeople } from './room/people.ts';
import { RoomState } from './room/state.ts';
import { createRoomTelevision } from './room/television.ts';
import { roomErrorMessage } from './roomErrorMessage.ts';

const JOINED_WITHIN_MS = 15_000;
const CONNECT_ATTEMPTS = 3;
const REJOINS = 20;
const REJOIN_PAUSE_MS = 1_500;
const RETURNS_BY_ITSELF_MS = 1_000;
const ANSWERS_WITHIN_MS = 6_000;

/** The wait before the connection is tried again, by the number of retries made before it. */
const roomRetryDelay = (retriesMade: number) => Math.min(500 * 2 ** Math.min(retriesMade, 6), 30_000);

/** Opens the link to a room. It connects with `start`; until then its creator may add handlers to its connection. */
export function createLoungeSession(setup: LoungeSessionSetup): LoungeSession {
  const { channelId, userId, joinMethod = 'Join', status, exit } = setup;
  const hub = openHub<LoungeHubMethods, LoungeHubEvents>('/hubs/lounge', roomRetryDelay);
  const link = createRoomLink(hub, setup);
  const room = new RoomState(hub);
  const people = createRoomPeople(link, room, setup);
  const chat = createRoomChat(link, room, setup);
  const television = createRoomTelevision(link, room, setup);
  const tables = createRoomTables(link, room, setup);
  const beginJoining = latestOnly();
  const joined = listeners();

  /** The server tells everything anew after a join. */
  function forgetRoom() {
    for (const part of [chat, television, people, tables]) part.forget();
  }

  async function join() {
    status('Joining lounge...');
    television.joining();
    chat.forget();
    const avatars = await within(
      JOINED_WITHIN_MS,
      hub.invoke(joinMethod, channelId),
      new Error('Joining timed out. Close and reopen the lounge to retry.'),
    );
    if (link.isOver) return;
    people.joined(avatars);
    status('');
    joined.call();
    await people.sendFlags();
  }

  /** A page that draws its first picture of a room may miss the server's first words: one failure tells nothing yet. */
  async function connect() {
    for (let attempt = 1; ; attempt += 1) {
      try {
        return await hub.start();
      } catch (failure) {
        if (attempt === CONNECT_ATTEMPTS) throw failure;
        await wait(REJOIN_PAUSE_MS);
        if (link.isOver) throw failure;
      }
    }
  }

  /** Joins again after the connection came back. When it goes again meanwhile, its next return begins anew. */
  async function rejoin() {
    const isLatest = beginJoining();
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

  function lose() {
    if (link.isOver) return;
    forgetRoom();
    status('Reconnecting...');
  }

  /** For a connection that ended and does not come back by itself. */
  async function restart() {
    await wait(2_000);
    await retry(5_000, async () => {
      if (link.isOver || hub.state !== 'Disconnected') return true;
      return hub.start().then(
        () => true,
        () => false,
      );
    });
    if (link.isUp()) await rejoin();
  }

  const isAlive = () =>
    within(ANSWERS_WITHIN_MS, television.commands.syncVideo()).then(
      () => true,
      () => false,
    );

  /**
   * The page's other connection broke, and is back. This one may be about to wait half a minute for its next attempt, or
   * be dead without knowing it.
   */
  async function returnToo() {
    await wait(RETURNS_BY_ITSELF_MS);
    if (link.isOver) return;
    const isAway = hub.state === 'Reconnecting' || (link.isUp() && !(await isAlive()));
    if (isAway) await ignoreFailure(hub.stop(), 'its end is what begins the next one');
  }

  async function checkAfterSleep() {
    const isBack = nextCall(joined);
    const isAnswered = await isAlive();
    // It may have broken meanwhile, and come back by itself.
    if (isAnswered && link.isUp()) return;
    if (!isAnswered) await ignoreFailure(hub.stop(), 'its end is what begins the next one');
    await Promise.race([isBack, wait(JOINED_WITHIN_MS)]);
  }
  const stopHearing = together([
    subscribeHubReconnected(() => void returnToo()),
    subscribeSlept(() => {
      link.checked = checkAfterSleep();
    }),
  ]);

  function end() {
    if (link.isOver) return;
    forgetRoom();
    // It must not come back by itself: two windows would push each other out for ever.
    link.isOver = true;
    exit();
  }

  hub.onreconnecting(lose);
  hub.onreconnected(() => void rejoin());
  hub.onclose(() => {
    lose();
    if (!link.isOver) void restart();
  });
  hearRoom(hub, { LoungeSessionEnded: end, LoungeSessionReplaced: end });

  return Object.assign(room, {
    channelId,
    userId,
    joinMethod,
    ...people.commands,
    ...chat.commands,
    ...television.commands,
    ...createRoomDoors(link, room, joinMethod),
    ...tables.commands,
    hearJoined: joined.add,

    async start() {
      try {
        await connect();
      } catch (failure) {
        if (link.isOver) return;
        throw new Error(failureText(failure, 'Could not enter lounge.'), { cause: failure });
      }
      try {
        if (link.isOver) await hub.stop();
        else await join();
      } catch (failure) {
        // A connection that breaks meanwhile comes back by itself, and joins then.
        if (link.isUp()) throw new Error(roomErrorMessage(failure), { cause: failure });
      }
    },

    async stop() {
      link.isOver = true;
      stopHearing();
      forgetRoom();
      await ignoreFailure(hub.stop(), 'the room is closed either way');
    },
  });
}
