/*
 * Tests who may do what, against a real local server that is reached over HTTP, hub connections
 * and, once, a raw socket. All tests share one server and the sign-ins of Maya, Theo and Noor, and
 * they change its data for good: Theo blocks Noor in the second test and bans her in the third.
 * The order of the tests therefore matters, and a new test that needs Noor in Maya's server has to
 * come before her ban. Tests that kick or time out someone sign in another person for it.
 */
import { connect } from 'node:net';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { Permission } from '#contract/places/roles.ts';
import type { Channel, Server } from '#contract/places/servers.ts';
import { permissionMask } from '#rules/permissions.ts';
import { type LocalServer, startLocalServer } from './server.ts';
import { inviteFriend, openRoomHub, type Person, signIn } from './testPerson.ts';

let server: LocalServer;
let maya: Person;
let theo: Person;
let noor: Person;
/** Ids of Maya's server, its first text channel and its first voice channel. */
let porch: string;
let sofa: string;
let fireplace: string;

// Later tests rely on demo data that they don't create themselves, such as the role "Porch
// keepers".
beforeAll(async () => {
  server = await startLocalServer({ demo: true });
  [maya, theo, noor] = await Promise.all([
    signIn(server, 'maya'),
    signIn(server, 'theo'),
    signIn(server, 'noor'),
  ]);
  const servers: Server[] = (await maya.request('GET', '/api/servers')).body;
  porch = servers.find(({ ownerId }) => ownerId === maya.id)?.id ?? '';
  const channels: Channel[] = (await maya.request('GET', `/api/servers/${porch}/channels`)).body;
  // The channel list is sorted by position, so `find` returns the topmost channel of each type.
  [sofa = '', fireplace = ''] = ['Text', 'Voice'].map(kind => channels.find(({ type }) => type === kind)?.id);
});
afterAll(() => server.close());

// Noor replies in a text channel with the id of a direct message between Maya and Theo, a
// conversation she isn't part of.
test('a reply only quotes messages of the same channel or conversation', async () => {
  const between = (await maya.request('POST', '/api/dms', { userId: theo.id })).body.id;
  // The listener has to exist before the message is sent, or the event could arrive unnoticed and
  // the test would wait forever. The other tests register their listeners early for the same
  // reason.
  const secret = theo.next('DirectMessageReceived');
  await maya.hub.invoke('SendDirectMessage', between, 'Not a word to Noor', null, null);
  const { id } = await secret;

  await noor.hub.invoke('JoinChannel', sofa);
  const posted = noor.next('MessageReceived');
  await noor.hub.invoke('SendMessage', sofa, 'What was that?', null, id);
  // The message itself is still posted. Only the quote is left empty, so the private text doesn't
  // show up in the channel.
  expect(await posted).toMatchObject({ replyToAuthor: null, replyToContent: null });
});

// The conversation and its message are created before the block, because the test is about what
// Noor can still do with things that already exist.
test('a blocked person cannot reach the person who blocked them, not even by changing an old message', async () => {
  const between = (await noor.request('POST', '/api/dms', { userId: theo.id })).body.id;
  const sent = noor.next('DirectMessageReceived');
  await noor.hub.invoke('SendDirectMessage', between, 'Hello', null, null);
  const { id } = await sent;
  await theo.request('POST', `/api/blocks/${noor.id}`);
  // Each of these actions would be noticed by Theo, so the block has to refuse them just like a
  // new message.
  for (const attempt of [
    noor.hub.invoke('EditDirectMessage', id, 'Answer me!'),
    noor.hub.invoke('AddDirectReaction', id, '😠'),
    noor.hub.invoke('PinDirectMessage', id, true),
    noor.hub.invoke('DirectTyping', between),
    noor.hub.invoke('StartCall', between, false),
  ]) {
    await expect(attempt).rejects.toThrow("You can't message this person.");
  }
  // A block stops contact, but Noor can still read the old conversation.
  expect((await noor.request('GET', `/api/dms/${between}/messages`)).status).toBe(200);
});

