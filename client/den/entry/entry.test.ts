// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DenEntryRequest } from '#contract/places/dens.ts';
import { captureHandlers } from '#core/testing/hubEvents.ts';
import { closePage, openPage } from '#core/testing/page.ts';
import { DEMO_PASSWORD } from '../../../localserver/demoData/addDemoData.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { type Person, signIn } from '../../../localserver/testPerson.ts';
import type { DenEntry } from './requestEntry.ts';

let server: LocalServer;
/** Maya is the other person. Sam uses the page. */
let maya: Person;
let samId: string;

// The app's modules are imported dynamically, here and in the tests, so that they load only once
// the page is open. The imports at the top of the file bring in just types and test helpers.
beforeEach(async () => {
  server = await startLocalServer({ demo: true });
  maya = await signIn(server, 'maya');
  openPage(server);
  const { useAuth } = await import('#core/session/auth.ts');
  await useAuth.getState().login('sam', DEMO_PASSWORD);
  samId = useAuth.getState().user?.id ?? '';
});
afterEach(async () => {
  vi.useRealTimers();
  // Wait until the last cancellation has reached the server.
  const [{ getHub }, { getEntryQueue }] = await Promise.all([
    import('#core/hub/chatHub.ts'),
    import('./denEntry.ts'),
  ]);
  // The queue runs its tasks in order, so this empty task finishes only after any cancellation
  // that was queued before it.
  await getEntryQueue(getHub())(async () => undefined);
  await closePage(server);
});

/**
 * Sam asks to enter Maya's den. This returns before the server has answered, so tests have to wait
 * for `shown` to be called.
 */
async function enterDen() {
  const { requestEntry } = await import('./requestEntry.ts');
  const shown = vi.fn<(entry: DenEntry) => void>();
  return { leave: requestEntry(maya.id, shown), shown };
}

test('an approved visit ends when the visitor leaves', async () => {
  // Start listening before the request is sent. Otherwise its event could arrive before anyone
  // waits for it.
  const entryRequest = maya.next('DenEntryChanged');
  const { leave, shown } = await enterDen();
  const { id } = await entryRequest;
  await vi.waitFor(() => expect(shown.mock.lastCall?.[0].request).toMatchObject({ id, status: 'pending' }));
  await maya.hub.invoke('RespondDenEntry', id, true);
  await vi.waitFor(() => expect(shown.mock.lastCall?.[0].request?.status).toBe('approved'));

  const ended = maya.next('DenEntryChanged');
  leave();
  expect(await ended).toMatchObject({ id, status: 'cancelled' });
});

test('cancels the previous request before sending the next one', async () => {
  // Collects the statuses in the order in which the owner's connection receives them.
  const seen: string[] = [];
  maya.hub.on('DenEntryChanged', ({ status }) => seen.push(status));
  const first = await enterDen();
  await vi.waitFor(() => expect(seen).toEqual(['pending']));
  // `leave` returns before the cancellation is sent, and the next request follows at once. Only
  // the shared queue keeps 'cancelled' ahead of the second 'pending'.
  first.leave();
  const second = await enterDen();
  await vi.waitFor(() => expect(seen).toEqual(['pending', 'cancelled', 'pending']));
  await vi.waitFor(() => expect(second.shown.mock.lastCall?.[0].request?.status).toBe('pending'));
});

test("a request that nobody answers disappears from the owner's list", async () => {
  const { followVisitors } = await import('./followVisitors.ts');
  const waiting = vi.fn<(requests: readonly DenEntryRequest[]) => void>();
  // The roles are swapped here: Sam owns the den and Maya is the visitor.
  const door = followVisitors(samId, waiting);
  await maya.hub.invoke('RequestDenEntry', samId);
  await vi.waitFor(() => expect(waiting.mock.lastCall?.[0]).toMatchObject([{ visitorName: 'Maya' }]));
  // The local server gives a request one minute, so 61 seconds puts its expiry in the past. Only
  // `Date` is faked: the interval in `followVisitors` still runs in real time and removes the
  // request without any event.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 61_000 });
  await vi.waitFor(() => expect(waiting.mock.lastCall?.[0]).toEqual([]));
  door.stop();
});

