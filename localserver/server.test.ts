/*
 * Tests the local server from the outside, through HTTP requests and hub calls against one running
 * instance with demo data. The server, two signed-in people and the channel ids are set up once
 * and shared, so what a test changes stays changed for those after it. Tests that change a
 * password or set up an authenticator therefore use other accounts than the two shared ones. Order
 * still matters: one account signs in with its first password near the top and has it changed in a
 * later test.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type LocalServer, startLocalServer } from './server.ts';
import { getAuthenticatorCode, getNewestCode, type Person, sendRequest, signIn } from './testPerson.ts';

let server: LocalServer;
let sam: Person;
let maya: Person;
let porch: string;
/**
 * Maps the channel names of the first server to their ids, which are read from the running server.
 */
const channels = new Map<string, string>();

beforeAll(async () => {
  server = await startLocalServer({ demo: true });
  [sam, maya] = await Promise.all([signIn(server, 'sam'), signIn(server, 'maya')]);
  // Sam must be signed in by now, as both lists are requested with his session.
  porch = (await sam.request('GET', '/api/servers')).body[0].id;
  for (const { name, id } of (await sam.request('GET', `/api/servers/${porch}/channels`)).body)
    channels.set(name, id);
});
afterAll(() => server.close());

const channel = (name: string) => channels.get(name) ?? '';
test('a refresh token works until the next one is used, and no token works after signing out', async () => {
  const credentials = { userName: 'noor', password: 'porchlight', trustedDeviceToken: null };
  const refresh = (refreshToken: string) =>
    sendRequest(server, 'POST', '/api/auth/refresh', { refreshToken });
  const first = (await sendRequest(server, 'POST', '/api/auth/login', credentials)).body;
  // Stands for an answer that never reached the client, which therefore still holds the first
  // token and tries again with it.
  const lost = (await refresh(first.refreshToken)).body;
  const second = (await refresh(first.refreshToken)).body;
  // The repeated request gets the same successor, so a retry doesn't split the session into two.
  expect(second.refreshToken).toBe(lost.refreshToken);
  // Using the successor proves that the client received it. From here on, the first token is
  // refused.
  const third = (await refresh(second.refreshToken)).body;
  expect((await refresh(first.refreshToken)).status).toBe(401);
  const me = () => sendRequest(server, 'GET', '/api/me', undefined, third.accessToken);
  expect((await me()).body.userName).toBe('noor');

  // Signs out with the old token, which a window may still have while another window renews the session.
  await sendRequest(server, 'POST', '/api/auth/logout', { refreshToken: second.refreshToken });
  // The logout named the second token, yet the third and its access token stop working too,
  // because the whole session ends.
  expect([(await me()).status, (await refresh(third.refreshToken)).status]).toEqual([401, 401]);
});

test('refuses a wrong password', async () => {
  const credentials = { userName: 'sam', password: 'guess', trustedDeviceToken: null };
  expect((await sendRequest(server, 'POST', '/api/auth/login', credentials)).status).toBe(401);
});

test('a large upload without a session gets an error message', async () => {
  const form = new FormData();
  // The 20 MB go to an endpoint that expects a small JSON body. The client must still receive a
  // readable answer instead of a broken connection.
  form.set('file', new File([new Uint8Array(20_000_000)], 'login'));
  const answer = await fetch(`${server.origin}/api/auth/login`, { method: 'POST', body: form });
  expect([answer.status, await answer.json()]).toEqual([413, { error: "That's too large." }]);
});

