/*
 * Tests the admin console mostly through HTTP requests to a real local server with demo data,
 * which is started anew for each test. Before each one, maya, the owner, signs in and turns on
 * multi-factor authentication, because unlocking needs a code. The tests then call unlock for a
 * function that sends requests with the console's token, and check the effect on other people's
 * requests and live connections. The clock stands still unless a test calls pass, so expiry times
 * can be compared exactly. The test of the idle limits skips HTTP and calls guardConsole itself.
 */
import { get } from 'node:http';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { adminEndpoints } from '#contract/installation/admin.ts';
import { Database } from '../database.ts';
import { DEMO_PASSWORD } from '../demoData/addDemoData.ts';
import { addAccount } from '../people/directory.ts';
import { type LocalServer, startLocalServer } from '../server.ts';
import { getAuthenticatorCode, getNewestCode, type Person, sendRequest, signIn } from '../testPerson.ts';
import { guardConsole } from './console.ts';

let server: LocalServer;
let maya: Person;
let secret: string;
let time: number;

const STEP_MS = 30_000;
const MINUTE_MS = 60_000;

// Fakes nothing but Date. Real timers have to go on running, because the server and the
// connections keep working while a test waits for them.
beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  server = await startLocalServer({ demo: true });
  maya = await signIn(server, 'maya');
  secret = (await maya.request('POST', '/api/me/mfa/setup')).body.secret;
  await maya.request('POST', '/api/me/mfa/setup/verify', { code: getAuthenticatorCode(secret) });
  time = Date.now();
});
afterEach(async () => {
  await server.close();
  vi.useRealTimers();
});

function pass(ms: number) {
  time += ms;
  vi.setSystemTime(time);
}

const tryUnlock = (password: string, code: string) =>
  maya.request('POST', '/api/admin/unlock', { password, code });

/** Unlocks the owner's console. Returns a function that sends requests to it. */
async function unlock() {
  // A code works once, and the setup has already used the one for the current step. The next step
  // of 30 seconds gives a new one.
  pass(STEP_MS);
  const { token } = (await tryUnlock(DEMO_PASSWORD, getAuthenticatorCode(secret))).body;
  return (method: string, path: string, body?: unknown) =>
    sendRequest(server, method, `/api/admin/${path}`, body, maya.accessToken, { 'X-Admin-Session': token });
}

test('the console exists only for the owner, who has to unlock it first', async () => {
  const sam = await signIn(server, 'sam');
  // Fills each placeholder with x, so users/{userId} becomes users/x. No such user has to exist,
  // because the guard refuses before the path or the empty body is looked at.
  const calls = Object.values(adminEndpoints).map(
    ({ method, path }) => [method, path.replace(/\{\w+\}/g, 'x')] as const,
  );
  for (const [method, path] of calls) {
    const body = method === 'GET' ? undefined : {};
    expect([path, (await sam.request(method, path, body)).status]).toEqual([path, 404]);
    // These paths answer the owner even while the console is locked, so 403 isn't expected from
    // them.
    if (/status|unlock/.test(path)) continue;
    expect([path, (await maya.request(method, path, body)).status]).toEqual([path, 403]);
  }
  const console = await unlock();
  const { events } = (await console('GET', 'events?type=denied')).body;
  // One entry per call by sam. The 403 answers to maya add none, because guardConsole logs only
  // people who aren't owners.
  expect(events).toHaveLength(calls.length);
  expect(events[0]).toMatchObject({ actorName: 'sam', ip: expect.stringMatching(/^(127\.0\.0\.1|::1)$/) });
});