// Maya owns the server, Theo moderates it, and Noor is an ordinary member who gets banned.
test('moderators can only grant permissions they have and ban people below them, and banned people lose all access', async () => {
  const roles: { id: string; name: string }[] = (await maya.request('GET', `/api/servers/${porch}/roles`))
    .body;
  const keepers = roles.find(({ name }) => name === 'Porch keepers')?.id;
  // The role gets exactly these three permissions, so the checks below don't depend on what the
  // demo data gave it.
  const mayNow = permissionMask([Permission.ManageRoles, Permission.BanMembers, Permission.SendMessages]);
  await maya.request('PATCH', `/api/servers/${porch}/roles/${keepers}`, { permissions: mayNow });

  const create = (permission: number) =>
    theo.request('POST', `/api/servers/${porch}/roles`, {
      name: 'Helpers',
      color: null,
      permissions: permissionMask([permission]),
    });
  // ManageRoles lets Theo create roles, but he doesn't have Administrator himself and so can't
  // hand it out. SendMessages is in his own set, so the next role is accepted.
  expect((await create(Permission.Administrator)).status).toBe(403);
  const helpers = (await create(Permission.SendMessages)).body.id;
  expect(
    (await theo.request('PATCH', `/api/servers/${porch}/roles/${helpers}`, { hoist: true })).status,
  ).toBe(204);
  // Theo can edit the role he just created, but not "Porch keepers", although he has ManageRoles.
  expect(
    (await theo.request('PATCH', `/api/servers/${porch}/roles/${keepers}`, { hoist: true })).status,
  ).toBe(403);

  const ban = (person: Person) =>
    theo.request('POST', `/api/servers/${porch}/moderation/members/${person.id}/ban`, {});
  // BanMembers doesn't reach upwards: the owner of the server can't be banned by a moderator.
  expect((await ban(maya)).status).toBe(403);

  // Noor saves a message while she can still read it. The end of the test checks that the ban
  // takes it out of her saved list too.
  const [message] = (await noor.request('GET', `/api/channels/${sofa}/messages`)).body;
  await noor.request('PUT', `/api/me/saved/${message.id}`);
  await noor.hub.invoke('JoinChannel', sofa);
  await noor.hub.invoke('JoinVoice', fireplace);
  // Waiting for this event proves that the ban also takes her out of the voice channel she is in.
  const outOfVoice = noor.next('VoiceMoved');
  expect((await ban(noor)).status).toBe(204);
  await outOfVoice;
  // Nothing can be awaited for a message that should not arrive. GetActiveCall is a round trip on
  // Noor's own connection, so a message that was wrongly sent to her before it would have arrived
  // by the time it returns.
  const overheard = vi.fn();
  noor.hub.on('MessageReceived', overheard);
  await maya.hub.invoke('SendMessage', sofa, 'She is gone', null, null);
  await noor.hub.invoke('GetActiveCall');
  expect(overheard).not.toHaveBeenCalled();
  expect((await noor.request('GET', '/api/me/saved')).body).toEqual([]);
});

// Jonas ends up in three servers: the shared one, Maya's attic, and one of his own where Maya has
// no say.
test('kicking removes someone from one server, or from every server where the moderator can kick, and signs them out', async () => {
  const jonas = await signIn(server, 'jonas');
  const attic = (await maya.request('POST', '/api/servers', { name: 'The Attic', iconColor: '#6d5cff' })).body
    .id;
  const { code } = (await maya.request('POST', `/api/servers/${attic}/invites`)).body;
  await jonas.request('POST', '/api/servers/join', { code });
  const own = (await jonas.request('POST', '/api/servers', { name: 'His own', iconColor: '#6d5cff' })).body
    .id;

  // Jonas can't kick Maya, since he has no right to do so in the servers they share.
  expect((await jonas.request('POST', `/api/users/${maya.id}/kick`)).status).toBe(403);
  // Maya kicks Jonas, the given connection has to close, and a new sign-in shows which servers he
  // still has. The new connection is returned because the next kick needs one that is open.
  const serversLeft = async (person: Person, query: string) => {
    const signedOut = new Promise(resolve => person.hub.onclose(resolve));
    expect((await maya.request('POST', `/api/users/${jonas.id}/kick${query}`)).status).toBe(204);
    await signedOut;
    const back = await signIn(server, 'jonas');
    const left: Server[] = (await back.request('GET', '/api/servers')).body;
    return { back, ids: left.map(({ id }) => id) };
  };
  // With a server id, he only loses the attic. Without one, he also loses the shared server, but
  // keeps his own.
  const { back, ids } = await serversLeft(jonas, `?serverId=${attic}`);
  expect(ids).toEqual([porch, own]);
  expect((await serversLeft(back, '')).ids).toEqual([own]);
  // The audit log starts with the newest entry, so the first one belongs to the last kick.
  const [newest] = (await maya.request('GET', `/api/servers/${porch}/moderation/audit-log`)).body;
  expect(newest).toMatchObject({ actor: 'Maya', action: 'removed', target: 'Jonas' });
});

