// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { inviteFriend } from '../../../localserver/testPerson.ts';
import { createFaultyConnection, type FaultyConnection } from '../testing/faultyConnection.ts';
import { closePage, intercept, openPage, signUp } from '../testing/page.ts';

let server: LocalServer;
let connection: FaultyConnection;
beforeEach(async () => {
  server = await startLocalServer();
  connection = await createFaultyConnection(server);
  openPage(connection);
  // Keeps the test's window alive when a page restarts itself, and lets a test count the restarts.
  // Tests call `openPage` to get the page that would follow.
  vi.spyOn(location, 'reload').mockReturnValue(undefined);
});
afterEach(async () => {
  await closePage(server);
  await connection.close();
});

/** The parts of the newest page that depend on its user. */
const page = async () => ({
  session: (await import('./auth.ts')).useAuth.getState,
  settings: (await import('../settings/settings.ts')).useSettings.getState,
  sync: (await import('../settings/mutedSync.ts')).pushMutedChannels,
  api: (await import('../requests/api.ts')).api,
});

test('signing out works immediately on a connection that hangs, and keeps private settings for that user only', async () => {
  await signUp(server, 'maya');
  const mayas = await page();
  // Created while Maya is still signed in, because Sam needs the code to sign up later.
  const { code } = await mayas.api.createInvite();
  await mayas.sync();
  mayas.settings().update({ theme: 'light' });
  mayas.settings().toggleUserMute('tom');

  // The server can't hear of the mute of 'general' before the sign-out, so this change has to
  // survive on the device until Maya returns.
  connection.hang();
  mayas.settings().toggleMuteChannel('general');
  const leftAt = Date.now();
  await mayas.session().logout();
  // The limit equals `MAX_PUSH_END_MS`, so a sign-out that waited for the server or used up that
  // timeout would fail here.
  expect(Date.now() - leftAt).toBeLessThan(1_000);
  openPage(connection);
  const closed = await page();
  await closed.session().bootstrap();
  expect(closed.session()).toMatchObject({ status: 'unauthenticated', error: null });

  connection.mend();
  await signUp(server, 'sam', code);
  await closed.sync();
  // The theme stays with the device, but Maya's mutes must neither show up for Sam nor be pushed
  // to Sam's account.
  expect(closed.settings()).toMatchObject({ theme: 'light', mutedUsers: [], mutedChannels: [] });
  expect(await closed.api.muted()).toEqual([]);
  closed.settings().toggleUserMute('noor');
  await closed.session().logout();

  openPage(connection);
  const back = await page();
  await back.session().bootstrap();
  await back.session().login('maya', 'porch-light');
  await back.sync();
  // Sam's mute of 'noor' must be absent here, and 'general', muted while the connection hung, must
  // now reach the server too.
  expect(back.settings()).toMatchObject({ mutedUsers: ['tom'], mutedChannels: ['general'] });
  expect(await back.api.muted()).toEqual(['general']);
});

test('reloads the page for the next user if the reload was blocked at sign-out', async () => {
  await signUp(server, 'maya');
  const { session } = await page();
  await session().logout();
  await vi.waitFor(() => expect(location.reload).toHaveBeenCalledTimes(1));
  // A failed sign-in leaves the user at null, so it causes no reload. Only the next one changes
  // the user id, from undefined to Maya's, which makes the second reload.
  await session().login('maya', 'wrong');
  await session().login('maya', 'porch-light');
  await vi.waitFor(() => expect(location.reload).toHaveBeenCalledTimes(2));
});

test('a removed user is signed out', async () => {
  const sam = await inviteFriend(server, 'sam', '');
  const porch = (await sam.request('POST', '/api/servers', { name: 'Porch', iconColor: '#3f8f6a' })).body.id;
  await signUp(server, 'maya', (await sam.request('POST', '/api/invites')).body.code);
  const { api, session } = await page();
  await api.joinServer((await sam.request('POST', `/api/servers/${porch}/invites`)).body.code);
  expect((await sam.request('POST', `/api/users/${session().user?.id}/kick?serverId=${porch}`)).status).toBe(
    204,
  );
  await api.servers().catch(() => undefined);
  await vi.waitFor(() => expect(session().status).toBe('unauthenticated'));
});

test('every window shows why the session has ended, and a new sign-in signs them all in', async () => {
  await signUp(server, 'maya');
  const first = await page();
  openPage(connection);
  const second = await page();
  await second.session().bootstrap();
  const refresh = intercept('/api/auth/refresh', send => send());
  // Refuses just one refresh. Later ones go through to the server.
  refresh.mockResolvedValueOnce(Response.json({}, { status: 401 }));
  await first.api.tryRefresh();
  // Browsers send this event only to other windows. Both pages share one window here, so the test
  // sends it itself, and the listener from `bootstrap` checks the user.
  dispatchEvent(new Event('storage'));
  for (const { session } of [first, second])
    await vi.waitFor(() => expect(session().error).toBe('Your session expired. Please sign in again.'));

  // Both pages have reloaded.
  openPage(connection);
  const waiting = await page();
  await waiting.session().bootstrap();
  expect(waiting.session()).toMatchObject({ status: 'unauthenticated', isWaiting: false });
  openPage(connection);
  await (await page()).session().login('maya', 'porch-light');
  // `restoreUserLater` pauses before each try, starting from `FIRST_PAUSE_MS` (3 seconds), so the
  // default limit of `waitFor`, one second, would be too short.
  await vi.waitFor(() => expect(waiting.session().user?.userName).toBe('maya'), 15_000);
});
