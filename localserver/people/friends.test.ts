/*
 * Tests blocking and friend requests against a running local server with demo data, using both
 * HTTP requests and hub connections. One server and two signed-in people are shared by the tests,
 * so what one test changes is still there for the next: the first ends with one of them blocked by
 * the other.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { type LocalServer, startLocalServer } from '../server.ts';
import { getNewestCode, openRoomHub, type Person, sendRequest, signIn } from '../testPerson.ts';

let server: LocalServer;
let priya: Person;
let sam: Person;

beforeAll(async () => {
  server = await startLocalServer({ demo: true });
  [priya, sam] = await Promise.all([signIn(server, 'priya'), signIn(server, 'sam')]);
});
afterAll(() => server.close());

test('blocking someone ends their visit and the call with them, and hides from them what the user plays', async () => {
  // The visitor needs a second connection for the room, besides the main one that takes the call.
  const room = await openRoomHub(server, sam);
  const { id } = await sam.hub.invoke('RequestDenEntry', priya.id);
  await priya.hub.invoke('RespondDenEntry', id, true);
  await room.hub.invoke('JoinDen', priya.id);
  expect((await priya.request('GET', '/api/me/highlights')).body.visitors).toEqual([sam.id]);
  // Starts listening before the game is set, or the event could arrive before anyone waits for it.
  const playing = sam.next('ActivityChanged', games => games?.[priya.id] === 'Paper Harbor');
  await priya.hub.invoke('SetActivity', 'Paper Harbor');
  await playing;

  const { id: conversationId } = (await sam.request('POST', '/api/dms', { userId: priya.id })).body;
  await sam.hub.invoke('StartCall', conversationId, false);
  await priya.hub.invoke('AcceptCall', conversationId);
  for (const { hub } of [sam, priya]) await hub.invoke('JoinCall', conversationId);

  // All three waits are set up before the block, since the events may arrive before its response
  // does.
  const ends = [sam.next('CallEnded'), room.next('LoungeSessionEnded'), sam.next('FriendsChanged')];
  await priya.request('POST', `/api/blocks/${sam.id}`);
  await Promise.all(ends);
  // Asks the server for the activity again, so the check looks at a list made after the block.
  const hidden = sam.next('ActivityChanged');
  await sam.hub.invoke('RequestPresence');
  expect(await hidden).not.toHaveProperty(priya.id);
  expect((await priya.request('GET', '/api/me/highlights')).body.visitors).toEqual([]);
  await room.hub.stop();
});

test('repeating a friend request does not notify the other person again', async () => {
  const otis = await signIn(server, 'otis');
  // Removes any existing friendship first, so that the first request below really is a new one.
  await otis.request('DELETE', `/api/friends/${sam.id}`);
  const callback = vi.fn();
  otis.hub.on('FriendRequestReceived', callback);
  const asked = () => sam.request('POST', '/api/friends/request', { userName: 'otis' });
  // The second request starts only after the first is answered. Both succeed, so a repeat isn't
  // reported as an error.
  expect([(await asked()).status, (await asked()).status]).toEqual([204, 204]);
  // This call makes a round trip on the recipient's connection, which gives a second notice time
  // to arrive before the count is checked.
  await otis.hub.invoke('GetActiveCall');
  expect(callback).toHaveBeenCalledTimes(1);
});

test('does not send a friend request to someone who is still waiting for access', async () => {
  const form = { userName: 'mika', inviteCode: null, password: 'porch-light', email: 'mika@example.org' };
  const { pendingToken: token } = (await sendRequest(server, 'POST', '/api/auth/register', form)).body;
  const code = getNewestCode(server);
  const { body } = await sendRequest(server, 'POST', '/api/auth/verify-registration', { token, code });
  // Makes sure that the account exists and is waiting. Otherwise the 404 below could just mean
  // that registration had failed.
  expect(body.awaitingApproval).toBe(true);
  expect((await sam.request('POST', '/api/friends/request', { userName: 'mika' })).status).toBe(404);
});
