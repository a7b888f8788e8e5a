// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { LocalServer } from '../../../localserver/server.ts';
import { closePage, intercept, openPageOf } from '../testing/page.ts';
import { renderHook } from '../testing/renderHook.ts';

let server: LocalServer;
/**
 * Here only the types are imported. The modules themselves are loaded in `beforeEach`, after the
 * page has been opened.
 */
let api: typeof import('../requests/api.ts')['api'];
let lists: typeof import('./serverLists.ts');
let hub: typeof import('../hub/chatHub.ts');
let stop: () => void;
/** The current server. `garden` is another one. */
let household: string;
let garden: string;

beforeEach(async () => {
  server = await openPageOf('maya');
  ({ api } = await import('../requests/api.ts'));
  hub = await import('../hub/chatHub.ts');
  lists = await import('./serverLists.ts');
  const { useServers } = await import('./servers.ts');
  ({ id: garden } = await useServers.getState().create('Garden', '#3f8f6a'));
  ({ id: household } = await useServers.getState().create('Household', '#ff8552'));
  // The hub starts before the lists do, because the channels of all servers are loaded only while
  // its state is `Connected`.
  await hub.startHub();
  stop = lists.useServerLists.getState().start();
});
afterEach(async () => {
  stop();
  await closePage(server);
});

const names = (serverId: string) => lists.getServerLists(serverId).channels?.map(({ name }) => name);

test('updates the channels of a server that is not on screen', async () => {
  await vi.waitFor(() => expect([names(garden), names(household)]).toEqual([names(garden), names(garden)]));
  // This calls the API directly and not the `createChannel` of the lists, so nothing puts the
  // channel into the store by hand. It can appear there only when the channels are loaded again.
  const { id } = await api.createChannel(garden, 'roses', 'Text');
  await vi.waitFor(() => expect(lists.findServerOfChannel(id)).toBe(garden));
  await api.deleteChannel(garden, id);
  await vi.waitFor(() => expect(lists.findServerOfChannel(id)).toBeUndefined());
  // Every plain object inherits a `constructor` property, so a bare lookup in the map would return
  // a function here instead of undefined.
  expect(lists.findServerOfChannel('constructor')).toBeUndefined();
});

test('loads members once for all views, and again only while a view shows them', async () => {
  const requests = intercept(`/api/servers/${garden}/members`, send => send());
  const view = renderHook(() => lists.useServerList(garden, 'members'));
  const another = renderHook(() => lists.useServerList(garden, 'members'));
  // Both views have already asked for this list. The version is unchanged, so this call gets the
  // promise of their request, and the count stays at 1 for three callers.
  await lists.loadList(garden, 'members');
  expect(view.current()).toMatchObject([{ userName: 'maya' }]);
  // `toBe` compares identity: both views must receive the same array from the store, not equal
  // copies.
  expect(another.current()).toBe(view.current());
  expect(requests).toHaveBeenCalledTimes(1);

  lists.invalidateLists('members');
  // Invalidating raises the version and wakes both views after a short delay. The first one sends
  // the request, and the second finds it under the new version and shares it, so the count goes
  // from 1 to 2 and not to 3.
  await vi.waitFor(() => expect(requests).toHaveBeenCalledTimes(2));
  view.unmount();
  another.unmount();
  lists.invalidateLists('members');
  expect(requests).toHaveBeenCalledTimes(2);
  // No view follows the list any more, so the second invalidation has only raised the version.
  // This call finds that the last request has an older version and sends the third one.
  await lists.loadList(garden, 'members');
  expect(requests).toHaveBeenCalledTimes(3);
});

test('sorts the roles of a member, whatever their order in the response', async () => {
  const role = (name: string, position: number) => ({ id: name, name, position });
  intercept(`/api/servers/${garden}/members`, async send => {
    // The real answer is used and just its roles are replaced, in the order 0, 2, 1. Sorting by
    // falling position must give 2, 1, 0.
    const [maya] = await (await send()).json();
    return Response.json([{ ...maya, roles: [role('Everyone', 0), role('Head', 2), role('Helper', 1)] }]);
  });
  await lists.loadList(garden, 'members');
  const [maya] = lists.getServerLists(garden).members ?? [];
  expect(maya?.roles.map(({ name }) => name)).toEqual(['Head', 'Helper', 'Everyone']);
});

test('when a role changes, reloads the visible channels immediately, and others only when they are needed', async () => {
  const view = renderHook(() => lists.useServerList(household, 'channels'));
  await Promise.all([household, garden].map(id => lists.loadList(id, 'channels')));
  // The counting starts after both lists have loaded, so the first requests are not included.
  const [shown, other] = [household, garden].map(id =>
    intercept(`/api/servers/${id}/channels`, send => send()),
  );
  await api.createRole(household, { name: 'Cooks', color: null, permissions: 0 });
  await vi.waitFor(() => expect(shown).toHaveBeenCalledTimes(1));
  // The role event outdates the channels of both servers but wakes only lists that a view follows.
  // Nobody follows those of `garden`, so they stay outdated until the next `loadList`.
  expect(other).not.toHaveBeenCalled();
  await lists.loadList(garden, 'channels');
  expect(other).toHaveBeenCalledTimes(1);
  view.unmount();
});

test('drops an outdated response that arrives after a newer one', async () => {
  await lists.loadList(household, 'channels');
  let answer: () => void = () => undefined;
  const requests = intercept(`/api/servers/${household}/channels`, async send => {
    const answered = await send();
    // The answer is fetched first and held back afterwards, so it can be older than what the
    // server has by the time it is released. Later requests pass straight through.
    if (requests.mock.calls.length === 1) {
      await new Promise<void>(resolve => {
        answer = resolve;
      });
    }
    return answered;
  });
  lists.invalidateLists('channels');
  const waiting = lists.loadList(household, 'channels');
  await vi.waitFor(() => expect(requests).toHaveBeenCalledTimes(1));
  await api.createChannel(household, 'attic', 'Text');
  await vi.waitFor(() => expect(names(household)).toContain('attic'));
  answer();
  // When the old answer is released, its load sees that a newer request has taken its place. It
  // saves nothing and waits for the newer one, so `attic` must still be there.
  await waiting;
  expect(names(household)).toContain('attic');
});

test('shows channels even if their categories could not be loaded, and loads the categories again', async () => {
  await lists.loadList(garden, 'channels');
  await api.createChannel(garden, 'roses', 'Text');
  const categories = intercept(`/api/servers/${garden}/categories`, async send =>
    categories.mock.calls.length === 1 ? new Response('{}', { status: 500 }) : send(),
  );
  await lists.reloadLists(garden, 'channels');
  const failed = () => lists.useServerLists.getState().failed;
  expect(names(garden)).toContain('roses');
  // The failure is recorded under `categories` although they are loaded together with the
  // channels. The channels themselves have been saved and don't count as failed.
  expect(failed()).toEqual([`categories ${garden}`]);
  // The version hasn't changed since the reload, but a request without categories is forgotten.
  // That is why this call sends a new one, whose success removes the entry.
  await lists.loadList(garden, 'channels');
  expect(failed()).toEqual([]);
});