test('a trusted device needs no second factor until the password changes, and every code works only once', async () => {
  const ines = await signIn(server, 'ines');
  const { secret } = (await ines.request('POST', '/api/me/mfa/setup')).body;
  // Kept for later: confirming the setup spends this code, and the attempt to turn the
  // authenticator off further down must fail with it.
  const code = getAuthenticatorCode(secret);
  const { recoveryCodes } = (await ines.request('POST', '/api/me/mfa/setup/verify', { code })).body;

  const login = (trustedDeviceToken: string | null) =>
    sendRequest(server, 'POST', '/api/auth/login', {
      userName: 'ines',
      password: 'porchlight',
      trustedDeviceToken,
    });
  // The password alone yields only a challenge here, which has to be answered with a code before
  // there is a session.
  const { challengeToken } = (await login(null)).body;
  const verify = (code: string) =>
    sendRequest(server, 'POST', '/api/auth/mfa/verify', { challengeToken, code, trustDevice: true });
  // A wrong code doesn't use up the challenge, since the next line succeeds with the same one.
  expect((await verify('nonsense')).status).toBe(400);
  const { trustedDeviceToken } = (await verify(recoveryCodes[0])).body;
  // With the device token, the answer contains the user straight away instead of another
  // challenge.
  expect((await login(trustedDeviceToken)).body.user.userName).toBe('ines');
  expect((await ines.request('GET', '/api/me/mfa')).body).toEqual({
    enabled: true,
    recoveryCodesRemaining: 9,
  });

  // These two endpoints don't take a recovery code. The count afterwards must still be 9, so a
  // refused attempt doesn't spend the code either.
  for (const path of ['recovery-codes', 'setup/verify'])
    expect((await ines.request('POST', `/api/me/mfa/${path}`, { code: recoveryCodes[1] })).status).toBe(400);
  expect((await ines.request('GET', '/api/me/mfa')).body.recoveryCodesRemaining).toBe(9);

  // Someone who saw a code can't use it again, not even if they type it with a space, as apps show it.
  const disable = (given: string) =>
    ines.request('POST', '/api/me/mfa/disable', { code: `${given.slice(0, 3)} ${given.slice(3)}` });
  expect((await disable(code)).status).toBe(400);

  const passwords = { currentPassword: 'porchlight', newPassword: 'another light' };
  await ines.request('POST', '/api/me/password', passwords);
  // The same device token that skipped the second factor above. Only the password has changed
  // since then.
  const again = { userName: 'ines', password: 'another light', trustedDeviceToken };
  expect((await sendRequest(server, 'POST', '/api/auth/login', again)).body.mfaRequired).toBe(true);
});

test('a password change ends all sign-ins with the old password, even those still in progress', async () => {
  const noor = await signIn(server, 'noor');
  const credentials = { userName: 'noor', password: 'porchlight', trustedDeviceToken: null };
  const passwords = { currentPassword: 'porchlight', newPassword: 'another light' };
  // Not awaited, so that the sign-ins below overlap with the change.
  const changed = noor.request('POST', '/api/me/password', passwords);
  const tries: ReturnType<typeof sendRequest>[] = [];
  // `wait` resolves to undefined after 5 ms, so the loop starts another sign-in about every 5 ms
  // until the password request has its answer.
  while ((await Promise.race([changed, wait(5)])) === undefined)
    tries.push(sendRequest(server, 'POST', '/api/auth/login', credentials));
  expect((await changed).status).toBe(204);
  // Depending on when it ran, a sign-in was either refused or got a token. A refused one has no
  // token, so "none" takes its place, and both cases must end in 401.
  for (const { body } of await Promise.all(tries))
    expect((await sendRequest(server, 'GET', '/api/me', undefined, body.accessToken ?? 'none')).status).toBe(
      401,
    );
});

test('an access request from before an authenticator was set up no longer signs the user in', async () => {
  // A separate session that hides the shared `maya` within this test.
  const maya = await signIn(server, 'maya');
  const invite = async () => (await maya.request('POST', '/api/invites')).body.code;
  const form = { userName: 'alba', inviteCode: null, password: 'porch-light', email: 'alba@example.org' };
  const { pendingToken } = (await sendRequest(server, 'POST', '/api/auth/register', form)).body;
  // The code is looked up without naming a recipient, so it has to be read before the server sends
  // another one.
  const verification = { token: pendingToken, code: getNewestCode(server) };
  const first = (await sendRequest(server, 'POST', '/api/auth/verify-registration', verification)).body
    .requestToken;
  const credentials = { userName: 'alba', password: 'porch-light', trustedDeviceToken: null };
  // Signing in while still waiting for access gives a second request token. Both now belong to the
  // same account, and only the first is redeemed before the authenticator exists.
  const second = (await sendRequest(server, 'POST', '/api/auth/login', credentials)).body.requestToken;
  // Each call uses a fresh invite. Otherwise the second one could fail because of a spent invite,
  // which would prove nothing about the request token.
  const redeem = async (token: string) =>
    sendRequest(server, 'POST', '/api/auth/redeem-invite', { token, inviteCode: await invite() });
  const { accessToken } = (await redeem(first)).body;
  const { secret } = (await sendRequest(server, 'POST', '/api/me/mfa/setup', undefined, accessToken)).body;
  const code = getAuthenticatorCode(secret);
  await sendRequest(server, 'POST', '/api/me/mfa/setup/verify', { code }, accessToken);
  // Compares the message and not just the status, so that a refusal for some other reason doesn't
  // pass.
  expect((await redeem(second)).body.error).toBe('This request has expired. Please sign in again.');
});

