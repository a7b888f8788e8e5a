// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Channel } from '#contract/places/servers.ts';
import { createFaultyConnection } from '#core/testing/faultyConnection.ts';
import { closePage, openPage } from '#core/testing/page.ts';
import { DEMO_PASSWORD } from '../../../localserver/demoData/addDemoData.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { openRoomHub, type Person, signIn } from '../../../localserver/testPerson.ts';
import type { LoungeSession, LoungeSessionSetup } from './loungeSession.ts';

let server: LocalServer;
let priya: Person;
/** The session on Sam's page. */
let session: LoungeSession;
/**
 * Shared by all sessions of these tests, so calls from an earlier session stay recorded until
 * `vi.clearAllMocks` runs.
 */
const callbacks = {
  status: vi.fn<LoungeSessionSetup['status']>(),
  count: vi.fn<LoungeSessionSetup['count']>(),
  exit: vi.fn<LoungeSessionSetup['exit']>(),
  videoChanged: vi.fn(),
  chatChanged: vi.fn(),
  onNewChat: vi.fn(),
};
/**
 * `open` and `letPriyaIn` read this when they are called, so a test can choose another room by
 * assigning it first.
 */
let channelId: string;

beforeEach(async () => {
  server = await startLocalServer({ demo: true });
  priya = await signIn(server, 'priya');
  const [porch] = (await priya.request('GET', '/api/servers')).body;
  const channels: Channel[] = (await priya.request('GET', `/api/servers/${porch.id}/channels`)).body;
  channelId = channels.find(({ name }) => name === 'Game table')?.id ?? '';
  openPage(server);
  session = await open();
});
// Stops the session before clearing the mocks, because `stop` forgets the room and can still cause
// calls that would otherwise count in the next test.
afterEach(async () => {
  await session.stop();
  vi.clearAllMocks();
  await closePage(server);
});

/**
 * Signs in and creates a session without starting it, so that a test can prepare the room or the
 * mocks first. With `JoinDen`, the room is the user's own den, whose id is the user id. The client
 * modules are imported here and not at the top, so this function loads them only after `openPage`
 * has run.
 */
async function open(joinMethod?: 'JoinDen', userName = 'sam'): Promise<LoungeSession> {
  const { useAuth } = await import('#core/session/auth.ts');
  await useAuth.getState().login(userName, DEMO_PASSWORD);
  const userId = useAuth.getState().user?.id ?? '';
  const { createLoungeSession } = await import('./createLoungeSession.ts');
  return createLoungeSession({
    channelId: joinMethod ? userId : channelId,
    userId,
    joinMethod,
    ...callbacks,
  });
}

/**
 * Returns the client so that a test can act as Priya. The `connectionId` of its hub is also the
 * key of her entries in the session's maps.
 */
async function letPriyaIn() {
  const client = await openRoomHub(server, priya);
  await client.hub.invoke('Join', channelId);
  return client;
}

/**
 * Searches by user, because `avatars` is keyed by connection. Gives undefined for someone who
 * isn't in the room.
 */
const getSeat = (userId: string) => [...session.avatars.values()].find(one => one.userId === userId)?.seat;

test('recovers from a connection that breaks while joining, or while a door is being moved', async () => {
  await session.stop();
  session = await open('JoinDen');
  vi.clearAllMocks();
  // The first status is the one that `join` reports after connecting and before it invokes the
  // join method, so the connection breaks between these two steps. `start` rejects, but the hub
  // still reconnects and `rejoin` completes the join.
  callbacks.status.mockImplementationOnce(() => server.hangUp());
  await expect(session.start()).rejects.toThrow();
  await vi.waitFor(() => expect(callbacks.status).toHaveBeenLastCalledWith(''));
  const moved = session.setDoor(0, true);
  server.hangUp();
  // Would throw here if `setDoor` rejected, but door commands must never do that.
  await moved;
  await vi.waitFor(() => expect(callbacks.status).toHaveBeenLastCalledWith(''));
  // A set keeps the order of first appearance and drops repeats, so the number of attempts doesn't
  // matter. Any error text in the status line would show up as an extra entry.
  const texts = new Set(callbacks.status.mock.calls.map(([text]) => text));
  expect([...texts]).toEqual(['Joining lounge...', 'Reconnecting...', '']);
});

