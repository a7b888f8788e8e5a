// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { closePage, openPage, signUp } from '../testing/page.ts';

type Listener = (event: unknown) => void;

/** The simulated phone: its permission, the calls it has received, and its listeners. */
const phone = {
  permission: 'granted',
  calls: [] as string[],
  listeners: new Map<string, Listener>(),
};

vi.mock('../platform/platform.ts', async load => ({
  ...(await load<typeof import('../platform/platform.ts')>()),
  isNative: true,
  isNativeAndroid: true,
}));
vi.mock('@capacitor/push-notifications', () => ({
  PushNotifications: {
    checkPermissions: async () => ({ receive: phone.permission }),
    requestPermissions: async () => {
      phone.calls.push('permission');
      return { receive: phone.permission };
    },
    createChannel: async ({ id }: { id: string }) => phone.calls.push(id),
    unregister: async () => phone.calls.push('unregister'),
    removeAllDeliveredNotifications: async () => phone.calls.push('wipe'),
    removeAllListeners: async () => phone.listeners.clear(),
    addListener: async (event: string, listener: Listener) => phone.listeners.set(event, listener),
    register: async () => {
      phone.calls.push('register');
      phone.listeners.get('registration')?.({ value: 'phone-1' });
    },
  },
}));

let server: LocalServer;
beforeEach(async () => {
  Object.assign(phone, { permission: 'granted', calls: [] });
  phone.listeners.clear();
  server = await startLocalServer();
  openPage(server);
  vi.spyOn(location, 'reload').mockReturnValue(undefined);
  const { startPush } = await import('./push.ts');
  startPush();
});
afterEach(() => closePage(server));

/** Number of devices to which the server would push. */
async function devices() {
  const { api } = await import('../requests/api.ts');
  return (await api.sendPushTest()).subscriptions;
}

test('registers a phone on reconnect if its registration was lost', async () => {
  const { api } = await import('../requests/api.ts');
  const register = vi.spyOn(api, 'registerPushToken').mockRejectedValueOnce(new TypeError('Failed to fetch'));
  await signUp(server, 'maya');
  await vi.waitFor(() => expect(register).toHaveBeenCalled());
  await (await import('../hub/chatHub.ts')).startHub();
  await vi.waitFor(async () => expect(await devices()).toBe(1));
});

test('registers the phone on every sign-in, and removes it on sign-out', async () => {
  await signUp(server, 'maya');
  await vi.waitFor(async () => expect(await devices()).toBe(1));
  expect(phone.calls).toEqual(['quorvel_messages', 'register']);

  const opened = vi.fn();
  window.addEventListener('quorvel:push-nav', event => opened(event instanceof CustomEvent && event.detail));
  const tap = phone.listeners.get('pushNotificationActionPerformed');
  tap?.({ notification: { data: { type: 'dm', conversationId: 'c1' } } });
  tap?.({ notification: { data: undefined } });
  expect(opened.mock.calls).toEqual([[{ type: 'dm', conversationId: 'c1' }]]);

  const { useAuth } = await import('../session/auth.ts');
  await useAuth.getState().logout();
  expect(phone.listeners.size).toBe(0);
  expect(phone.calls.slice(-2)).toEqual(['unregister', 'wipe']);
  await useAuth.getState().login('maya', 'porch-light');
  await vi.waitFor(() => expect(phone.calls.filter(one => one === 'register')).toHaveLength(2));
  await vi.waitFor(async () => expect(await devices()).toBe(1));
});

test('does not register a phone without permission, and asks again on the next sign-in', async () => {
  phone.permission = 'prompt';
  await signUp(server, 'maya');
  await vi.waitFor(() => expect(phone.calls).toEqual(['permission']));
  const { registerAndroidPush } = await import('./androidPush.ts');
  await vi.waitFor(async () => {
    await registerAndroidPush();
    expect(phone.calls.length).toBeGreaterThan(1);
  });
  expect([phone.listeners.size, await devices()]).toEqual([0, 0]);
});
