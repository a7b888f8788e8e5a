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
  ringtone: (await import('../sounds/ringtone.ts')).useRingtone.getState,
  sync: (await import('../settings/mutedSync.ts')).pushMutedChannels,
  api: (await import('../requests/api.ts')).api,
});

test('signing out works immediately on a connection that hangs, and keeps personal settings for that user only', async () => {
  await signUp(server, 'maya');
  const mayas = await page();
  const { code } = await mayas.api.createInvite();
  await mayas.sync();
  mayas.settings().update({ theme: 'light' });
  mayas.settings().toggleUserMute('tom');
  mayas.ringtone().set('data:audio/wav,', 'Bells');

  connection.hang();
  mayas.settings().toggleMuteChannel('general');
  const leftAt = Date.now();
  await mayas.session().logout();
  expect(Date.now() - leftAt).toBeLessThan(1_000);
  openPage(connection);
  const closed = await page();
  await closed.session().bootstrap();
  expect(closed.session()).toMatchObject({ status: 'unauthenticated', error: null });

  connection.mend();
  await signUp(server, 'sam', code);
  await closed.sync();
  expect(closed.settings()).toMatchObject({ theme: 'light', mutedUsers: [], mutedChannels: [] });
  expect([closed.ringtone().name, await closed.api.muted()]).toEqual([null, []]);
  closed.settings().toggleUserMute('noor');
  await closed.session().logout();

  openPage(connection);
  const back = await page();
  await back.session().bootstrap();
  await back.session().login('maya', 'porch-light');
  await back.sync();
  expect(back.settings()).toMatchObject({ mutedUsers: ['tom'], mutedChannels: ['general'] });
  expect([back.ringtone().name, await back.api.muted()]).toEqual(['Bells', ['general']]);
});

test('reloads the page for the next user if the reload was blocked at sign-out', async () => {
  await signUp(server, 'maya');
  const { session } = await page();
  await session().logout();
  await vi.waitFor(() => expect(location.reload).toHaveBeenCalledTimes(1));
  await session().login('maya', 'wrong');
  await session().login('maya', 'porch-light');
  await vi.waitFor(() => expect(location.reload).toHaveBeenCalledTimes(2));
});

test.each([
  ['immediately', false],
  ['on their next start', true],
])('a user whose account was removed is signed out and sees why, %s', async (_when, isClosed) => {
  const sam = await inviteFriend(server, 'sam', '');
  const porch = (await sam.request('POST', '/api/servers', { name: 'Porch', iconColor: '#3f8f6a' })).body.id;
  await signUp(server, 'maya', (await sam.request('POST', '/api/invites')).body.code);
  const { api, session } = await page();
  await api.joinServer((await sam.request('POST', `/api/servers/${porch}/invites`)).body.code);
  expect((await sam.request('POST', `/api/users/${session().user?.id}/kick?serverId=${porch}`)).status).toBe(
    204,
  );

  if (isClosed) openPage(connection);
  const shown = isClosed ? await page() : { api, session };
  if (isClosed) await shown.session().bootstrap();
  else await shown.api.servers().catch(() => undefined);
  await vi.waitFor(() =>
    expect(shown.session()).toMatchObject({
      status: 'unauthenticated',
      error: 'You were removed from Porch. Please sign in again.',
    }),
  );
});

test('a removed user sees why in each of their windows', async () => {
  const sam = await inviteFriend(server, 'sam', '');
  await signUp(server, 'maya', (await sam.request('POST', '/api/invites')).body.code);
  const first = await page();
  openPage(connection);
  const second = await page();
  await second.session().bootstrap();
  const porch = (await sam.request('POST', '/api/servers', { name: 'Porch', iconColor: '#3f8f6a' })).body.id;
  await first.api.joinServer((await sam.request('POST', `/api/servers/${porch}/invites`)).body.code);
  await sam.request('POST', `/api/users/${first.session().user?.id}/kick?serverId=${porch}`);

  await first.api.servers().catch(() => undefined);
  dispatchEvent(new Event('storage'));
  for (const { session } of [first, second]) {
    await vi.waitFor(() =>
      expect(session().error).toBe('You were removed from Porch. Please sign in again.'),
    );
    expect(session().status).toBe('unauthenticated');
  }
});

test('every window shows why the session has ended, and a new sign-in signs them all in', async () => {
  await signUp(server, 'maya');
  const first = await page();
  openPage(connection);
  const second = await page();
  await second.session().bootstrap();
  const refresh = intercept('/api/auth/refresh', send => send());
  refresh.mockResolvedValueOnce(Response.json({}, { status: 401 }));
  await first.api.tryRefresh();
  dispatchEvent(new Event('storage'));
  for (const { session } of [first, second])
    await vi.waitFor(() => expect(session().error).toBe('Your session expired. Please sign in again.'));

  // Both pages have reloaded.
  openPage(connection);
  const waiting = await page();
  await waiting.session().bootstrap();
  expect(waiting.session().status).toBe('unauthenticated');
  openPage(connection);
  await (await page()).session().login('maya', 'porch-light');
  dispatchEvent(new Event('storage'));
  await vi.waitFor(() => expect(waiting.session().user?.userName).toBe('maya'));
});