test('ignores an approval that arrives hours after the request', async () => {
  // Capture the handlers before `requestEntry` subscribes, so that the test can deliver events to
  // it by hand.
  const emitEvent = captureHandlers((await import('#core/hub/chatHub.ts')).getHub());
  const entryRequest = maya.next('DenEntryChanged');
  const { shown } = await enterDen();
  const request = await entryRequest;
  await vi.waitFor(() => expect(shown.mock.lastCall?.[0].request?.status).toBe('pending'));
  // Jumps 8 × 3,600,000 ms ahead. The expiry timer runs in real time and hasn't fired, as on a
  // laptop that was asleep, so `update` has to notice the expiry when the approval arrives.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 8 * 3_600_000 });
  // The server sends the request's state again on every new connection.
  for (const status of ['approved', 'approved'] as const) {
    // The first approval replaces the pending request, so on the second pass the status no longer
    // shows that it expired. Only the remembered `hasExpired` keeps the error.
    emitEvent('DenEntryChanged', { ...request, status });
    expect(shown.mock.lastCall?.[0].error).toMatch('The request expired.');
  }
});

test('the server decides how long a request stays open', async () => {
  // The local server always waits a minute, so this test writes the server's messages itself.
  const expiresAt = new Date(Date.now() + 600_000).toISOString();
  // Has no `ownerId`, because the test uses the same request from both sides: with Sam's ID for
  // the owner's list, and with Maya's for the visitor's request.
  const request = { id: 'r1', visitorName: 'Maya', status: 'pending', expiresAt } as const;
  const hub = (await import('#core/hub/chatHub.ts')).getHub();
  const emitEvent = captureHandlers(hub);
  const { followVisitors } = await import('./followVisitors.ts');
  const waiting = vi.fn<(requests: readonly DenEntryRequest[]) => void>();
  const door = followVisitors(samId, waiting);
  emitEvent('DenEntryChanged', { ...request, ownerId: samId });
  vi.spyOn(hub, 'invoke').mockResolvedValue({ ...request, ownerId: maya.id });
  const { shown } = await enterDen();
  await vi.waitFor(() => expect(shown).toHaveBeenCalled());

  // Five of the ten minutes have passed. A limit of one minute built into the client would have
  // dropped 'r1' and refused the approval below.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 300_000 });
  emitEvent('DenEntryChanged', { ...request, id: 'r2', ownerId: samId });
  expect(waiting.mock.lastCall?.[0].map(({ id }) => id)).toEqual(['r1', 'r2']);
  emitEvent('DenEntryChanged', { ...request, ownerId: maya.id, status: 'approved' });
  expect(shown.mock.lastCall?.[0]).toMatchObject({ request: { status: 'approved' }, error: '' });
  door.stop();
});

test('shows everyone who asks to enter, but rings only for new requests', async () => {
  // Sent before anyone follows the visitors, so this request reaches the page through the loaded
  // list, which doesn't ring.
  const early = await maya.hub.invoke('RequestDenEntry', samId);
  const { sounds } = await import('#core/sounds/sounds.ts');
  const rung = vi.spyOn(sounds, 'notify').mockReturnValue(undefined);
  const { followVisitors } = await import('./followVisitors.ts');
  const waiting = vi.fn<(requests: readonly DenEntryRequest[]) => void>();
  const door = followVisitors(samId, waiting);
  await vi.waitFor(() => expect(waiting.mock.lastCall?.[0]).toEqual([early]));
  expect(rung).not.toHaveBeenCalled();
  const late = await maya.hub.invoke('RequestDenEntry', samId);
  // Maya's second request takes the place of her first, so only `late` is still waiting.
  await vi.waitFor(() => expect(waiting.mock.lastCall?.[0]).toEqual([late]));
  expect(rung).toHaveBeenCalledTimes(1);
  door.stop();
});
