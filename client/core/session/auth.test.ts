// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { closePage, intercept, openPage, signUp } from '../testing/page.ts';

let server: LocalServer;
beforeEach(async () => {
  server = await startLocalServer();
  openPage(server);
  // Replaces the real reload, so that the tests can count the calls and go on running afterwards.
  vi.spyOn(location, 'reload').mockReturnValue(undefined);
});
afterEach(() => closePage(server));

/**
 * Imports the module on each call, because after `openPage` the import gives the store of the new
 * page. The result is a snapshot, so it must be fetched again after each action to see the new
 * state.
 */
const session = async () => (await import('./auth.ts')).useAuth.getState();
const stored = () => localStorage.getItem('quorvel.refreshToken');

test('a session survives reloads until the user signs out, which reloads the page', async () => {
  await signUp(server, 'maya');
  // Opening the page again acts as a reload: the storage stays, but the modules start afresh. The
  // session can therefore come only from what was stored.
  openPage(server);
  await (await session()).bootstrap();
  expect(await session()).toMatchObject({ status: 'authenticated', user: { userName: 'maya' }, error: null });
  expect(location.reload).not.toHaveBeenCalled();

  await (await session()).logout();
  expect(stored()).toBeNull();
  await vi.waitFor(() => expect(location.reload).toHaveBeenCalledTimes(1));

  openPage(server);
  await (await session()).bootstrap();
  expect(await session()).toMatchObject({ status: 'unauthenticated', user: null, error: null });
  // A refused login doesn't reject. It resolves to false and leaves the reason in `error`.
  expect(await (await session()).login('maya', 'back-door')).toBe(false);
  expect((await session()).error).toBe('Wrong username or password.');
  expect(await (await session()).login('maya', 'porch-light')).toBe(true);
  expect(await session()).toMatchObject({ status: 'authenticated', user: { userName: 'maya' }, error: null });
});

test('reloads the page with an explanation when the server ends the session, even if the hub does not stop', async () => {
  await signUp(server, 'maya');
  vi.useFakeTimers();
  const hub = await import('../hub/chatHub.ts');
  // This promise never settles, so a reload that waited for the hub without a time limit would
  // never happen.
  vi.spyOn(hub.getHub(), 'stop').mockReturnValue(new Promise(() => undefined));
  intercept('/api/auth/refresh', async () => Response.json({}, { status: 401 }));
  const { api } = await import('../requests/api.ts');
  // Not awaited, because the clock is faked and moves only when the test advances it.
  void api.tryRefresh();
  await vi.advanceTimersByTimeAsync(1_000);
  expect(await session()).toMatchObject({
    status: 'unauthenticated',
    user: null,
    error: 'Your session expired. Please sign in again.',
  });
  // After 1,000 + 2,900 = 3,900 ms the page must still be there, and at 4,000 ms it must reload
  // exactly once. The wait for the hub is therefore limited.
  await vi.advanceTimersByTimeAsync(2_900);
  expect(location.reload).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(100);
  expect(location.reload).toHaveBeenCalledTimes(1);
  openPage(server);
  // The new page shows the message before `bootstrap` runs, so the text has to outlive the modules
  // of the old page.
  expect((await session()).error).toBe('Your session expired. Please sign in again.');
});

const never = new Promise<never>(() => undefined);
/**
 * The refresh token differs from the stored `r1`, so the tests can tell whether a renewed token
 * was saved.
 */
const tokens = { accessToken: 'a', refreshToken: 'r2', accessTokenExpiresAt: '2100-01-01T00:00:00Z' };

// The last column is the refresh token that must remain. Only a clear refusal deletes it. An
// unreachable, starting or unrelated server proves nothing about the session, so `r1` stays, and a
// renewal replaces it with `r2`.
test.each<[string, () => Promise<Response>, string | null]>([
  ['cannot be reached', () => Promise.reject(new TypeError('Failed to fetch')), 'r1'],
  ['is starting', async () => Response.json({}, { status: 503 }), 'r1'],
  ['answers with a web page', async () => new Response('<html>'), 'r1'],
  ['sends an unrelated response', async () => Response.json({ status: 'ok' }), 'r1'],
  ['never answers', () => never, 'r1'],
  ['refuses the session', async () => Response.json({}, { status: 401 }), null],
  ['renews the session and then stops answering', async () => Response.json(tokens), 'r2'],
])('startup finishes when the server %s', async (_, answer, kept) => {
  vi.useFakeTimers();
  localStorage.setItem('quorvel.refreshToken', 'r1');
  intercept('/api/auth/refresh', answer);
  // The user's record never arrives, so even the case with a successful renewal ends signed out.
  // Its new token must be kept all the same, for the next attempt.
  intercept('/api/me', () => never);
  void (await session()).bootstrap();
  await vi.advanceTimersByTimeAsync(40_000);
  expect(await session()).toMatchObject({ status: 'unauthenticated', user: null, error: null });
  expect(stored()).toBe(kept);
});