// With channels a, b, c and d, the order c, d, b leaves out a, and the result is c, d, b, a.
test('moves channels that are missing from a new order to the end, and rejects pictures from other sites', async () => {
  const path = `/api/servers/${porch}`;
  const ids = async () =>
    (await maya.request('GET', `${path}/channels`)).body.map(({ id }: Channel) => id) as string[];
  const [first = '', second = '', ...others] = await ids();
  await maya.request('PATCH', `${path}/channels/order`, { order: [...others, second] });
  expect(await ids()).toEqual([...others, second, first]);

  // The server's icon and a channel's background follow the same rule: a link to another site is
  // refused with 400.
  const url = 'https://elsewhere.example/pixel.png';
  expect((await maya.request('PATCH', path, { iconUrl: url })).status).toBe(400);
  expect((await maya.request('PATCH', `${path}/channels/${first}/background`, { url })).status).toBe(400);
});

// Maya mentions Ada three times: when Ada can see the channel, when she can't, and after Ada has
// blocked her. Only the first may cause a push notification.
test('does not notify people of mentions if they cannot see the channel or have blocked the author', async () => {
  const ada = await signIn(server, 'ada');
  const cellar = (await maya.request('POST', '/api/servers', { name: 'Cellar', iconColor: '#6d5cff' })).body
    .id;
  const { code } = (await maya.request('POST', `/api/servers/${cellar}/invites`)).body;
  await ada.request('POST', '/api/servers/join', { code });
  // Ada has a registered phone and is away, and the first mention shows that a push gets through
  // in this state. Without that, missing pushes would prove nothing.
  await ada.request('POST', '/api/me/push-tokens', { token: 'phone', platform: 'android' });
  await ada.hub.invoke('SetAway', true);
  const [text, voice]: Channel[] = (await maya.request('GET', `/api/servers/${cellar}/channels`)).body;
  const [everyone] = (await maya.request('GET', `/api/servers/${cellar}/roles`)).body;
  const call = (words: string) => maya.hub.invoke('SendMessage', text?.id ?? '', words, null, null);
  const allow = (permissions: number) =>
    maya.request('PATCH', `/api/servers/${cellar}/roles/${everyone.id}`, { permissions });

  await call('@ada come down');
  // Taking all permissions from the role hides the channels from Ada, while Maya can still write
  // as the owner.
  await allow(0);
  await call('@ada never mind');
  await expect(maya.hub.invoke('InviteToVoice', voice?.id ?? '', ada.id)).rejects.toThrow(
    "doesn't have access",
  );
  // The permissions are restored first, so that the block is the only reason left for the third
  // push to be missing.
  await allow(everyone.permissions);
  await ada.request('POST', `/api/blocks/${maya.id}`);
  await call('@ada please');
  const pushes = server.outbox.pushes.filter(({ to }) => to === 'ada');
  expect(pushes.map(({ body }) => body)).toEqual(['@ada come down']);
  await ada.hub.stop();
});

