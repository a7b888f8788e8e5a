// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { LocalServer } from '../../../localserver/server.ts';
import { desktopNotices } from '../testing/desktopNotices.ts';
import { addNeighbour, closePage, openPageOf } from '../testing/page.ts';

let server: LocalServer;
beforeEach(async () => {
  server = await openPageOf('maya');
});
afterEach(() => closePage(server));

test('a friend request is told, answered, or refused with its reason', async () => {
  const { startHub } = await import('../hub/chatHub.ts');
  const { useFriends } = await import('./friends.ts');
  const state = () => useFriends.getState();
  const sam = await addNeighbour(server, 'sam');
  await startHub();
  const stop = state().start();
  const shown = desktopNotices();

  expect(await state().sendRequest('nobody')).toBe('Nobody has that username.');
  await sam.ask('POST', '/api/friends/request', { userName: 'maya' });
  await vi.waitFor(() =>
    expect(state().pending).toMatchObject([{ direction: 'incoming', user: { id: sam.id } }]),
  );
  expect(shown).toEqual(['Friend request: sam sent you a friend request.']);
  await state().accept(sam.id);
  await vi.waitFor(() =>
    expect([state().friends.map(({ id }) => id), state().pending]).toEqual([[sam.id], []]),
  );
  stop();
});