test.each([
  ['continues by itself', 'authenticated', () => undefined],
  [
    'does not continue if someone has started typing',
    'unauthenticated',
    () => document.dispatchEvent(new Event('beforeinput')),
  ],
])('when the server can be reached again, a stored session %s', async (_, status, use) => {
  await signUp(server, 'maya');
  openPage(server);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  let isReachable = false;
  const refresh = intercept('/api/auth/refresh', send =>
    isReachable ? send() : Promise.reject(new TypeError('Failed to fetch')),
  );
  void (await session()).bootstrap();
  // Ten seconds are enough for startup to give up and leave the user signed out, while the stored
  // session remains.
  await vi.advanceTimersByTimeAsync(10_000);
  expect((await session()).status).toBe('unauthenticated');

  use();
  isReachable = true;
  // Forgets the failed attempts so far, so that the count at the end covers only those made once
  // the server is reachable.
  refresh.mockClear();
  await vi.advanceTimersByTimeAsync(5_000);
  vi.useRealTimers();
  if (status === 'authenticated') await vi.waitFor(async () => expect((await session()).status).toBe(status));
  expect((await session()).status).toBe(status);
  // One request is enough to continue the session. After typing there must be none at all, not
  // merely one whose result is ignored.
  expect(refresh).toHaveBeenCalledTimes(status === 'authenticated' ? 1 : 0);
});

test('after another window has replaced the user, a page does not send requests as the new user', async () => {
  await signUp(server, 'maya');
  // Keeps the store and the API of the first page. Imports after the next `openPage` give those of
  // the second page, while both share one storage.
  const { useAuth: mayasPage } = await import('./auth.ts');
  const { api } = await import('../requests/api.ts');
  const { code } = await api.createInvite();

  openPage(server);
  await (await session()).bootstrap();
  await (await session()).logout();
  await signUp(server, 'sam', code);
  // `api` still belongs to the page of `maya`, although the storage now holds the session of
  // `sam`. The request must fail instead of using that session.
  await expect(api.updateProfile({ customStatus: 'Maya was here' })).rejects.toMatchObject({ status: 401 });
  expect(mayasPage.getState()).toMatchObject({ status: 'unauthenticated', user: null, error: null });
  // Asks through the second page, as `sam`, to show that the status text didn't end up in the
  // wrong profile.
  expect((await (await import('../requests/api.ts')).api.me()).customStatus).toBeNull();
});

test('if another window switches to another user while a page starts, the page reloads and leaves that user signed in', async () => {
  await signUp(server, 'maya');
  const { code } = await (await import('../requests/api.ts')).api.createInvite();
  openPage(server);
  // This snapshot and the store below belong to the first page, and they are used after a second
  // page has been opened.
  const starting = await session();
  const { useAuth } = await import('./auth.ts');
  let arrive: () => void = () => undefined;
  const record = intercept('/api/me', async send => {
    const answer = await send();
    // Holds back the record of `maya` while the other page changes the user, so that it arrives
    // when it no longer matches the stored session.
    if (record.mock.calls.length === 1) await new Promise<void>(resolve => (arrive = resolve));
    return answer;
  });
  const started = starting.bootstrap();
  await vi.waitFor(() => expect(record).toHaveBeenCalled());

  openPage(server);
  await (await session()).bootstrap();
  await (await session()).logout();
  await signUp(server, 'sam', code);
  // Both pages use the same `location`, and signing out on the second page reloads, too. Without
  // clearing, that call could satisfy the check meant for the first page.
  vi.mocked(location.reload).mockClear();
  arrive();
  await started;
  expect(useAuth.getState().user).toBeNull();
  expect(location.reload).toHaveBeenCalled();
  document.dispatchEvent(new Event('beforeinput'));
  // `session()` now reads the page where `sam` signed in. The stored id must still be the one of
  // `sam`, even after an input event on the document that the two pages share.
  expect(localStorage.getItem('quorvel:signedInUser')).toBe((await session()).user?.id);
});

test('changing the status keeps what another device has changed', async () => {
  await signUp(server, 'maya');
  const { api } = await import('../requests/api.ts');
  // Changes the profile on the server without telling the store, as another device would.
  await api.updateProfile({ customStatus: 'From the phone' });
  let arrive: () => void = () => undefined;
  const record = intercept('/api/me', async send => {
    const answer = await send();
    if (record.mock.calls.length === 1) await new Promise<void>(resolve => (arrive = resolve));
    return answer;
  });
  const loading = (await session()).refreshUser();
  await vi.waitFor(() => expect(record).toHaveBeenCalled());
  // The status changes here after the record was read but before it arrives. Discarding that
  // record for good because of the local change would lose the text from the phone.
  (await session()).setStatusLocal('dnd');
  arrive();
  await loading;
  await vi.waitFor(async () => expect((await session()).user?.customStatus).toBe('From the phone'));
});

