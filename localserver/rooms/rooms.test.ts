/*
 * Tests the rooms through a running local server with demo data, using web requests and hub
 * connections as clients do. One server serves all tests, and rooms keep their tables, messages
 * and last positions when people leave, so the order of the tests matters: the first one expects
 * idle tables and an empty chat in a room that later tests use. Tests begin to wait for an event
 * before they cause it, so that it can't pass unnoticed.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import type { Channel } from '#contract/places/servers.ts';
import { type LocalServer, startLocalServer } from '../server.ts';
import { openRoomHub, type Person, signIn } from '../testPerson.ts';

type RoomClient = Awaited<ReturnType<typeof openRoomHub>>;

let server: LocalServer;
let sam: Person;
let priya: Person;
let ada: Person;
let serverId: string;
/**
 * Channel name → id, filled once from the server's channel list.
 */
const channels = new Map<string, string>();
/**
 * The room connections of the running test, which afterEach stops so that nobody stays in a room.
 */
const opened: RoomClient[] = [];

beforeAll(async () => {
  server = await startLocalServer({ demo: true });
  [sam, priya, ada] = await Promise.all([
    signIn(server, 'sam'),
    signIn(server, 'priya'),
    signIn(server, 'ada'),
  ]);
  serverId = (await ada.request('GET', '/api/servers')).body[0].id;
  const all: Channel[] = (await ada.request('GET', `/api/servers/${serverId}/channels`)).body;
  for (const { name, id } of all) channels.set(name, id);
});
afterEach(async () => {
  // Brings back the real clock even if a test failed while Date was fake.
  vi.useRealTimers();
  // `splice(0)` empties the list while returning its items, so the next test doesn't stop these
  // connections again.
  await Promise.all(opened.splice(0).map(({ hub }) => hub.stop()));
});
afterAll(() => server.close());

const channelId = (name: string) => channels.get(name) ?? '';

/**
 * Connects without joining a room, for tests that must listen before they join. Clients opened
 * elsewhere wouldn't be stopped by afterEach.
 */
async function open(person: Person): Promise<RoomClient> {
  const client = await openRoomHub(server, person);
  opened.push(client);
  return client;
}

/**
 * Connects and joins in one step. `avatars` is the list at that moment and doesn't follow later
 * changes.
 */
async function enter(person: Person, channel = 'Game table') {
  const client = await open(person);
  const avatars = await client.hub.invoke('Join', channelId(channel));
  return { ...client, avatars };
}

/**
 * Sends a position of zeros along with the seat. The 5 comes back as the avatar's sentAt.
 */
const sitOn = ({ hub }: RoomClient, seat: number | null) => hub.invoke('MoveAt', 0, 0, 0, seat, 5);

test('a newcomer gets a free spot and the shared state of the room', async () => {
  const first = await enter(sam);
  // The pet must follow someone before Priya joins, because enterRoom tells newcomers only about
  // pets that already do.
  await first.hub.invoke('PetFollow', ada.id);
  const arrived = first.next('AvatarChanged');
  const client = await open(priya);
  const pet = client.next('PetFollow');
  const notified = Promise.all([
    client.next('RoomChatHistory'),
    client.next('RoomVideo'),
    client.next('RoomQueue'),
    client.next('RoomTables'),
  ]);
  const avatars = await client.hub.invoke('Join', channelId('Game table'));
  expect(await notified).toEqual([
    [],
    { state: expect.objectContaining({ videoId: null }), serverTime: expect.any(String) },
    [],
    [expect.objectContaining({ tableId: 0, status: 'idle' }), expect.objectContaining({ tableId: 1 })],
  ]);
  expect(await pet).toEqual({ connectionId: first.hub.connectionId, userId: ada.id });
  // People are listed in the order they connected, so Sam comes first.
  expect(avatars.map(({ userId }) => userId)).toEqual([sam.id, priya.id]);
  const [one, other] = avatars;
  expect(one?.connectionId).toBe(first.hub.connectionId);
  expect([other?.x, other?.z]).not.toEqual([one?.x, one?.z]);
  // The avatar that the others are sent is the same one that the newcomer gets back.
  expect(await arrived).toEqual(other);
});