test('a code unlocks the console once, and five wrong attempts lock it for 15 minutes', async () => {
  pass(STEP_MS);
  const code = getAuthenticatorCode(secret);
  expect((await tryUnlock(DEMO_PASSWORD, code)).status).toBe(200);
  // The code was right a moment ago but is used up, so this is the first wrong attempt. The unlock
  // before it had set the count to zero.
  expect((await tryUnlock(DEMO_PASSWORD, code)).status).toBe(400);
  pass(STEP_MS);
  // Four more make five. The wrong password keeps these codes from being redeemed, so the right
  // password with the same code is refused below only because of the lock.
  for (let wrong = 0; wrong < 4; wrong += 1) await tryUnlock('guess', getAuthenticatorCode(secret));
  expect((await tryUnlock(DEMO_PASSWORD, getAuthenticatorCode(secret))).status).toBe(429);
  expect((await maya.request('GET', '/api/admin/status')).body.lockedUntil).toBe(
    new Date(time + 15 * 60_000).toISOString(),
  );
});

test('the console locks after ten idle minutes, even if the live page is open, and after thirty minutes in any case', () => {
  // An empty database and a direct call are enough here. The guard turns away anyone but an Owner,
  // so addAccount has to give this first account that role for the true results below.
  const database = new Database();
  const user = addAccount(database, { userName: 'ada', email: '', passwordHash: '' });
  const client = { ip: '', userAgent: '' };
  const isOpenFor = (name: string) => {
    try {
      guardConsole(database, { name, user, client, adminSession: 'token' });
      return true;
    } catch {
      return false;
    }
  };
  const open = () => {
    const now = Date.now();
    database.installation.consoles.set('token', { userId: user.id, unlockedAt: now, lastUsed: now });
  };
  open();
  // The live request at 6 minutes passes but leaves lastUsed at 0, so the console closes at 10. If
  // it counted as use, the console would stay open until 16.
  pass(6 * MINUTE_MS);
  expect(isOpenFor('adminLive')).toBe(true);
  pass(4 * MINUTE_MS);
  expect(isOpenFor('adminLive')).toBe(false);

  open();
  // Each step stays below the idle limit and renews lastUsed. At 8, 16 and 24 minutes the console
  // is open; at 32 the idle limit would allow 34, but the total of 30 has passed.
  for (const isOpen of [true, true, true, false]) {
    pass(8 * MINUTE_MS);
    expect(isOpenFor('adminHealth')).toBe(isOpen);
  }
});

test('disabling an account signs its user out immediately, and blocks sign-ins until it is enabled again', async () => {
  const [sam, console] = [await signIn(server, 'sam'), await unlock()];
  const login = () =>
    sendRequest(server, 'POST', '/api/auth/login', {
      userName: 'sam',
      password: DEMO_PASSWORD,
      trustedDeviceToken: null,
    });
  const { refreshToken } = (await login()).body;
  // Listens before the account is disabled, or the closing could be missed.
  const closed = new Promise(resolve => sam.hub.onclose(resolve));
  const conversationId = (await sam.request('POST', '/api/dms', { userId: maya.id })).body.id;
  const later = {
    conversationId,
    content: 'One more thing',
    sendAt: new Date(time + MINUTE_MS).toISOString(),
  };
  expect((await sam.request('POST', '/api/me/scheduled', later)).status).toBe(204);
  expect((await console('POST', `users/${sam.id}/disable`, { reason: 'Loud' })).status).toBe(204);
  await closed;
  expect((await sam.request('GET', '/api/me')).status).toBe(401);
  const renewal = await sendRequest(server, 'POST', '/api/auth/refresh', { refreshToken });
  expect(renewal.status).toBe(401);
  expect((await login()).body).toEqual({ error: 'This account is disabled.' });

  const due = maya.next('ScheduledSent');
  // Due in the same conversation at the same moment as sam's message. Once it has arrived, sam's
  // has had its chance to be sent, so its absence means that it was held back.
  await maya.request('POST', '/api/me/scheduled', { ...later, content: 'Quiet at last' });
  pass(MINUTE_MS);
  await due;
  const lastMessages = (await maya.request('GET', `/api/dms/${conversationId}/messages`)).body.slice(-2);
  const texts = lastMessages.map(({ content }: { content: string }) => content);
  expect([texts.includes('One more thing'), texts.at(-1)]).toEqual([false, 'Quiet at last']);
  await console('POST', `users/${sam.id}/enable`, {});
  expect((await login()).status).toBe(200);

  expect((await console('POST', `users/${maya.id}/disable`, {})).status).toBe(409);
  expect((await console('GET', 'users/nobody')).status).toBe(409);
  const { events } = (await console('GET', `events?type=actions&user=${sam.id}`)).body;
  expect(events.map(({ type, detail }: { type: string; detail: string }) => [type, detail])).toEqual([
    ['admin.user_enabled', null],
    ['admin.user_disabled', 'Loud'],
  ]);
});

