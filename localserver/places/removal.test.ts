/*
 * Checks over HTTP and the live hubs that removing a channel, the music bot or a whole server also
 * ends what depended on it, and that people who gain access are sent the voice lists. One local
 * server, the accounts of Maya and Theo, and Maya's server are made once and shared. Order
 * matters: the last test reads the event that the second one created and then deletes the shared
 * server. Where a result arrives as an event, waiting starts before the action that causes it.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type LocalServer, startLocalServer } from '../server.ts';
import { openRoomHub, type Person, signIn } from '../testPerson.ts';

let server: LocalServer;
let maya: Person;
let theo: Person;
/** Id of Maya's new server, which Theo has joined. */
let attic: string;

// Both people can sign in at the same time, but the rest must run in order: the server exists
// before its invite, and the invite before Theo joins. The tests rely on Maya being the owner and
// Theo a plain member.
beforeAll(async () => {
  server = await startLocalServer({ demo: true });
  [maya, theo] = await Promise.all([signIn(server, 'maya'), signIn(server, 'theo')]);
  attic = (await maya.request('POST', '/api/servers', { name: 'The Attic', iconColor: '#6d5cff' })).body.id;
  const { code } = (await maya.request('POST', `/api/servers/${attic}/invites`)).body;
  await theo.request('POST', '/api/servers/join', { code });
});
afterAll(() => server.close());

/**
 * Each channel gets the same name, so tests tell them apart only by the returned id.
 */
async function addChannel(type: 'Text' | 'Voice'): Promise<string> {
  const given = { name: 'Beams', type, categoryId: null };
  return (await maya.request('POST', `/api/servers/${attic}/channels`, given)).body.id;
}

/**
 * Takes the server and the channel separately and returns the whole response, so a test can pair a
 * server with a channel from elsewhere and check the status.
 */
const removeChannel = (by: Person, serverId: string, channelId: string) =>
  by.request('DELETE', `/api/servers/${serverId}/channels/${channelId}`);

test('the owner of one server cannot delete a channel of another server, or a conversation', async () => {
  const own = (await theo.request('POST', '/api/servers', { name: 'His own', iconColor: '#6d5cff' })).body.id;
  const channel = await addChannel('Text');
  await maya.hub.invoke('SendMessage', channel, 'Mind the third step', null, null);
  const between = (await maya.request('POST', '/api/dms', { userId: theo.id })).body.id;
  await maya.hub.invoke('SendDirectMessage', between, 'And the fourth', null, null);

  // Theo owns the server in the path, so checking only his rights there would let both requests
  // through. The 404 shows that the channel must also belong to that server.
  for (const elsewhere of [channel, between])
    expect((await removeChannel(theo, own, elsewhere)).status).toBe(404);
  // The channel is new and got one message, so a length of 1 shows that the refused request
  // removed nothing.
  expect((await maya.request('GET', `/api/channels/${channel}/messages`)).body).toHaveLength(1);
  expect((await maya.request('GET', `/api/dms/${between}/messages`)).body.at(-1).content).toBe(
    'And the fourth',
  );
});

test('deleting a channel removes its people, music and room, and events there lose their location', async () => {
  const musicBot = (await maya.request('GET', '/api/bots')).body.bots.find(
    ({ userName }: { userName: string }) => userName === 'dj-bot',
  ).id;
  await maya.request('POST', `/api/bots/${musicBot}/servers/${attic}`);
  const [text, voice] = [await addChannel('Text'), await addChannel('Voice')];
  await maya.request('POST', `/api/servers/${attic}/events`, {
    name: 'Attic concert',
    locationType: 'Voice',
    channelId: voice,
    startTime: '2999-01-01T20:00:00Z',
    frequency: 'DoesNotRepeat',
  });
  // Theo is present twice: in the channel's room through this second connection, and in its voice
  // chat through his usual hub. Deleting the channel has to end both.
  const room = await openRoomHub(server, theo);
  await room.hub.invoke('Join', voice);
  await theo.hub.invoke('JoinVoice', voice);
  const playing = maya.next('MusicStateChanged', ({ active }) => active);
  await theo.hub.invoke('SendMessage', text, '/play Slow Tide', null, null);
  // Without this wait, the channel could be deleted before the music had started, and the check
  // that it stops would prove little.
  await playing;

  // These waits exist before the request is sent, because the events may arrive ahead of its
  // response.
  const ends = [
    theo.next('VoiceMoved'),
    room.next('LoungeSessionEnded'),
    maya.next('MusicStateChanged', ({ active }) => !active),
  ];
  expect((await removeChannel(maya, attic, voice)).status).toBe(204);
  await Promise.all(ends);
  // The event outlives its channel and only loses its location. It must stay in the list, as the
  // last test uses it.
  const [event] = (await theo.request('GET', `/api/servers/${attic}/events`)).body;
  expect(event).toMatchObject({ name: 'Attic concert', channelId: null, channelName: null });
  await room.hub.stop();
});

