// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { LocalServer } from '../../../localserver/server.ts';
import { wait } from '../async.ts';
import { delayEvents } from '../testing/hubEvents.ts';
import { closePage, delayRequests, intercept, openPageOf } from '../testing/page.ts';

let server: LocalServer;
let hub: typeof import('./chatHub.ts');
let supervision: typeof import('./supervision.ts');

beforeEach(async () => {
  server = await openPageOf('maya');
  hub = await import('./chatHub.ts');
  supervision = await import('./supervision.ts');
  // Fakes only the page's own timers. The network needs real time.
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] });
});
afterEach(() => closePage(server));

test('a second call to start the hub waits for the same connection', async () => {
  // There is no connection yet, so this is false without asking the server.
  expect(await hub.pingHub()).toBe(false);
  const first = hub.startHub();
  const second = hub.startHub();
  // The second call is awaited first, to show that it doesn't resolve before the hub can be used.
  await second;
  expect(await hub.getHub().invoke('GetActiveCall')).toBeNull();
  await first;
  expect(await hub.pingHub()).toBe(true);
});

test('a call to start the hub while it reconnects waits for the connection', async () => {
  await hub.startHub();
  // Subscribes before the server hangs up, because an event that came earlier would be missed.
  const isLost = new Promise<void>(resolve => hub.subscribeHubLost(resolve));
  server.hangUp();
  await isLost;
  const isUp = hub.startHub();
  await vi.advanceTimersByTimeAsync(1_000);
  await isUp;
  expect(await hub.getHub().invoke('GetActiveCall')).toBeNull();
});

test('retries a failed start until it works, and then reports one reconnect', async () => {
  const reconnected = vi.fn();
  hub.subscribeHubReconnected(reconnected);
  const { setAccessToken } = await import('../requests/session/tokens.ts');
  // Without a token, connecting needs a refresh first, so the intercepted refresh decides whether
  // a start works.
  setAccessToken(null);
  // The current call is already counted, so the first two fail and the third goes through.
  const refresh = intercept('/api/auth/refresh', send =>
    refresh.mock.calls.length > 2 ? send() : Promise.reject(new Error('offline')),
  );

  const isUp = hub.startHub();
  // Waits for `Disconnected` as well, because the pause begins only after the start has failed.
  // Moving the clock sooner would not end it.
  await vi.waitFor(() =>
    expect([refresh.mock.calls.length, hub.getHub().state]).toEqual([1, 'Disconnected']),
  );
  await vi.advanceTimersByTimeAsync(1_000);
  await vi.waitFor(() =>
    expect([refresh.mock.calls.length, hub.getHub().state]).toEqual([2, 'Disconnected']),
  );
  expect(reconnected).not.toHaveBeenCalled();
  // The second pause is twice the first, 2 s after 1 s.
  await vi.advanceTimersByTimeAsync(2_000);
  await isUp;
  expect(reconnected).toHaveBeenCalledTimes(1);
  expect(await hub.pingHub()).toBe(true);
});

test('reports a reconnect when the first start succeeds after the caller has stopped waiting', async () => {
  const reconnected = vi.fn();
  hub.subscribeHubReconnected(reconnected);
  const { setAccessToken } = await import('../requests/session/tokens.ts');
  setAccessToken(null);
  const refresh = intercept('/api/auth/refresh', async send => {
    await wait(5_000);
    return send();
  });
  const { sent, release } = delayRequests('/hubs/chat/negotiate');

  // The expectation is attached right away, so that the rejection is already handled when it
  // comes.
  const gaveUp = expect(hub.startHub()).rejects.toThrow();
  // The 5 s timer exists only once the refresh has been called, so the clock must not move before
  // that.
  await vi.waitFor(() => expect(refresh).toHaveBeenCalled());
  await vi.advanceTimersByTimeAsync(5_000);
  await vi.waitFor(() => expect(sent).toHaveBeenCalled());
  // With the 5 s of the refresh, this reaches the 10 s after which `startHub` gives up. The
  // attempt itself goes on, held at the negotiation.
  await vi.advanceTimersByTimeAsync(5_000);
  await gaveUp;
  release();
  await vi.waitFor(() => expect(reconnected).toHaveBeenCalledTimes(1));
});

test('after the server has refused the token, renews it and connects on the next attempt', async () => {
  const { setAccessToken } = await import('../requests/session/tokens.ts');
  setAccessToken('from before the server was restarted', Date.now() + 900_000);
  const isUp = hub.startHub();
  // The first attempt fails, and the next comes after a pause of 1 s. Each check moves the clock
  // on by half a second until then.
  await vi.waitFor(async () => {
    await vi.advanceTimersByTimeAsync(500);
    expect(hub.getHub().state).toBe('Connected');
  });
  await isUp;
});

test('pauses between connection attempts grow to 30 s, and end early when the user returns or sends something', async () => {
  await hub.startHub();
  const end = supervision.superviseHub(vi.fn());
  let isDead = true;
  const negotiate = intercept('/hubs/chat/negotiate', send =>
    isDead ? Promise.reject(new TypeError('Failed to fetch')) : send(),
  );
  const isLost = new Promise<void>(resolve => hub.subscribeHubLost(resolve));
  server.hangUp();
  await isLost;
  const tries = async (number: number, afterMs: number) => {
    await vi.advanceTimersByTimeAsync(afterMs);
    await vi.waitFor(() => expect(negotiate).toHaveBeenCalledTimes(number));
  };
  // Each pause doubles, and 32 s is cut to 30 s.
  const pauses = [1_000, 2_000, 4_000, 8_000, 16_000, 30_000, 30_000];
  // `failed` counts from 0, so after the first pause one negotiation is expected, and after the
  // last one seven.
  for (const [failed, ms] of pauses.entries()) await tries(failed + 1, ms);

  // Returning cuts the pause of 30 s to what is left of the 3 s gap since the last try.
  window.dispatchEvent(new Event('focus'));
  await tries(8, 3_000);

  isDead = false;
  // The clock isn't moved here: `startHub` connects at once instead of waiting for the pause to
  // end.
  await hub.startHub();
  end();
});