test('turning off the authenticator removes all trusted devices', async () => {
  const theo = await signIn(server, 'theo');
  const setUp = async (person: Person) => {
    const code = getAuthenticatorCode((await person.request('POST', '/api/me/mfa/setup')).body.secret);
    return (await person.request('POST', '/api/me/mfa/setup/verify', { code })).body.recoveryCodes;
  };
  const login = async (trustedDeviceToken: string | null) =>
    (
      await sendRequest(server, 'POST', '/api/auth/login', {
        userName: 'theo',
        password: 'porchlight',
        trustedDeviceToken,
      })
    ).body;
  // Two recovery codes are needed, as each works once: the first completes the sign-in that trusts
  // the device, the second turns the authenticator off.
  const [first, second] = await setUp(theo);
  const given = { challengeToken: (await login(null)).challengeToken, code: first, trustDevice: true };
  const { trustedDeviceToken } = (await sendRequest(server, 'POST', '/api/auth/mfa/verify', given)).body;
  await theo.request('POST', '/api/me/mfa/disable', { code: second });
  // The authenticator has to be on again for the check below. Without one, a sign-in wouldn't ask
  // for a second factor, whether or not the device was still trusted.
  await setUp(await signIn(server, 'theo'));
  expect((await login(trustedDeviceToken)).mfaRequired).toBe(true);
});

test('an e-mailed code stops working after five wrong attempts', async () => {
  await sendRequest(server, 'POST', '/api/auth/forgot', { userName: 'kofi' });
  const reset = async (code: string) =>
    (
      await sendRequest(server, 'POST', '/api/auth/reset-otp', {
        userName: 'kofi',
        code,
        newPassword: 'a new one',
      })
    ).status;
  // The right code is read before the wrong attempts, so the last line shows that they made this
  // very code useless.
  const code = getNewestCode(server);
  for (let wrong = 0; wrong < 5; wrong += 1) expect(await reset('nonsense')).toBe(400);
  expect(await reset(code)).toBe(400);
});

test('a password reset code stops working when the address or the password changes', async () => {
  const priya = await signIn(server, 'priya');
  const reset = async (code: string) => {
    const form = { userName: 'priya', code, newPassword: 'let me in' };
    return (await sendRequest(server, 'POST', '/api/auth/reset-otp', form)).status;
  };
  const requestCode = async () => {
    await sendRequest(server, 'POST', '/api/auth/forgot', { userName: 'priya' });
    return getNewestCode(server);
  };
  // Has to be saved now, because the address change below sends a code of its own, which then
  // becomes the newest.
  const sentToOld = await requestCode();
  await priya.request('POST', '/api/me/email-change', { email: 'priya@elsewhere.example' });
  await priya.request('POST', '/api/me/email-change/confirm', { code: getNewestCode(server) });
  expect(await reset(sentToOld)).toBe(400);

  // Requested after the address change, so the only thing that can invalidate this code is the new
  // password.
  const beforeNewPassword = await requestCode();
  const passwords = { currentPassword: 'porchlight', newPassword: 'another light' };
  expect((await priya.request('POST', '/api/me/password', passwords)).status).toBe(204);
  expect(await reset(beforeNewPassword)).toBe(400);
  // The counterpart to the two refusals: with the same form, a fresh code works. The 400s above
  // were thus caused by the outdated codes and not by the rest of the request.
  expect(await reset(await requestCode())).toBe(204);
});