// Rooms have a hub of their own, so the timeout is checked there, on the main hub and over HTTP.
test('a timeout also applies in 3D rooms', async () => {
  const kofi = await signIn(server, 'kofi');
  const room = await openRoomHub(server, kofi);
  await room.hub.invoke('Join', fireplace);
  // This succeeds before the timeout, which shows that the later refusals come from the timeout
  // and not from missing access.
  await room.hub.invoke('SendChat', 'Evening');
  const path = `/api/servers/${porch}/moderation/members/${kofi.id}/timeout`;
  // So many minutes would lead to a time that a Date can't represent. The request has to be
  // refused instead of failing later.
  expect((await maya.request('PUT', path, { minutes: 1e300 })).status).toBe(400);
  await maya.request('PUT', path, { minutes: 5 });
  await expect(room.hub.invoke('SendChat', 'And another thing')).rejects.toThrow('timed out');
  await expect(room.hub.invoke('React', '😠')).rejects.toThrow('timed out');
  await expect(kofi.hub.invoke('PlaySound', fireplace, 'airhorn')).rejects.toThrow('timed out');
  const note = await kofi.request('POST', `/api/rooms/${fireplace}/memories`, {
    text: 'Unfair',
    imageUrl: null,
  });
  expect([note.status, note.body.error]).toEqual([403, expect.stringContaining('timed out')]);
  await Promise.all([room.hub.stop(), kofi.hub.stop()]);
});

// Ines becomes an administrator through a new role, and the same request is then tried with five
// minutes and with none.
test('refuses a timeout for administrators, because it would have no effect', async () => {
  const ines = await signIn(server, 'ines');
  const path = `/api/servers/${porch}`;
  const permissions = permissionMask([Permission.Administrator]);
  const role = (await maya.request('POST', `${path}/roles`, { name: 'Caretakers', color: null, permissions }))
    .body;
  await maya.request('POST', `${path}/members/${ines.id}/roles/${role.id}`);
  const timeOut = (minutes: number) =>
    maya.request('PUT', `${path}/moderation/members/${ines.id}/timeout`, { minutes });
  const { status, body } = await timeOut(5);
  expect([status, body.error]).toEqual([409, expect.stringContaining('Administrators')]);
  // Zero minutes doesn't silence anyone, so it is accepted for administrators too.
  expect((await timeOut(0)).status).toBe(204);
  await ines.hub.stop();
});

// The path `//?…` can't be parsed as a URL, because it has an empty host. A raw socket sends it
// exactly as written.
test('a malformed request neither stops the server nor writes its token to the log', async () => {
  const logged = vi.spyOn(console, 'error');
  const port = Number(new URL(server.origin).port);
  // The request is sent once as plain HTTP and once as a WebSocket upgrade, which Node hands to a
  // different event.
  for (const header of ['', 'Connection: Upgrade\r\nUpgrade: websocket\r\n']) {
    await new Promise(closed => {
      const socket = connect(port, 'localhost');
      socket.write(`GET //?access_token=secret HTTP/1.1\r\nHost: porch\r\n${header}\r\n`);
      // Resetting the connection as soon as an answer arrives also checks that an abrupt
      // disconnect does no harm. The promise resolves on `close`, whichever side ends the
      // connection.
      socket.on('data', () => socket.resetAndDestroy()).on('close', closed);
    });
  }
  expect((await maya.request('GET', '/api/me')).status).toBe(200);
  expect(logged).not.toHaveBeenCalled();
});

// Robin comes in through Maya's personal invitation, so at first nothing connects Robin with Theo.
test('only friends and people who share a server can start a conversation, but existing conversations still open', async () => {
  const { code } = (await maya.request('POST', '/api/invites')).body;
  const robin = await inviteFriend(server, 'robin', code);
  const open = (one: Person, other: Person) => one.request('POST', '/api/dms', { userId: other.id });
  expect(await open(robin, theo)).toMatchObject({
    status: 403,
    body: { error: 'You must be friends or share a server.' },
  });
  const invite = (await maya.request('POST', `/api/servers/${porch}/invites`)).body;
  await robin.request('POST', '/api/servers/join', { code: invite.code });
  const { id } = (await open(robin, theo)).body;
  // After the kick they share no server again. Theo still gets the same conversation id, so the
  // rule only applies to new conversations.
  await maya.request('POST', `/api/users/${robin.id}/kick?serverId=${porch}`);
  expect((await open(theo, robin)).body.id).toBe(id);
});
