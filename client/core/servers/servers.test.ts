// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { LocalServer } from '../../../localserver/server.ts';
import { closePage, intercept, openPageOf } from '../testing/page.ts';

let server: LocalServer;
let servers: typeof import('./servers.ts')['useServers'];
let list: typeof import('./servers.ts')['serverList'];

beforeEach(async () => {
  server = await openPageOf('maya');
  ({ serverList: list, useServers: servers } = await import('./servers.ts'));
});
afterEach(() => closePage(server));

const state = () => servers.getState();
const names = () => state().servers.map(({ name }) => name);
/**
 * Looks the name up through `currentId`, so it is undefined when nothing is selected or the
 * selected server is no longer in the list.
 */
const selected = () => state().servers.find(({ id }) => id === state().currentId)?.name;

test('keeps the selected server, and selects the first one when it is deleted', async () => {
  await list.reload();
  // An empty list counts as loaded, and without a first server to fall back on, the selection is
  // null.
  expect([state().loaded, state().currentId]).toEqual([true, null]);
  const household = await state().create('Household', '#ff8552');
  const garden = await state().create('Garden', '#3f8f6a');
  // The first server is selected because nothing else was. Adding the second keeps that selection,
  // since the selected id is still in the list.
  expect([names(), selected()]).toEqual([['Household', 'Garden'], 'Household']);
  state().select(garden.id);

  await state().update(garden.id, { name: 'Allotment' });
  await list.reload();
  expect([names(), selected()]).toEqual([['Household', 'Allotment'], 'Allotment']);
  const { api } = await import('../requests/api.ts');
  const { code } = await api.createServerInvite(household.id);
  // The user is already in this server. `join` finds its id in the list and leaves the list as it
  // is, so there is no second `Household` and the selection doesn't move.
  await state().join(code);
  expect([names(), selected()]).toEqual([['Household', 'Allotment'], 'Allotment']);

  // Deletes through the API, past the store's own `remove`, so the store learns of it from the
  // reload. The selected id is then missing from the list, and the first server takes its place.
  await api.deleteServer(garden.id);
  await list.reload();
  expect([names(), selected()]).toEqual([['Household'], 'Household']);
  await state().remove(household.id);
  expect([names(), state().currentId]).toEqual([[], null]);
});

test('keeps a new server when an older request for the list is answered', async () => {
  const requests = intercept('/api/servers', async send => {
    const answer = await send();
    // The answer was read before `Household` existed but is delivered after its creation.
    // Accepting it as it stands would remove the new server from the list.
    if (requests.mock.calls.length === 1) await state().create('Household', '#ff8552');
    return answer;
  });
  await list.reload();
  expect([names(), selected()]).toEqual([['Household'], 'Household']);
});

test('applies a change from another device even if a change was made here while the list was loading', async () => {
  const { id } = await state().create('Household', '#ff8552');
  const { api } = await import('../requests/api.ts');
  // The store isn't told about `Garden`, just as if another device had created it.
  await api.createServer('Garden', '#3f8f6a');
  const requests = intercept('/api/servers', async send => {
    const answer = await send();
    // This answer has `Garden` but still the old name `Household`, while the store has the new
    // name. The final list must combine both changes, so neither version can simply win.
    if (requests.mock.calls.length === 1) await state().update(id, { name: 'Home' });
    return answer;
  });
  await list.reload();
  await vi.waitFor(() => expect(names()).toEqual(['Home', 'Garden']));
});

test('rejects a refused request and changes nothing', async () => {
  await state().create('Household', '#ff8552');
  // The rejected request ends `join` before it reaches the step that adds a server, so the list
  // and the selection are untouched.
  await expect(state().join('wrong')).rejects.toThrow("That invite code isn't valid.");
  expect([names(), selected()]).toEqual([['Household'], 'Household']);
});

test('after a failure, waits for a slow response instead of requesting the list again', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  let arrive: () => void = () => undefined;
  const arrival = new Promise<void>(resolve => {
    arrive = resolve;
  });
  const requests = intercept('/api/servers', async send => {
    // The first request fails at once. Those after it get no answer until `arrive` is called.
    if (requests.mock.calls.length === 1) return new Response('{}', { status: 500 });
    await arrival;
    return send();
  });
  const end = list.start();
  const { startHub } = await import('../hub/chatHub.ts');
  await startHub();
  // The list is requested immediately, and again when the hub connects.
  await vi.waitFor(() => expect(requests).toHaveBeenCalledTimes(2));
  // Ten seconds pass without an answer. If each retry sent another request during that time, the
  // total of three expected below would be exceeded.
  await vi.advanceTimersByTimeAsync(10_000);
  arrive();
  await vi.waitFor(() => expect(state().loaded).toBe(true));
  expect(requests).toHaveBeenCalledTimes(3);
  end();
  vi.useRealTimers();
});