test('startup finishes even if the storage fails, and immediately without a session', async () => {
  vi.useFakeTimers();
  // The method is replaced on the prototype, so reads from `localStorage` and `sessionStorage`
  // both throw.
  const getItem = vi.spyOn(Storage.prototype, 'getItem').mockImplementation(() => {
    throw new Error('Access is denied.');
  });
  void (await session()).bootstrap();
  await vi.advanceTimersByTimeAsync(6_000);
  expect((await session()).status).toBe('unauthenticated');

  getItem.mockRestore();
  openPage(server);
  // The clock is still faked and nobody advances it, so this await would hang if startup without a
  // session waited for a timer.
  await (await session()).bootstrap();
  expect((await session()).status).toBe('unauthenticated');
});

test('asks for a second factor until a code is right, and then trusts the device', async () => {
  const user = { id: 'u1', userName: 'maya' };
  const sent: unknown[] = [];
  vi.stubGlobal('fetch', async (url: string, { body }: { body: string }) => {
    const given = JSON.parse(body);
    sent.push(given);
    // Some servers send all keys, with null for those that don't apply.
    if (url.endsWith('/login'))
      return Response.json({ accessToken: null, mfaRequired: true, challengeToken: 'c1' });
    if (given.code !== '123456') return Response.json({ error: 'That code is wrong.' }, { status: 400 });
    return Response.json({ ...tokens, user, trustedDeviceToken: 't1', mfaRequired: false });
  });

  // A correct password counts as success even though the login is only half done: there is no user
  // yet, just a challenge waiting for a code.
  expect(await (await session()).login('maya', 'porch-light')).toBe(true);
  expect(await session()).toMatchObject({ user: null, pendingMfaChallenge: 'c1' });
  expect(await (await session()).completeMfaLogin('000000', true)).toBe(false);
  // A wrong code must leave the challenge in place, so that the user can try again without
  // entering the password anew.
  expect(await session()).toMatchObject({ pendingMfaChallenge: 'c1', error: 'That code is wrong.' });
  expect(await (await session()).completeMfaLogin('123456', true)).toBe(true);
  expect(await session()).toMatchObject({
    status: 'authenticated',
    user,
    pendingMfaChallenge: null,
    error: null,
  });

  await (await session()).login('maya', 'porch-light');
  expect(sent.at(0)).toMatchObject({ trustedDeviceToken: null });
  // The first login had no device token to send. The right code was given with `true` as the
  // second argument, so the `t1` from that answer must go along with the next login.
  expect(sent.at(-1)).toMatchObject({ trustedDeviceToken: 't1' });
});

// Browsers word a failed `fetch` differently, but reject with a `TypeError`. The third message is
// invented, to show that the wording doesn't matter.
test.each([
  ['Failed to fetch', 'Cannot reach the Quorvel server.'],
  ['Load failed', 'Cannot reach the Quorvel server.'],
  ['The moon is full', 'Cannot reach the Quorvel server.'],
])('a request that fails with "%s" shows "%s"', async (message, text) => {
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError(message)));
  expect(await (await session()).login('maya', 'porch-light')).toBe(false);
  expect((await session()).error).toBe(text);
});

// In the first case reading still works and only writing throws. In the second, merely touching
// `window.localStorage` throws, so the property access itself needs protection.
test.each<[string, (refuse: () => never) => void]>([
  ['is full', refuse => vi.spyOn(Storage.prototype, 'setItem').mockImplementation(refuse)],
  ['refuses all site data', refuse => vi.spyOn(window, 'localStorage', 'get').mockImplementation(refuse)],
])('if the storage %s, the session lasts as long as the page is open', async (_, limit) => {
  // The account is created while the storage still works. The limit applies from the next page on.
  await signUp(server, 'maya');
  await (await session()).logout();
  limit(() => {
    throw new DOMException('No.', 'SecurityError');
  });
  openPage(server);
  await (await session()).bootstrap();
  expect(await (await session()).login('maya', 'porch-light')).toBe(true);
  const { api } = await import('../requests/api.ts');
  const { setAccessToken } = await import('../requests/session/tokens.ts');
  // An unusable access token forces a renewal. The refresh token can't have been stored, so the
  // next request succeeds only if the page also keeps it in memory.
  setAccessToken('expired');
  expect((await api.me()).userName).toBe('maya');
  expect(await session()).toMatchObject({ status: 'authenticated', error: null });
  await (await session()).logout();
  // Signing out must clear the copy in memory as well, or the session would go on in this page.
  expect(await api.hasSession()).toBe(false);
});
