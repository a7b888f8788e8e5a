// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { closePage, intercept, openPage, signUp } from '../testing/page.ts';

/**
 * Global of the happy-dom test environment. `setURL` changes the address without loading a page,
 * which the last test needs to arrive with a `?push=` query.
 */
declare const happyDOM: { setURL(url: string): void };

let server: LocalServer;
let webPush: typeof import('./webPush.ts') & typeof import('./webPushChoice.ts');
/**
 * Read by the `location` proxy on each access, so a test can leave HTTPS midway by assigning
 * another value.
 */
let protocol: string;
let api: typeof import('../requests/api.ts')['api'];

/** Simulates the browser's side of pushes. With `isBlocked`, no service worker can be registered. */
function fakeBrowser({ isBlocked = false } = {}) {
  const keys = { p256dh: 'BPublic-key_', auth: 'secret' };
  const subscription = {
    toJSON: () => ({ endpoint: 'https://push.test/1', keys }),
    unsubscribe: vi.fn(async () => {
      subscribed = null;
      return true;
    }),
  };
  // The one piece of state behind the fake: `subscribe` fills it, `unsubscribe` empties it and
  // `getSubscription` reads it. Tests thus see the same subscription come and go as the code under
  // test does.
  let subscribed: typeof subscription | null = null;
  const pushManager = {
    getSubscription: async () => subscribed,
    subscribe: vi.fn(async (_: PushSubscriptionOptionsInit) => {
      subscribed = subscription;
      return subscription;
    }),
  };
  const registration = { pushManager };
  // A real `EventTarget`, so that a test can dispatch `message` events as if the service worker
  // had posted them.
  const workers = Object.assign(new EventTarget(), {
    register: vi.fn(async () => (isBlocked ? Promise.reject(new Error('blocked')) : registration)),
    // When blocked, this resolves to undefined while `ready` stays pending forever, so code that
    // awaits `ready` hangs.
    getRegistration: async () => (isBlocked ? undefined : registration),
    ready: isBlocked ? new Promise(() => undefined) : Promise.resolve(registration),
  });
  Object.defineProperty(navigator, 'serviceWorker', { value: workers, configurable: true });
  vi.stubGlobal('PushManager', class {});
  const permission = { permission: 'default', requestPermission: vi.fn(async () => grant('granted')) };
  // Sets the stored permission as well as returning the answer, because `enableWebPush` uses the
  // returned value while `webPushStatus` reads `Notification.permission`.
  const grant = (answer: string) => {
    permission.permission = answer;
    return answer;
  };
  vi.stubGlobal('Notification', permission);
  return { workers, pushManager, grant, permission };
}

beforeEach(async () => {
  server = await startLocalServer();
  openPage(server);
  vi.spyOn(location, 'reload').mockReturnValue(undefined);
  await signUp(server, 'maya');
  webPush = { ...(await import('./webPush.ts')), ...(await import('./webPushChoice.ts')) };
  ({ api } = await import('../requests/api.ts'));
  // Pushes need a secure page, and the local server doesn't offer one.
  protocol = 'https:';
  const page: ProxyHandler<Location> = {
    // The real object is also passed as the receiver, so getters of `location` run on it and not
    // on the proxy.
    get: (real, name) => (name === 'protocol' ? protocol : Reflect.get(real, name, real)),
  };
  vi.stubGlobal('location', new Proxy(location, page));
});
afterEach(async () => {
  // `fakeBrowser` defines this property directly on `navigator` and not through a stub of Vitest,
  // so it must be deleted by hand. That works because it was defined as configurable.
  Reflect.deleteProperty(navigator, 'serviceWorker');
  await closePage(server);
});

/** Number of devices to which the server would push. */
const devices = async () => (await api.sendPushTest()).subscriptions;

test('registers the browser once when pushes are switched on, and removes it when they are switched off', async () => {
  const { pushManager } = fakeBrowser();
  expect(await webPush.webPushStatus()).toBe('off');
  expect(await webPush.enableWebPush()).toBe('on');
  // The second call finds the existing subscription and only registers its token again. The server
  // still counts one device, and `subscribe` has run once.
  expect(await webPush.enableWebPush()).toBe('on');
  expect([await webPush.webPushStatus(), await devices()]).toEqual(['on', 1]);
  const [options] = pushManager.subscribe.mock.calls[0] ?? [];
  expect(options).toMatchObject({ userVisibleOnly: true });
  // The length of an uncompressed public key.
  expect(options?.applicationServerKey).toHaveLength(65);
  expect(pushManager.subscribe).toHaveBeenCalledTimes(1);

  await webPush.disableWebPush();
  expect([await webPush.webPushStatus(), await devices()]).toEqual(['off', 0]);
});

test('keeps pushes off if the server could not be notified', async () => {
  fakeBrowser();
  // Fails only the first registration. `subscribeToPush` then drops the subscription it has just
  // made and rethrows, so the status is off, and the second attempt reaches the real server.
  vi.spyOn(api, 'registerPushToken').mockRejectedValueOnce(new TypeError('Failed to fetch'));
  await expect(webPush.enableWebPush()).rejects.toThrow();
  expect([await webPush.webPushStatus(), await devices()]).toEqual(['off', 0]);
  expect([await webPush.enableWebPush(), await devices()]).toEqual(['on', 1]);
});