test('everyone on the server sees who enters and leaves the room', async () => {
  // Waits until the presence list holds exactly these people in this order. With no people given,
  // it waits for an empty list.
  const sees = (viewer: Person, ...people: readonly Person[]) =>
    viewer.next(
      'LoungePresenceChanged',
      ({ userIds }) => userIds.join() === people.map(({ id }) => id).join(),
    );
  const seen = sees(ada, priya);
  const client = await enter(priya);
  expect(await seen).toMatchObject({ channelId: channelId('Game table') });
  // Priya can still see herself leave, because she listens on a connection other than the one that
  // stops.
  const left = [sees(ada), sees(priya)];
  await client.hub.stop();
  await Promise.all(left);
});

test('a seat only takes one person, who gets it back after a short absence', async () => {
  const first = await enter(sam);
  const second = await enter(priya);
  expect(await sitOn(first, 7)).toMatchObject({ userId: sam.id, seat: 7, sentAt: 5 });
  // A seat that can't be had gives null instead of an error, both for the taken seat 7 and for 99.
  expect([await sitOn(second, 7), await sitOn(second, 99)]).toEqual([null, null]);

  // The server stores the last position before it sends AvatarLeft. Without this wait, Sam could
  // join again before his seat was remembered.
  const gone = second.next('AvatarLeft');
  await first.hub.stop();
  await gone;
  const { avatars } = await enter(sam);
  expect(avatars.at(-1)).toMatchObject({ userId: sam.id, seat: 7 });
});

test('someone who returns to a taken spot gets another one', async () => {
  const first = await enter(sam);
  const standOn = ({ hub }: RoomClient) => hub.invoke('MoveAt', 2, 2, 0, null, 6);
  expect(await standOn(first)).toMatchObject({ x: 2, z: 2, seat: null });
  const second = await enter(priya);
  const gone = second.next('AvatarLeft');
  await first.hub.stop();
  await gone;
  // Priya takes the exact spot that Sam left, so his remembered position is recent but no longer
  // free, and he is placed at an entry spot.
  await standOn(second);
  const { avatars } = await enter(sam);
  const [one, other] = avatars;
  expect(Math.hypot((one?.x ?? 0) - (other?.x ?? 0), (one?.z ?? 0) - (other?.z ?? 0))).toBeGreaterThan(0.7);
});

test('rejects positions outside the room', async () => {
  const { hub } = await enter(sam);
  // 1e308 is a finite number, but its square is Infinity, so this also covers distances that
  // overflow.
  for (const [x, z] of [
    [1e308, 0],
    [0, -35],
  ] as const)
    await expect(hub.invoke('MoveAt', x, z, 0, null, 6)).rejects.toThrow("You can't stand there.");
});

test('a second client of the same person replaces the first one', async () => {
  const first = await enter(sam);
  const replaced = first.next('LoungeSessionReplaced');
  const { avatars } = await enter(sam);
  await replaced;
  expect(avatars).toHaveLength(1);
  // The first client stays connected but has no visit any more, so getVisit refuses its calls.
  await expect(first.hub.invoke('SendChat', 'Hello?')).rejects.toThrow(
    "HubException: You're no longer in this room.",
  );
});

test('a new theme removes people from seats that no longer exist, and removing the theme closes the room', async () => {
  const client = await enter(ada, 'Night Lounge');
  // Ada must be seated when the theme changes, because the test is about a seat that has no
  // counterpart in the new layout.
  await sitOn(client, 3);
  const owner = await signIn(server, 'maya');
  const layout = client.next('RoomLayout');
  const tables = client.next('RoomTables');
  const changed = (roomTheme: string) =>
    owner.request('PATCH', `/api/servers/${serverId}/channels/${channelId('Night Lounge')}`, { roomTheme });
  await changed('Campfire');
  // No campfire seat is within 0.3 metres of her old position, so she ends up standing.
  expect(await layout).toMatchObject([{ userId: ada.id, seat: null }]);
  expect(await tables).toHaveLength(1);

  // Without a theme checkAccess refuses the room, which ends the visits of people already inside
  // and also blocks the new Join below.
  const ended = client.next('LoungeSessionEnded');
  await changed('None');
  await ended;
  await expect(client.hub.invoke('Join', channelId('Night Lounge'))).rejects.toThrow('no 3D room');
});