test('people register with an e-mailed code, wait for access, and get in with an invite', async () => {
  const form = {
    password: 'long enough',
    note: '',
    website: '',
    displayName: 'Robin',
    email: 'robin@example.org',
  };
  const pending = await sendRequest(server, 'POST', '/api/auth/register', {
    ...form,
    userName: 'robin',
    inviteCode: null,
  });
  const token = pending.body.pendingToken;
  // A mistyped code doesn't end the registration, as the same token is accepted right afterwards.
  expect(
    (await sendRequest(server, 'POST', '/api/auth/verify-registration', { token, code: 'nonsense' })).status,
  ).toBe(400);
  const waiting = await sendRequest(server, 'POST', '/api/auth/verify-registration', {
    token,
    code: getNewestCode(server),
  });
  // Confirming the address isn't enough without an invite. The answer carries a request token that
  // can be redeemed later.
  expect(waiting.body).toMatchObject({ awaitingApproval: true });

  const { code } = (await sam.request('POST', '/api/invites')).body;
  const invited = { token: waiting.body.requestToken, inviteCode: code };
  const admitted = await sendRequest(server, 'POST', '/api/auth/redeem-invite', invited);
  expect(admitted.body.user).toMatchObject({ userName: 'robin', displayName: 'Robin' });
  // Sending the same request token and invite again must not admit anyone a second time.
  expect((await sendRequest(server, 'POST', '/api/auth/redeem-invite', invited)).status).toBe(400);
});

test('history comes in pages of 50, oldest first, without gaps or repeats', async () => {
  const path = `/api/channels/${channel('the-sofa')}/messages`;
  const ids: number[] = [];
  for (;;) {
    // `ids[0]` is the oldest message so far. The first request has no `before` and returns the
    // newest page.
    const page = (await sam.request('GET', ids.length ? `${path}?before=${ids[0]}` : path)).body;
    // Pages run from old to new, but each further page is older than the last, so it goes in front
    // as a whole.
    ids.unshift(...page.map(({ id }: { id: number }) => id));
    // A short page is the last one. If the total is a multiple of 50, an empty page ends the loop.
    if (page.length < 50) break;
    expect(page).toHaveLength(50);
  }
  // Makes sure that the history spans more than four full pages, as a short one would hardly test
  // the paging.
  expect(ids.length).toBeGreaterThan(200);
  // The set drops repeats and the sort puts the ids in ascending order, so the lists are equal
  // only if neither was necessary.
  expect(ids).toEqual([...new Set(ids)].sort((one, other) => one - other));
});

test('the sender of a message also gets it, and people in other channels learn that there is something new', async () => {
  const channelId = channel('the-sofa');
  await sam.hub.invoke('JoinChannel', channelId);
  // Both start listening before the message is sent, because the events can arrive before the call
  // returns.
  const atSam = sam.next('MessageReceived');
  // Maya hasn't joined the channel yet, so she gets a notice without the message itself.
  const atMaya = maya.next('ServerActivity');
  await sam.hub.invoke('SendMessage', channelId, 'Blanket’s already by the door', null, null);
  const message = await atSam;
  expect(message).toMatchObject({ authorId: sam.id, content: 'Blanket’s already by the door', channelId });
  expect(await atMaya).toEqual({ serverId: porch, channelId });

  await maya.hub.invoke('JoinChannel', channelId);
  const reaction = sam.next('MessageReactionNotification');
  const reactions = sam.next('ReactionsUpdated');
  await maya.hub.invoke('AddReaction', message.id, '🧡');
  expect(await reaction).toMatchObject({ reactorName: 'Maya', emoji: '🧡', channelId });
  expect((await reactions).reactions).toEqual([{ emoji: '🧡', userIds: [maya.id] }]);
  // Maya can see the message and react to it, but it is Sam's, so editing it fails.
  await expect(maya.hub.invoke('EditMessage', message.id, 'No blanket')).rejects.toThrow(
    'HubException: Only the author',
  );
});

test('unread counts follow the read mark, which only moves forward, and ignore the user’s own messages', async () => {
  const channelId = channel('kitchen-table');
  const unread = async () => (await sam.request('GET', '/api/me/unread')).body.channels[channelId];
  expect(await unread()).toBe(3);
  const page = (await sam.request('GET', `/api/channels/${channelId}/messages`)).body;
  const read = (messageId: number) => sam.request('POST', `/api/channels/${channelId}/read`, { messageId });
  // Marks everything as read up to the last message but one, which leaves one unread.
  await read(page.at(-2).id);
  await sam.hub.invoke('SendMessage', channelId, 'From elsewhere', null, null);
  // Still 1, since Sam's own message is newer than the mark but doesn't count.
  expect(await unread()).toBe(1);
  // The first message of the page lies before the mark. If the mark moved back, the count would
  // rise again.
  await read(page[0].id);
  expect(await unread()).toBe(1);
  await read(0);
  // After a read with id 0, the channel is absent from the answer, so the count is undefined and
  // not 0.
  expect(await unread()).toBeUndefined();
});