test('returns why pushes are not available', async () => {
  const { permission, grant } = fakeBrowser();
  // The user closes the prompt without an answer. The permission stays undecided, which counts as
  // off and not as denied.
  permission.requestPermission.mockImplementation(async () => grant('default'));
  expect(await webPush.enableWebPush()).toBe('off');
  permission.requestPermission.mockImplementation(async () => grant('denied'));
  expect([await webPush.enableWebPush(), await webPush.webPushStatus()]).toEqual(['denied', 'denied']);
  // With the permission granted, `webPushStatus` gets past its check for "denied" and asks the
  // server for the key, which is refused below.
  grant('granted');
  permission.requestPermission.mockImplementation(async () => 'granted');
  const key = intercept('/api/me/web-push-key', async () =>
    Response.json({ error: 'None here.' }, { status: 404 }),
  );
  // The same refusal shows up in two ways: the status turns it into a value, while `enableWebPush`
  // rejects with the server's message, because fetching the key is the first step of subscribing.
  expect(await webPush.webPushStatus()).toBe('unavailable');
  await expect(webPush.enableWebPush()).rejects.toThrow('None here.');
  // A lost response isn't a refusal.
  key.mockRejectedValue(new TypeError('Failed to fetch'));
  await expect(webPush.webPushStatus()).rejects.toThrow('Cannot reach');
  // The protocol is checked before the key is requested, so the key request that still fails no
  // longer matters.
  protocol = 'http:';
  expect(await webPush.webPushStatus()).toBe('unsupported');
});

test('stops pushes with the session, even an expired one, and resumes them when the same user signs in', async () => {
  const { pushManager } = fakeBrowser();
  const { startPush } = await import('./push.ts');
  const { useAuth } = await import('../session/auth.ts');
  startPush();
  await webPush.enableWebPush();
  // Created while Maya is signed in, for Sam's account further down.
  const { code } = await api.createInvite();
  // Signs Maya in and polls until the server counts her device again. The subscription is restored
  // by the new session, without another call to `enableWebPush`.
  const comeBack = async () => {
    await useAuth.getState().login('maya', 'porch-light');
    await vi.waitFor(async () => expect(await devices()).toBe(1));
  };
  await useAuth.getState().logout();
  expect(await pushManager.getSubscription()).toBeNull();
  await comeBack();

  const { setAccessToken } = await import('../requests/session/tokens.ts');
  // The new password equals the old one, so `comeBack` can still sign in. The session then ends
  // without a sign-out: the access token is replaced by an invalid one before the refresh.
  await api.changePassword('porch-light', 'porch-light');
  setAccessToken('expired');
  await api.tryRefresh();
  await vi.waitFor(async () => expect(await pushManager.getSubscription()).toBeNull());

  await signUp(server, 'sam', code);
  // The choice is stored under a personal key. Maya's "on" doesn't apply to Sam, who has neither a
  // choice nor a subscription in this browser.
  expect([await webPush.webPushStatus(), await devices()]).toEqual(['off', 0]);
  await useAuth.getState().logout();
  await comeBack();
  // Saves "off" as Maya's choice, unlike a sign-out, which leaves the choice alone.
  // `resumeWebPush` therefore doesn't subscribe at her next sign-in.
  await webPush.disableWebPush();
  await useAuth.getState().logout();
  await useAuth.getState().login('maya', 'porch-light');
  expect(await webPush.webPushStatus()).toBe('off');
});

test('signs out without waiting for a service worker that could not be registered', async () => {
  fakeBrowser({ isBlocked: true });
  const { startPush } = await import('./push.ts');
  const { useAuth } = await import('../session/auth.ts');
  startPush();
  // Would never finish if stopping pushes awaited `serviceWorker.ready`. `stopWebPush` asks for
  // the registration instead, gets undefined and returns null.
  await useAuth.getState().logout();
  expect(useAuth.getState().status).toBe('unauthenticated');
});

test('opens the target of a push immediately in an open page, and in a new page once its workspace is ready', async () => {
  const { workers } = fakeBrowser();
  const { initPushNavigation } = await import('./push.ts');
  const { consumePendingPush } = await import('./pushTarget.ts');
  const openWith = (push: string) => {
    happyDOM.setURL(`${server.origin}/?push=${encodeURIComponent(push)}`);
    initPushNavigation();
  };
  const target = { type: 'dm', conversationId: 'c1' };
  openWith(JSON.stringify(target));
  // The query is gone from the address, so loading the page again doesn't open the target a second
  // time.
  expect(location.href).toBe(`${server.origin}/`);
  // A target is handed out once: the first call returns it and clears it, and the second returns
  // null.
  expect([consumePendingPush(), consumePendingPush()]).toEqual([target, null]);

  const targets: unknown[] = [];
  const listen = (event: Event) => {
    // Cancelling tells the sender that the event was handled, so the target isn't also kept for
    // `consumePendingPush`.
    event.preventDefault();
    targets.push(event instanceof CustomEvent && event.detail);
  };
  window.addEventListener('quorvel:push-nav', listen);
  workers.dispatchEvent(
    new MessageEvent('message', {
      data: { type: 'quorvel:push-nav', data: { type: 'channel', channelId: 'kitchen' } },
    }),
  );
  // Neither a message without a usable target nor one of another shape may reach the listener, so
  // `targets` keeps its single entry.
  workers.dispatchEvent(new MessageEvent('message', { data: { type: 'quorvel:push-nav', data: {} } }));
  workers.dispatchEvent(new MessageEvent('message', { data: 'something else' }));
  expect([targets, consumePendingPush()]).toEqual([[{ type: 'channel', channelId: 'kitchen' }], null]);
  window.removeEventListener('quorvel:push-nav', listen);
  // Unreadable JSON in the address must neither throw nor leave a pending target.
  openWith('{not-json');
  expect(consumePendingPush()).toBeNull();
});