test('shows other people moving, waving and leaving', async () => {
  const { hub } = await letPriyaIn();
  await session.start();
  expect(callbacks.status.mock.calls).toEqual([['Joining lounge...'], ['']]);
  expect(callbacks.count).toHaveBeenLastCalledWith(2);
  expect(session.self?.userId).toBe(session.userId);

  // The arguments are x, z, heading, seat and the sender's time.
  await hub.invoke('MoveAt', 1, 2, 0, null, 40);
  const motion = () => session.motion.get(hub.connectionId ?? '');
  await vi.waitFor(() => expect(motion()?.at(-1)).toMatchObject({ x: 1, z: 2 }));
  // A sender's clock may stand still.
  await hub.invoke('MoveAt', 3, 2, 0, null, 40);
  await vi.waitFor(() => expect(motion()?.at(-1)).toMatchObject({ x: 3, z: 2 }));
  await hub.invoke('Emote', 'wave');
  await vi.waitFor(() =>
    expect(session.emotes.get(hub.connectionId ?? '')).toMatchObject({ emote: 'wave', id: 1 }),
  );
  await hub.stop();
  await vi.waitFor(() => expect(callbacks.count).toHaveBeenLastCalledWith(1));
  // The motion that remains is Sam's own. Priya's motion and emote must go when she leaves, or the
  // maps would keep entries for closed connections.
  expect([session.motion.size, session.emotes.size]).toEqual([1, 0]);
});

test('sends a position when it changes, at most ten times per second, and once per second at rest', async () => {
  await session.start();
  const invoke = vi.spyOn(session.connection, 'invoke');
  const clock = vi.spyOn(performance, 'now');
  const place = { x: 1, z: 1, heading: 0, seat: null };
  // Sets the clock and then moves without passing a time. The type of `place.seat` is just null,
  // so the union is needed to allow a seat number.
  const moveAt = (ms: number, change: Partial<typeof place> | { seat: number } = {}) => {
    clock.mockReturnValue(10_000 + ms);
    return session.move({ ...place, ...change });
  };
  // Requests go out at 0, 101, 1,101 and 1,201 ms. The move at 50 ms comes too early, and the
  // shift of 0.01 at 100 ms sends nothing. At 1,050 ms, only 949 ms have passed at rest since the
  // last request.
  expect(await moveAt(0)).toMatchObject({ ...place, userId: session.userId });
  expect(await moveAt(50, { x: 2 })).toBeUndefined();
  expect(await moveAt(100, { x: 1.01 })).toBeUndefined();
  expect(await moveAt(101, { seat: 7 })).toMatchObject({ seat: 7 });
  expect(await moveAt(1_050, { seat: 7 })).toBeUndefined();
  expect(await moveAt(1_101, { seat: 7 })).toMatchObject({ seat: 7 });
  // Null means that the server refused the seat, unlike undefined, where nothing was sent. The
  // refused request therefore counts among the four calls.
  expect(await moveAt(1_201, { seat: 99 })).toBeNull();
  expect(invoke).toHaveBeenCalledTimes(4);
});

test('reconnecting restores the user’s seat and tablet, the chat and the TV', async () => {
  await session.start();
  await session.setTablet(true);
  await session.move({ x: 0, z: 0, heading: 0, seat: 7 });
  await session.sendChat('Whose turn is it?');
  await session.controlVideo('load', 'aaaaaaaaaaa', 30);
  await vi.waitFor(() => expect(session.video?.position).toBeGreaterThanOrEqual(30));
  const { id } = session.messages[0] ?? { id: 0 };

  server.hangUp();
  await vi.waitFor(() => expect(callbacks.status).toHaveBeenLastCalledWith('Reconnecting...'));
  // Needs no waiting, because the room is forgotten before the status changes to
  // "Reconnecting...".
  expect([session.avatars.size, session.messages, session.video]).toEqual([0, [], null]);
  await expect(session.sendChat('Hello?')).rejects.toThrow('Reconnect to the lounge before chatting.');

  // Waits for the tablet because `join` sends the flags as its last step, after it has cleared the
  // status.
  await vi.waitFor(() => expect(session.self?.usingTablet).toBe(true));
  expect(session.self?.seat).toBe(7);
  expect(session.messages.map(message => message.id)).toEqual([id]);
  expect(session.video?.videoId).toBe('aaaaaaaaaaa');
  expect(callbacks.status).toHaveBeenLastCalledWith('');
});