test('only the author can delete a message in a room, and its id is not used again', async () => {
  // The awaits run one after the other, so Sam is in the room before Priya connects.
  const [first, second] = [await enter(sam), await enter(priya)];
  const received = second.next('RoomChat');
  await first.hub.invoke('SendChat', '  Who has the dice?  ');
  const message = await received;
  // The spaces around the text are gone, so the message is trimmed on its way.
  expect(message).toMatchObject({ userId: sam.id, content: 'Who has the dice?' });
  await second.hub.invoke('MarkRoomMessagesSeen', [message.id]);
  expect(await first.hub.invoke('GetRoomReceipts', [message.id])).toMatchObject([{ userId: priya.id }]);

  await expect(second.hub.invoke('DeleteRoomChat', message.id)).rejects.toThrow('only delete your own');
  await first.hub.invoke('DeleteRoomChat', message.id);
  const next = second.next('RoomChat');
  await first.hub.invoke('SendChat', 'Found them.');
  // Clients ignore everything with the id of a deleted message.
  expect((await next).id).toBeGreaterThan(message.id);
});

test('the TV plays the queue, and starts only one new video when several clients report the end', async () => {
  const [first, second] = [await enter(sam), await enter(priya)];
  // Asks the server anew with each call, so the result reflects the latest command.
  const shown = async () => (await first.hub.invoke('GetVideo'))?.state;
  // Nothing is playing yet, so the first video starts at once. That is why the queue below has 2
  // items and not 3.
  await first.hub.invoke('QueueAdd', 'aaaaaaaaaaa');
  expect(await shown()).toMatchObject({ videoId: 'aaaaaaaaaaa', playing: true });
  const queued = second.next('RoomQueue', items => items.length === 2);
  await first.hub.invoke('QueueAddMany', ['bbbbbbbbbbb', 'ccccccccccc']);
  const favourite = (await queued)[1]?.id ?? '';
  // One vote moves the second item ahead of 'bbbbbbbbbbb'. It gives no right to remove the item,
  // which the other person added.
  await second.hub.invoke('QueueVote', favourite);
  await expect(second.hub.invoke('QueueRemove', favourite)).rejects.toThrow('Only the person who added');

  const revision = (await shown())?.revision ?? 0;
  // Both clients report the end of the same revision, and only one report may count. If both did,
  // 'ccccccccccc' would be skipped and 'bbbbbbbbbbb' would play.
  await Promise.all([first, second].map(({ hub }) => hub.invoke('QueueNext', revision)));
  expect(await shown()).toMatchObject({ videoId: 'ccccccccccc' });
  await second.hub.invoke('ControlVideo', 'pause', null, 0);
  await second.hub.invoke('ControlVideo', 'seek', null, 10);
  const { position = 0, playing } = (await shown()) ?? {};
  // Seeking moves a paused video without starting it. Rounding down allows for a fraction of a
  // second in the position.
  expect([Math.floor(position), playing]).toEqual([10, false]);
  await second.hub.invoke('ControlVideo', 'stop', null, 0);
  // Stopping left 'bbbbbbbbbbb' in the queue. Adding a video while nothing plays starts the head
  // of the queue, not the video just added.
  await second.hub.invoke('QueueAdd', 'ddddddddddd');
  expect(await shown()).toMatchObject({ videoId: 'bbbbbbbbbbb', playing: true });
  // Null names no revision, so this skips to the next video whatever is playing.
  await second.hub.invoke('QueueNext', null);
  expect(await shown()).toMatchObject({ videoId: 'ddddddddddd' });
  await second.hub.invoke('QueueNext', null);
  expect(await shown()).toMatchObject({ videoId: null, playing: false });
});

/** Sam and Priya sit down at a table and start a game of chess. */
async function playChess() {
  const [white, black] = [await enter(sam), await enter(priya)];
  // Both stand up first, because they may have got back a seat from an earlier test, and the next
  // line needs Sam to be standing.
  await Promise.all([white, black].map(client => sitOn(client, null)));
  await expect(white.hub.invoke('SetupTable', 0, 'chess', 'fast', true)).rejects.toThrow('Sit down');
  await sitOn(white, 6);
  // Only one of the two seats is taken, so the table waits. The 15 seconds of 'fast' are what the
  // clock test below relies on.
  expect(await white.hub.invoke('SetupTable', 0, 'chess', 'fast', true)).toMatchObject({
    status: 'waiting',
    playerSeats: [6, 7],
    moveSeconds: 15,
  });
  // Filters by status, because a table can also be announced while it is still waiting.
  const started = white.next('TableChanged', ({ status }) => status === 'playing');
  await sitOn(black, 7);
  return { white, black, table: await started };
}
/**
 * A legal first move for white, which black also tries out of turn.
 */
const pawn = { from: 12, to: 28 };