test('adding the music bot twice has no effect, and removing it ends the music', async () => {
  const bots = (await maya.request('GET', '/api/bots')).body.bots;
  const musicBot = bots.find(({ userName }: { userName: string }) => userName === 'dj-bot').id;
  const place = `/api/bots/${musicBot}/servers/${attic}`;
  await maya.request('POST', place);
  const role = (
    await maya.request('POST', `/api/servers/${attic}/roles`, { name: 'Band', color: null, permissions: 0 })
  ).body.id;
  await maya.request('POST', `/api/servers/${attic}/members/${musicBot}/roles/${role}`);
  // The bot now holds a role. If adding it again replaced its membership with a new one, its set
  // of roles would be empty and the count below would be 0 instead of 1.
  await maya.request('POST', place);
  const roles = (await maya.request('GET', `/api/servers/${attic}/roles`)).body;
  expect(roles.find(({ id }: { id: string }) => id === role).memberCount).toBe(1);

  const [text, voice] = [await addChannel('Text'), await addChannel('Voice')];
  await theo.hub.invoke('JoinVoice', voice);
  await theo.hub.invoke('SendMessage', text, '/play Porch Light', null, null);
  const silent = theo.next('MusicStateChanged', ({ active }) => !active);
  const alone = theo.next('VoicePresenceChanged', ({ userIds }) => !userIds.includes(musicBot));
  await maya.request('DELETE', place);
  await Promise.all([silent, alone]);
});

test('people who join a server or can see its channels again get the list of people in its voice channels', async () => {
  const voice = await addChannel('Voice');
  await maya.hub.invoke('JoinVoice', voice);
  const kofi = await signIn(server, 'kofi');
  // Resolves on the first list that shows exactly these people, in this order, in the voice
  // channel. A list that leaves the channel out counts as empty.
  const waitForPresence = (userIds: readonly string[]) =>
    kofi.next('VoicePresenceState', channels => {
      const here = channels.find(({ channelId }) => channelId === voice)?.userIds ?? [];
      return here.join() === userIds.join();
    });
  const joined = waitForPresence([maya.id]);
  const { code } = (await maya.request('POST', `/api/servers/${attic}/invites`)).body;
  await kofi.request('POST', '/api/servers/join', { code });
  await joined;

  const roles = `/api/servers/${attic}/roles`;
  // Position 0 is the default role, the only one Kofi has. Setting its permissions to 0 hides the
  // channels from him, but not from Maya, who owns the server.
  const member = (await maya.request('GET', roles)).body.find(
    ({ position }: { position: number }) => position === 0,
  );
  await maya.request('PATCH', `${roles}/${member.id}`, { permissions: 0 });
  // Maya leaves while Kofi can't see the channel. The list he gets afterwards must therefore be
  // empty, which tells it apart from the one he got on joining.
  await maya.hub.invoke('LeaveVoice', voice);
  const back = waitForPresence([]);
  await maya.request('PATCH', `${roles}/${member.id}`, { permissions: member.permissions });
  await back;
  await kofi.hub.stop();
});

test('deleting a server also deletes its messages, events and invites', async () => {
  const channel = await addChannel('Text');
  // The id of the message is taken from this event, so Theo has to be waiting and in the channel
  // before Maya posts.
  const posted = theo.next('MessageReceived', ({ channelId }) => channelId === channel);
  await theo.hub.invoke('JoinChannel', channel);
  await maya.hub.invoke('SendMessage', channel, 'Last one out locks up', null, null);
  const { id: messageId } = await posted;
  await theo.request('PUT', `/api/me/saved/${messageId}`);
  const { code } = (await maya.request('POST', `/api/servers/${attic}/invites`)).body;
  // This is the concert from the earlier test, so this test can't run alone.
  const [event] = (await maya.request('GET', `/api/servers/${attic}/events`)).body;

  expect((await maya.request('DELETE', `/api/servers/${attic}`)).status).toBe(204);
  // Theo saved the message himself, yet it must vanish from his list along with the server.
  expect((await theo.request('GET', '/api/me/saved')).body).toEqual([]);
  const report = { kind: 'message', messageId, reason: 'other' };
  expect(await theo.request('POST', '/api/reports', report)).toMatchObject({
    status: 404,
    body: { error: 'That message was deleted.' },
  });
  expect(await theo.request('GET', `/api/events/${event.id}`)).toMatchObject({
    status: 404,
    body: { error: 'That event was cancelled.' },
  });
  // The code was never used, so it stops working only because its server was deleted.
  expect((await theo.request('POST', '/api/servers/join', { code })).status).toBe(404);
});