test('after a sleep, keeps a connection that still answers and replaces a dead one', async () => {
  const setConnected = vi.fn();
  const reconnected = vi.fn();
  hub.subscribeHubReconnected(reconnected);
  await hub.startHub();
  supervision.superviseHub(setConnected);
  const { connectionId } = hub.getHub();
  const sleep = async () => {
    // Setting the time fires no timers, just as none run while a device sleeps. The 10 s that
    // follow let the page's timers run again.
    vi.setSystemTime(Date.now() + 3_600_000);
    await vi.advanceTimersByTimeAsync(10_000);
  };

  // While the clock runs evenly, nothing is reported.
  await vi.advanceTimersByTimeAsync(20_000);
  expect(setConnected).not.toHaveBeenCalled();
  await sleep();
  await vi.waitFor(() => expect(setConnected.mock.calls).toEqual([[true]]));
  expect(hub.getHub().connectionId).toBe(connectionId);

  // The connection is dead: the server never answers.
  vi.spyOn(hub.getHub(), 'invoke').mockReturnValueOnce(new Promise(() => undefined));
  await sleep();
  // `pingHub` gives up after 6 s without an answer, and then `hardReconnect` replaces the
  // connection. Only one `invoke` was mocked.
  await vi.advanceTimersByTimeAsync(6_000);
  await vi.waitFor(() => expect(reconnected).toHaveBeenCalledTimes(1));
  expect(setConnected).toHaveBeenCalledTimes(1);
  expect(hub.getHub().connectionId).not.toBe(connectionId);
});

test.each([
  'the page wakes when the user returns',
  'the page wakes before the user returns',
  'the network has changed',
])('does not send requests over a dead connection: %s', async when => {
  await hub.startHub();
  supervision.superviseHub(vi.fn());
  const { connectionId } = hub.getHub();
  delayEvents(hub.getHub());
  const hasSlept = when.includes('wakes');
  if (hasSlept) vi.setSystemTime(Date.now() + 60_000);
  if (when.includes('before')) {
    const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
    // The page's timers run while it is still hidden, so it can notice the sleep before `focus`
    // arrives.
    await vi.advanceTimersByTimeAsync(10_000);
    hidden.mockRestore();
  }
  window.dispatchEvent(new Event(hasSlept ? 'focus' : 'online'));
  // The old hub may still say `Connected`, and `startHub` would then return at once. It is called
  // after the event because it first waits for the latest `checkConnection`.
  const isUp = hub.startHub();
  await vi.advanceTimersByTimeAsync(6_000);
  await isUp;
  // A closed hub has no id, and null would also differ from the old one, so this asks for a real
  // id first.
  expect(hub.getHub().connectionId).toEqual(expect.any(String));
  expect(hub.getHub().connectionId).not.toBe(connectionId);
});

test('keeps a connection that survives a short outage, and reports that data may have been missed', async () => {
  await hub.startHub();
  const end = supervision.superviseHub(vi.fn());
  const { connectionId } = hub.getHub();
  const missed = vi.fn();
  // Subscribed after the start, so the `start` report of the first connection isn't counted.
  (await import('./missed.ts')).subscribeMissed(missed);
  window.dispatchEvent(new Event('offline'));
  window.dispatchEvent(new Event('online'));
  await vi.waitFor(() => expect(missed).toHaveBeenCalledWith('return'));
  // The same id shows that `return` was reported without a new connection.
  expect(hub.getHub().connectionId).toBe(connectionId);
  end();
});

test('reports that data may have been missed when the user returns to the page, but at most every 8 s', async () => {
  const setConnected = vi.fn();
  const missed = vi.fn();
  (await import('./missed.ts')).subscribeMissed(missed);
  const woke = vi.fn();
  hub.subscribeWake(woke);
  supervision.superviseHub(setConnected);
  const hidden = vi.spyOn(document, 'hidden', 'get');
  // Returns the totals so far of wakes and of reports of missed data, not what this one event
  // added.
  const after = (target: EventTarget, event: string) => {
    target.dispatchEvent(new Event(event));
    return [woke.mock.calls.length, missed.mock.calls.length];
  };

  expect(after(window, 'focus')).toEqual([1, 1]);
  // The second return still counts as a wake, but comes within 8 s of the last report.
  expect(after(window, 'focus')).toEqual([2, 1]);
  vi.setSystemTime(Date.now() + 8_000);
  hidden.mockReturnValue(true);
  // A hidden page has not come to the front, so neither total changes, although the 8 s are over.
  expect(after(document, 'visibilitychange')).toEqual([2, 1]);
  // The native event counts even while the page is hidden.
  expect(after(window, 'quorvel:native-wake')).toEqual([3, 2]);
  after(window, 'offline');
  expect(setConnected).toHaveBeenLastCalledWith(false);
});
