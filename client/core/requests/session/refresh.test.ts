// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { LocalServer } from '../../../../localserver/server.ts';
import { createQueue } from '../../async.ts';
import { closePage, intercept, openPage, openPageOf } from '../../testing/page.ts';

let server: LocalServer;
// Each test gets its own server and a page signed in as maya, so ended sessions and used tokens
// don't carry over.
beforeEach(async () => {
  server = await openPageOf('maya');
});
afterEach(() => closePage(server));

const REFRESH = '/api/auth/refresh';
/**
 * Reads the storage anew at each call. Null means that the session has ended on this device.
 */
const stored = () => localStorage.getItem('quorvel.refreshToken');

/** The page's request functions, with an expired access token. */
async function expiredPage() {
  const { api } = await import('../api.ts');
  const { setAccessToken, getAccessToken, hasFreshAccessToken } = await import('./tokens.ts');
  const { subscribeSessionExpired } = await import('./refresh.ts');
  // The server doesn't know this token and answers 401, and its expiry is the present moment, so
  // the page can't count it as fresh either. The refresh token stays valid.
  setAccessToken('expired', Date.now());
  const expired = vi.fn();
  subscribeSessionExpired(expired);
  return { api, getAccessToken, hasFreshAccessToken, expired };
}

test('several requests with an expired token renew it only once, and are all repeated', async () => {
  const { api } = await expiredPage();
  const refresh = intercept(REFRESH, send => send());
  // All three go out with the expired token and are refused, so three callers want a renewal at
  // about the same time. They have to share one.
  const [me, servers, unread] = await Promise.all([api.me(), api.servers(), api.getUnread()]);
  expect(me.userName).toBe('maya');
  expect([servers, unread]).toEqual([[], { channels: {}, conversations: {} }]);
  expect(refresh).toHaveBeenCalledTimes(1);
});

test('repeats a request only once, even if it is refused with the new token, too', async () => {
  const { api } = await expiredPage();
  // Refuses every time, also after the renewal. `apiRequest` repeats with `retry` set to false,
  // which gives exactly two calls and not an endless loop.
  const me = intercept('/api/me', async () => Response.json({ error: 'No.' }, { status: 401 }));
  await expect(api.me()).rejects.toMatchObject({ status: 401, message: 'No.' });
  expect(me).toHaveBeenCalledTimes(2);
});

test.each([
  ['no response', () => Promise.reject(new TypeError('Failed to fetch'))],
  ["a busy server's 503", async () => new Response('', { status: 503 })],
  ["a proxy's page", async () => new Response('<!DOCTYPE html>')],
])('a request counts as unsent, not as refused, when renewing its token gets %s', async (_what, answer) => {
  const { api, expired } = await expiredPage();
  intercept(REFRESH, answer);
  const text = 'Cannot reach the Quorvel server.';
  // The server turned the request away with a 401, so nothing was carried out and it may be sent
  // again. A renewal that merely fails to get through says nothing about the session, which
  // therefore stays.
  await expect(api.servers()).rejects.toMatchObject({ failureKind: 'unsent', message: text });
  expect(expired).not.toHaveBeenCalled();
});

test('signing out while the token is renewed leaves no tokens behind and does not count as expired', async () => {
  const { api, getAccessToken, expired } = await expiredPage();
  // The sign-out falls between the server issuing the new tokens and the page receiving them.
  // Storing them at that point would bring the session back.
  intercept(REFRESH, async send => {
    const answer = await send();
    await api.logout();
    return answer;
  });
  expect(await api.tryRefresh()).toBe(false);
  expect([stored(), getAccessToken()]).toEqual([null, null]);
  expect(expired).not.toHaveBeenCalled();
});

test('waits at most 8 s for a renewal, but uses the new token when it arrives', async () => {
  const { api } = await expiredPage();
  const accessTokenExpiresAt = new Date(Date.now() + 600_000).toISOString();
  // Only the timeouts are faked. `Date` stays real, so the expiry computed above remains ten
  // minutes ahead.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // The answer takes 11 s. The first caller gives up after 8 s, and the second joins then and has
  // its token 3 s later. A renewal of its own would have taken until 19 s, so it must have used
  // the one already running.
  const refresh = intercept(REFRESH, async () => {
    await new Promise(resolve => setTimeout(resolve, 11_000));
    return Response.json({ accessToken: 'a2', refreshToken: 'r2', accessTokenExpiresAt });
  });
  const first = api.tryRefresh();
  await vi.advanceTimersByTimeAsync(8_000);
  expect(await first).toBe(false);
  const second = api.tryRefresh();
  await vi.advanceTimersByTimeAsync(3_000);
  expect([await second, stored()]).toEqual([true, 'r2']);
  expect(refresh).toHaveBeenCalled();
});