test('strangers cannot read, write or listen, and members can only do what they have permission for', async () => {
  const ada = await signIn(server, 'ada');
  // The second server on Sam's list, which Ada doesn't belong to.
  const league = (await sam.request('GET', '/api/servers')).body[1].id;
  const matchDay = (await sam.request('GET', `/api/servers/${league}/channels`)).body[0].id;
  expect((await ada.request('GET', `/api/channels/${matchDay}/messages`)).status).toBe(403);
  await expect(ada.hub.invoke('JoinChannel', matchDay)).rejects.toThrow('not a member');
  await expect(ada.hub.invoke('SendMessage', matchDay, 'Hello?', null, null)).rejects.toThrow('not a member');
  expect((await ada.request('DELETE', `/api/servers/${porch}/channels/${channel('the-sofa')}`)).status).toBe(
    403,
  );
  expect((await sendRequest(server, 'GET', '/api/servers')).status).toBe(401);

  const conversation = (await sam.request('GET', '/api/dms')).body[0].id;
  // The answer is 404 and not 403, so it doesn't confirm that the conversation exists.
  expect((await ada.request('GET', `/api/dms/${conversation}/messages`)).status).toBe(404);
  await ada.hub.stop();
});

test('serves uploads to anyone, in full or by range, but never as a web page', async () => {
  const upload = async (name: string, type: string) => {
    const form = new FormData();
    // Each digit equals its own offset, so the expected text of a range can be read from its
    // numbers: bytes 2 to 4 are "234".
    form.append('file', new File(['0123456789'], name, { type }));
    const headers = { Authorization: `Bearer ${sam.accessToken}` };
    const answer = await fetch(`${server.origin}/api/uploads`, { method: 'POST', body: form, headers });
    return answer.json();
  };
  const song = await upload('song.mp3', 'audio/mpeg');
  expect(song).toMatchObject({ name: 'song.mp3', type: 'audio/mpeg', size: 10 });
  expect(song.url).toMatch(/^\/api\/uploads\/[0-9a-f]{32}\.mp3$/);
  // The cases cover a closed range, an open end, the last two bytes and a start beyond the 10
  // bytes, which can't be served.
  for (const [range, status, text] of [
    ['bytes=2-4', 206, '234'],
    ['bytes=7-', 206, '789'],
    ['bytes=-2', 206, '89'],
    ['bytes=12-', 416, ''],
  ] as const) {
    // Sent without an access token, unlike the upload.
    const part = await fetch(server.origin + song.url, { headers: { Range: range } });
    expect([part.status, await part.text()]).toEqual([status, text]);
    expect(part.headers.get('access-control-allow-origin')).toBe('*');
  }

  // Browsers revalidate the file at every use, but don't download it again.
  const { headers } = await fetch(server.origin + song.url);
  const again = { 'If-None-Match': headers.get('etag') ?? '' };
  expect([
    headers.get('cache-control'),
    (await fetch(server.origin + song.url, { headers: again })).status,
  ]).toEqual(['no-cache', 304]);

  // The line break would start a header of its own if the name were copied into the response as it
  // is. The curly and straight quotes and the brackets also need encoding.
  const name = 'Maya’s "plan"\r\nX-Bad: (1).pdf';
  const plan = await fetch(server.origin + (await upload(name, 'application/pdf')).url);
  // The pattern allows only word characters, dots, hyphens and percent signs up to the end, so
  // everything else has to arrive percent-encoded. Decoding must then give back the exact name.
  const named = /^inline; filename\*=UTF-8''([\w.%-]+)$/.exec(plan.headers.get('content-disposition') ?? '');
  expect(decodeURIComponent(named?.[1] ?? '')).toBe(name);

  const page = await fetch(server.origin + (await upload('page.html', 'text/html')).url);
  // The declared type is dropped and the file is offered as a download. Shown as HTML, its scripts
  // would run with the origin of the server.
  expect(page.headers.get('content-type')).toBe('application/octet-stream');
  expect(page.headers.get('content-disposition')).toBe('attachment');
});

test('unsupported endpoints respond with 501', async () => {
  // The status tells a client that the feature isn't available here, as opposed to a failed
  // sign-in.
  expect((await sendRequest(server, 'POST', '/api/auth/google/complete', {})).status).toBe(501);
});