test('a message whose response got lost is found after the reconnect, and not posted again', async () => {
  const connection = await createFaultyConnection(server);
  openPage(connection);
  // A second session for Sam, on the faulty connection. The one from `beforeEach` was never
  // started, so the two don't replace each other. `afterEach` doesn't know this session, so the
  // test stops it itself.
  const far = await open();
  await far.start();
  const { hub } = await letPriyaIn();
  const countPosted = async () => (await hub.invoke('GetRoomChatHistory', 1_000)).length;
  // Posts the same text once before the fault, so that the recovery can't succeed just by finding
  // a message with equal text.
  await far.sendChat('Your turn!');
  connection.loseAnswers();
  const sending = far.sendChat('Your turn!');
  // Priya's hub connects directly to the server, so it can see that the message has arrived while
  // its sender still waits for the answer.
  await vi.waitFor(async () => expect(await countPosted()).toBe(2));
  connection.mend();
  await sending;
  expect(await countPosted()).toBe(2);
  await far.stop();
  await connection.close();
});

test('older messages load page by page, and only their author can delete them', async () => {
  const { hub } = await letPriyaIn();
  for (let index = 0; index < 60; index += 1) await hub.invoke('SendChat', `Move ${index}`);
  await session.start();
  // The join delivers the newest 50 of the 60 messages, which leaves 10 for the next page.
  expect([session.messages.length, session.chatHistoryComplete]).toEqual([50, false]);
  expect(await session.loadOlderChat()).toBe(10);
  expect(session.messages.map(({ content }) => content).slice(0, 2)).toEqual(['Move 0', 'Move 1']);
  // The array is evaluated from left to right, so `chatHistoryComplete` is read after the empty
  // page has loaded.
  expect([await session.loadOlderChat(), session.chatHistoryComplete]).toEqual([0, true]);
  await hub.invoke('DeleteRoomChat', 60);
  await vi.waitFor(() => expect(session.messages).toHaveLength(59));
  // Priya wrote all the messages, so Sam may not delete this one. The anchored pattern also
  // requires that nothing is added around the server's message.
  await expect(session.deleteChat(59)).rejects.toThrow(/^You can only delete your own messages\.$/);
  expect(callbacks.onNewChat).not.toHaveBeenCalled();
});

test('the local copy of a game stays in sync with the server', async () => {
  const { hub } = await letPriyaIn();
  await session.start();
  await session.move({ x: 0, z: 0, heading: 0, seat: 6 });
  await session.setupTable(0, 'chess', 'normal', false);
  expect(session.tables.get(0)?.table).toMatchObject({ status: 'waiting', playerSeats: [6, 7] });
  // Seat 7 is still empty, so the game is waiting and even a legal first move is refused.
  await expect(session.tableMove(0, { from: 12, to: 28 })).rejects.toThrow('It is not your turn.');
  await hub.invoke('MoveAt', 0, 0, 0, 7, 1);
  await vi.waitFor(() => expect(session.tables.get(0)?.myTurn).toBe(true));
  await session.tableMove(0, { from: 12, to: 28 });
  await vi.waitFor(() => expect(session.tables.get(0)?.applied).toBe(1));

  // The local server uses the clock of the same computer, so the converted time has to be close to
  // `Date.now()`.
  expect(Math.abs(performance.now() + session.clockOffset - Date.now())).toBeLessThan(2_000);

  // A copy with a different number of moves is rebuilt from the whole game.
  const replica = session.tables.get(0);
  // Makes the copy forget Sam's move. Priya's move then arrives with index 1 where the copy
  // expects 0, and only a rebuild can bring `applied` to 2.
  if (replica) replica.applied = 0;
  await hub.invoke('TableMove', 0, 1, { from: 52, to: 36 }, 0, null);
  await vi.waitFor(() => expect(session.tables.get(0)).toMatchObject({ applied: 2, desynced: false }));
  await session.resign(0);
  await vi.waitFor(() => expect(session.tables.get(0)?.result).toMatchObject({ loser: 0 }));
  expect(getSeat(priya.id)).toBe(7);
});

test('the room closes when the same user joins elsewhere, and does not reconnect', async () => {
  await session.start();
  const elsewhere = await openRoomHub(server, await signIn(server, 'sam'));
  await elsewhere.hub.invoke('Join', channelId);
  await vi.waitFor(() => expect(callbacks.exit).toHaveBeenCalledTimes(1));
  expect(callbacks.count).toHaveBeenLastCalledWith(0);
  server.hangUp();
  // The first attempt to reconnect would come after 500 ms, so 700 ms is enough to notice one. The
  // last status must still be the empty one from the join.
  await new Promise(resolve => setTimeout(resolve, 700));
  expect([session.avatars.size, callbacks.status.mock.lastCall]).toEqual([0, ['']]);
});

test('a refused join rejects with the reason', async () => {
  await session.stop();
  channelId = priya.id;
  // Joins with the default method `Join` and the id of another user, whose den needs permission.
  session = await open();
  await expect(session.start()).rejects.toThrow(/^Ask the owner to let you in\.$/);
});