test('a request that is refused during a sign-out neither renews the session nor expires it', async () => {
  const { api, expired } = await expiredPage();
  const refresh = intercept(REFRESH, send => send());
  // Holds the sign-out open: `logout` is given a promise that stays pending until this is called,
  // so the request below falls in the middle of it.
  let endPushes = (_token: null): void => undefined;
  const leaving = api.logout(
    new Promise(resolve => {
      endPushes = resolve;
    }),
  );
  await expect(api.me()).rejects.toMatchObject({ status: 401 });
  endPushes(null);
  await leaving;
  expect(refresh).not.toHaveBeenCalled();
  expect(expired).not.toHaveBeenCalled();
});

test('signs out with the access token, because some servers require it', async () => {
  const { api } = await import('../api.ts');
  const { getAccessToken } = await import('./tokens.ts');
  // Read before signing out, because the access token is gone afterwards.
  const headers = expect.objectContaining({ Authorization: `Bearer ${getAccessToken()}` });
  const sent = vi.spyOn(globalThis, 'fetch');
  await api.logout();
  expect(sent).toHaveBeenCalledWith(
    expect.stringContaining('/api/auth/logout'),
    expect.objectContaining({ headers }),
  );
});

test('a renewal can be repeated after a lost response', async () => {
  const { api } = await expiredPage();
  const refresh = intercept(REFRESH, async send => {
    // The server has carried out the renewal, but the page never sees the new tokens. It can only
    // repeat with the refresh token that it has already used, and the server must accept that once
    // more.
    const answer = await send();
    if (refresh.mock.calls.length === 1) throw new TypeError('Failed to fetch');
    return answer;
  });
  expect(await api.tryRefresh()).toBe(false);
  expect(await api.tryRefresh()).toBe(true);
});

// A 400 or 401 ends the session whatever its body looks like, even if it isn't JSON. A 429, a 503
// or no response leaves the refresh token in place, because a later try may still work.
test.each([
  { status: 401, body: '{}', ends: true },
  { status: 400, body: '{"error":"No."}', ends: true },
  { status: 401, body: '', ends: true },
  { status: 401, body: 'Unauthorized', ends: true },
  { status: 429, body: '{}', ends: false },
  { status: 503, body: '{}', ends: false },
  // No response.
  { status: null, body: '', ends: false },
])('a renewal that is answered with $status and "$body" ends the session: $ends', async answer => {
  const { status, body, ends } = answer;
  const { api, expired } = await expiredPage();
  const before = stored();
  intercept(REFRESH, async () => {
    if (status === null) throw new TypeError('Failed to fetch');
    return new Response(body, { status });
  });
  // The page may wait a moment before it gives up on a session. With a faked `setTimeout`, the
  // second below passes at once.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const renewed = api.tryRefresh();
  await vi.advanceTimersByTimeAsync(1_000);
  expect(await renewed).toBe(false);
  expect(stored()).toBe(ends ? null : before);
  expect(expired).toHaveBeenCalledTimes(ends ? 1 : 0);
});

test('a token that another window has used does not expire the session, even if the new one appears late', async () => {
  const { api, expired } = await expiredPage();
  // The first call does renew, but the page is told 401, as if another window had used the token
  // first. The new refresh token appears in the storage 100 ms later, so the page has to wait for
  // it and try again before it ends the session.
  const refresh = intercept(REFRESH, async send => {
    const answer = await send();
    // The second call goes through untouched, now with the token that the other window has left.
    if (refresh.mock.calls.length > 1) return answer;
    const { refreshToken } = await answer.json();
    setTimeout(() => localStorage.setItem('quorvel.refreshToken', refreshToken), 100);
    return Response.json({}, { status: 401 });
  });
  expect(await api.tryRefresh()).toBe(true);
  expect((await api.me()).userName).toBe('maya');
  expect(expired).not.toHaveBeenCalled();
});

test('two windows that renew at the same moment both stay signed in', async () => {
  // Plays the part of the browser's lock manager: one queue for both windows, so that only one of
  // them renews at a time.
  const enqueue = createQueue();
  vi.stubGlobal('navigator', {
    locks: { request: (_name: string, _options: unknown, step: () => Promise<boolean>) => enqueue(step) },
  });
  const one = await expiredPage();
  // Opening a page between the two calls is what makes `other` a second window and not the first
  // one again.
  openPage(server);
  const other = await expiredPage();

  expect(await Promise.all([one.api.tryRefresh(), other.api.tryRefresh()])).toEqual([true, true]);
  expect((await one.api.me()).userName).toBe((await other.api.me()).userName);
});

test('a hub connection gets a fresh token, or none after signing out', async () => {
  const { api, getAccessToken, hasFreshAccessToken } = await expiredPage();
  // The access token has expired, so this has to renew it before answering.
  const token = await api.connectionToken();
  expect(token).toBe(getAccessToken());
  expect(hasFreshAccessToken()).toBe(true);
  // The token is still fresh, so it is handed out again without another renewal.
  expect(await api.connectionToken()).toBe(token);
  await api.logout();
  expect(await api.connectionToken()).toBe('');
});