/** Returns the status that a client with this address gets. */
const statusAt = (localAddress: string, path: string) =>
  new Promise((resolve, reject) => {
    // The local addresses used below are IPv4, while localhost could resolve to an IPv6 address
    // that they can't connect to.
    const url = new URL(path, server.origin.replace('localhost', '127.0.0.1'));
    get(url, { localAddress, agent: false }, ({ statusCode }) => resolve(statusCode)).on('error', reject);
  });

test('refuses all requests from a blocked address, and does not let the owner block their own', async () => {
  const console = await unlock();
  const block = (range: string) => console('POST', 'blocked-addresses', { range, reason: '', days: 1 });
  const { events } = (await console('GET', 'events?type=unlock')).body;
  // The first is the address the owner unlocked the console from. The fourth lacks a part, and the
  // fifth has a prefix longer than the 32 bits of an IPv4 address.
  for (const range of [events[0].ip, '127.0.0.0/8', '104.16.1.1', '1.2.3', '1.2.3.4/33', '::/0']) {
    expect([range, (await block(range)).status]).toEqual([range, 400]);
  }
  expect(await statusAt('127.0.0.9', '/api/auth/google/config')).toBe(200);
  // A /30 leaves two bits free, so this covers the last parts 8 to 11: 9 is inside, and 12 is the
  // first address after it.
  expect((await block('127.0.0.8/30')).status).toBe(204);
  expect(await statusAt('127.0.0.9', '/api/auth/google/config')).toBe(403);
  expect(await statusAt('127.0.0.12', '/api/auth/google/config')).toBe(200);
  const { events: ofRange } = (await console('GET', 'events?type=all&ip=127.0.0.8%2F30')).body;
  expect(ofRange).toMatchObject([{ type: 'ip.blocked_request', ip: '127.0.0.9' }]);
  pass(86_400_000);
  expect(await statusAt('127.0.0.9', '/api/auth/google/config')).toBe(200);
});

test('deleting a reported message also blocks its file, and keeps a copy of the text for the owner', async () => {
  const [sam, theo, console] = [await signIn(server, 'sam'), await signIn(server, 'theo'), await unlock()];
  const form = new FormData();
  // The bytes begin like a Windows program while the type says PNG, which gets the upload the
  // type_mismatch flag checked below. The text has 13 bytes, the size sent with the message.
  form.append('file', new File(['MZ, a program'], 'soup.png', { type: 'image/png' }));
  const headers = { Authorization: `Bearer ${theo.accessToken}` };
  const { url } = await (
    await fetch(`${server.origin}/api/uploads`, { method: 'POST', body: form, headers })
  ).json();
  const { id: between } = (await theo.request('POST', '/api/dms', { userId: sam.id })).body;
  const received = sam.next('DirectMessageReceived');
  const file = { url, name: 'soup.png', type: 'image/png', size: 13 };
  await theo.hub.invoke('SendDirectMessage', between, 'Free soup', file, null);
  await sam.request('POST', '/api/reports', { kind: 'dm', messageId: (await received).id, reason: 'scam' });

  const flagged = (await console('GET', 'files?filter=flagged&search=THE')).body;
  expect(flagged.files).toMatchObject([
    { originalName: 'soup.png', flag: 'type_mismatch', userName: 'theo' },
  ]);
  const waiting = (await console('GET', 'reports?status=open')).body;
  const [report] = waiting.reports;
  expect(report).toMatchObject({ content: 'Free soup', contentLive: true, targetName: 'theo' });
  const deleted = sam.next('DirectMessageDeleted');
  const closing = { outcome: 'resolved', note: '', removeContent: true };
  await console('POST', `reports/${report.id}/close`, closing);
  await deleted;
  expect((await fetch(server.origin + url)).status).toBe(404);
  expect((await console('POST', `reports/${report.id}/close`, closing)).status).toBe(409);
  // Compares with the earlier count, so the test doesn't depend on how many open reports the demo
  // data has.
  const { reports, open } = (await console('GET', 'reports?status=closed')).body;
  expect([open, reports]).toMatchObject([
    waiting.open - 1,
    [{ content: 'Free soup', contentLive: false, closedBy: 'maya' }],
  ]);
});