test('a game starts when its players sit down, and only the rules decide what a move does', async () => {
  const { white, black, table } = await playChess();
  expect(table).toMatchObject({ playerUserIds: [sam.id, priya.id], nextSeat: 0, moves: [] });
  // Neither this refusal nor the next one records a move, so the valid move further down still has
  // index 0.
  await expect(black.hub.invoke('TableMove', 0, 0, pawn, 1, null)).rejects.toThrow('not your turn');
  await expect(white.hub.invoke('TableMove', 0, 0, { from: 12, to: 44 }, 1, null)).rejects.toThrow('Illegal');

  const moved = black.next('TableMoved');
  // White claims to have won and to move again. The event shows the engine's answer instead: seat
  // 1 is next and there is no outcome.
  const claimed = { kind: 'win', winner: 0, reason: 'I say so' } as const;
  await white.hub.invoke('TableMove', 0, 0, pawn, 0, claimed);
  expect(await moved).toMatchObject({
    tableId: 0,
    index: 0,
    seat: 0,
    move: pawn,
    nextSeat: 1,
    outcome: null,
  });
  await expect(white.hub.invoke('SetupTable', 0, 'chess', 'fast', true)).rejects.toThrow(
    'already in progress',
  );

  const ended = white.next('TableChanged');
  await black.hub.invoke('TableResign', 0);
  // The loser is an index in playerUserIds, so 1 means Priya.
  expect(await ended).toMatchObject({ status: 'finished', result: { kind: 'abandoned', loser: 1 } });
});

test('the server’s clock decides whether a turn has run out', async () => {
  const { white, black } = await playChess();
  // The move count of 0 is right, so it is the clock alone that refuses this report.
  await expect(black.hub.invoke('TableTimeout', 0, 0)).rejects.toThrow('still time');
  // Only Date is fake, so the timers that the connections need keep running. A turn is overdue at
  // exactly 15 seconds, so no extra millisecond is needed.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 15_000 });
  // White is late, so the resignation is recorded as running out of time. Black's report, handled
  // after it, finds the game finished and changes nothing.
  await Promise.all([white.hub.invoke('TableResign', 0), black.hub.invoke('TableTimeout', 0, 0)]);
  const [table] = (await white.hub.invoke('GetTables')) ?? [];
  expect(table).toMatchObject({ status: 'finished', result: { loser: 0, reason: 'Ran out of time' } });
});

test('a game for two uses the pair of opposite seats where more people already sit', async () => {
  const [first, second] = [await enter(sam), await enter(priya)];
  await sitOn(first, 8);
  await first.hub.invoke('SetupTable', 0, 'backgammon', 'slow', false);
  const started = first.next('TableChanged', ({ status }) => status === 'playing');
  // Now two people sit on 8 and 9 and nobody on 6 and 7, so the game starts on that pair. The pair
  // is chosen anew at each seat change while the table waits.
  await sitOn(second, 9);
  expect((await started).playerSeats).toEqual([8, 9]);
});

test('people can only enter a den if its owner lets them in, again for each visit', async () => {
  // These connections are for the rooms. Entry requests and answers go through each person's own
  // hub instead.
  const [home, visitor] = [await open(sam), await open(priya)];
  await home.hub.invoke('JoinDen', sam.id);
  await expect(visitor.hub.invoke('JoinDen', sam.id)).rejects.toThrow('let you in');
  const asked = sam.next('DenEntryChanged');
  const { id } = await priya.hub.invoke('RequestDenEntry', sam.id);
  expect(await asked).toMatchObject({ id, visitorName: 'Priya', status: 'pending' });
  // Priya can't answer her own request. The server replies as if it didn't exist.
  await expect(priya.hub.invoke('RespondDenEntry', id, true)).rejects.toThrow('no longer exists');
  await sam.hub.invoke('RespondDenEntry', id, true);
  expect(await visitor.hub.invoke('JoinDen', sam.id)).toHaveLength(2);

  // Both waits start before the removal, which closes the room for Priya and also cancels her
  // entry request.
  const [ended, cancelled] = [visitor.next('LoungeSessionEnded'), priya.next('DenEntryChanged')];
  await expect(visitor.hub.invoke('RemoveFromRoom', sam.id)).rejects.toThrow('Only the owner');
  await home.hub.invoke('RemoveFromRoom', priya.id);
  await ended;
  expect(await cancelled).toMatchObject({ id, status: 'cancelled' });
  // The earlier permission ended with the visit, so she would have to ask again.
  await expect(visitor.hub.invoke('JoinDen', sam.id)).rejects.toThrow('let you in');
});