test('newcomers need an invite or the owner’s approval, and cannot sign up while sign-ups are paused', async () => {
  const console = await unlock();
  const register = async (userName: string, inviteCode: string | null) => {
    const form = { userName, inviteCode, password: 'porch-light', email: `${userName}@example.org` };
    const begin = () => sendRequest(server, 'POST', '/api/auth/register', form);
    // Registers twice, like someone who closed the page before the code arrived.
    await begin();
    const { status, body } = await begin();
    if (status !== 200) return { status, body };
    const verification = { token: body.pendingToken, code: getNewestCode(server) };
    return sendRequest(server, 'POST', '/api/auth/verify-registration', verification);
  };
  expect((await register('robin', null)).body.awaitingApproval).toBe(true);
  expect((await register('mika', null)).body.awaitingApproval).toBe(true);
  const { requests, pending } = (await console('GET', 'invites?state=all')).body;
  expect(pending).toEqual([]);
  // Two requests from one address give robin a sameAddress of 1, so their own isn't counted, and
  // registering twice doesn't create a second one.
  expect(requests).toMatchObject([{ userName: 'robin', sameAddress: 1 }, { userName: 'mika' }]);
  await console('POST', `signups/${requests[0].id}/approve`);
  await console('POST', `signups/${requests[1].id}/cancel`);
  const login = (userName: string) =>
    sendRequest(server, 'POST', '/api/auth/login', {
      userName,
      password: 'porch-light',
      trustedDeviceToken: null,
    });
  expect((await login('robin')).body.user.userName).toBe('robin');
  expect((await login('mika')).status).toBe(401);

  const { code } = (await maya.request('POST', '/api/invites')).body;
  // A code that was read out loud and typed in can have spaces and lower-case letters.
  expect((await register('lena', ` ${code.toLowerCase()}`)).body.user.userName).toBe('lena');
  expect((await register('otto', code)).status).toBe(400);
  // nils asks while sign-ups are still open, and the invite is also made before the pause. Both
  // refusals below are therefore due to the pause and not to a bad token or code.
  const { requestToken: token } = (await register('nils', null)).body;
  const { code: inviteCode } = (await maya.request('POST', '/api/invites')).body;
  await console('POST', 'signups/pause', { paused: true });
  expect((await register('otto', inviteCode)).status).toBe(403);
  expect((await sendRequest(server, 'POST', '/api/auth/redeem-invite', { token, inviteCode })).status).toBe(
    403,
  );
});

test('the cleanup only removes unused files', async () => {
  const console = await unlock();
  const before = (await console('GET', 'storage')).body;
  const sent = await console('POST', 'storage/cleanup', { retentionDays: null });
  expect(sent.status).toBe(200);
  const pictures: string[] = (await maya.request('GET', '/api/servers')).body.map(
    ({ iconUrl }: { iconUrl: string | null }) => iconUrl,
  );
  for (const path of pictures.filter(Boolean)) expect((await fetch(server.origin + path)).status).toBe(200);
  const after = (await console('GET', 'storage')).body;
  // What the cleanup reports has to equal the change in the storage totals, for files here and for
  // bytes below.
  expect(before.fileCount - after.fileCount).toBe(sent.body.deletedFiles);
  expect(after.usedBytes).toBe(before.usedBytes - sent.body.freedBytes);
});
