import { once } from 'node:events';
import type { Browser, BrowserContext, Page, Worker } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import type { Channel, Server } from '#contract/places/servers.ts';
import { type LocalServer, startLocalServer } from '../localserver/server.ts';
import { signIn as connect } from '../localserver/testPerson.ts';
import { launchChromium } from '../tools/chromium.ts';
import { signInToPorch } from './app.ts';

/** Browsers only accept push messages on secure pages, so this address stands in for the local server. */
const ORIGIN = 'https://quorvel.test';

let server: LocalServer;
let browser: Browser;
let context: BrowserContext;
let page: Page;
let worker: Worker;
/** Makes the browser receive a push message, as if its push service had sent it. */
let push: (payload: string) => Promise<unknown>;

beforeAll(async () => {
  server = await startLocalServer({ demo: true, clientDir: 'dist/client' });
  browser = await launchChromium();
});
afterAll(async () => {
  await browser.close();
  await server.close();
});

async function routeToServer() {
  await context.route(`${ORIGIN}/**`, async route => {
    const url = route.request().url().replace(ORIGIN, server.origin);
    await route.fulfill({ response: await route.fetch({ url }) });
  });
  await context.routeWebSocket(/\/hubs\//, near => {
    const far = new WebSocket(near.url().replace(/^wss:\/\/[^/]+/, server.origin.replace('http', 'ws')));
    // If a page closes right away, this socket closes before it has opened, which counts as an error.
    const opened = once(far, 'open').catch(() => null);
    near.onMessage(async message => {
      if (await opened) far.send(message);
    });
    near.onClose(() => far.close());
    far.on('message', message => near.send(`${message}`));
  });
}

beforeEach(async () => {
  context = await browser.newContext({ permissions: ['notifications'] });
  await routeToServer();
  page = await context.newPage();
  const devTools = await context.newCDPSession(page);
  const registrationId = new Promise<string>(resolve => {
    devTools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations: [registered] }) => {
      if (registered) resolve(registered.registrationId);
    });
  });
  await devTools.send('ServiceWorker.enable');
  const started = context.waitForEvent('serviceworker');
  await page.goto(ORIGIN);
  worker = await started;
  await page.evaluate(() => navigator.serviceWorker.ready.then(() => undefined));
  const target = { origin: ORIGIN, registrationId: await registrationId };
  push = data => devTools.send('ServiceWorker.deliverPushMessage', { ...target, data });
  await inWorker('navigator.setAppBadge = async count => { globalThis.badge = count; }');
  return async () => {
    // Requests that the page is still sending would fail once the browser has closed.
    await context.unrouteAll({ behavior: 'ignoreErrors' });
    await context.close();
  };
});

const inWorker = <Result>(script: string) => worker.evaluate<Result>(script);

/** Waits for the badge, which is set last. Looking at the notifications earlier makes the browser lose some. */
async function waitForBadge(count: number) {
  await expect.poll(() => inWorker('globalThis.badge')).toBe(count);
}

test('shows a notification for every push message, and replaces the previous one of the same conversation', async () => {
  const fromSam = (body: string, conversationId: string) =>
    push(JSON.stringify({ title: 'Sam', body, data: { type: 'dm', conversationId } }));
  await fromSam('Soup?', 'c1');
  await fromSam('It gets cold.', 'c1');
  await fromSam('Film at eight', 'c2');
  await push('not JSON');
  await push('null');
  await waitForBadge(4);
  const shown = await inWorker<string[][]>(
    'registration.getNotifications().then(all => all.map(({ title, body }) => [title, body]))',
  );
  expect(shown.sort()).toEqual([
    ['Quorvel', ''],
    ['Quorvel', ''],
    ['Sam', 'Film at eight'],
    ['Sam', 'It gets cold.'],
  ]);
});

test('a tap on a notification opens its channel, whether the app is open or not', async () => {
  const kofi = await connect(server, 'kofi');
  const servers: readonly Server[] = (await kofi.request('GET', '/api/servers')).body;
  const serverId = servers.find(({ name }) => name === 'Sunday League')?.id;
  const channels: readonly Channel[] = (await kofi.request('GET', `/api/servers/${serverId}/channels`)).body;
  await kofi.hub.stop();

  /** Simulates a tap: a real one needs a desktop around the browser. */
  async function tapPushAbout(channel: string) {
    const channelId = channels.find(({ name }) => name === channel)?.id;
    await inWorker('globalThis.badge = 0');
    await push(JSON.stringify({ title: 'Theo', data: { type: 'channel', serverId, channelId } }));
    await waitForBadge(1);
    await inWorker(`registration.getNotifications().then(([notification]) => {
      dispatchEvent(new NotificationEvent('notificationclick', { notification }));
    })`);
  }
  const seeChannel = (name: string) => page.getByRole('heading', { name }).waitFor();

  await signInToPorch(page, 'kofi');
  await seeChannel('the-sofa');
  await tapPushAbout('after-the-whistle');
  await seeChannel('after-the-whistle');

  // Only a real tap may open a window, so save the address instead.
  await inWorker(`
    clients.matchAll = async () => [];
    clients.openWindow = async address => { globalThis.opened = address; };
  `);
  await tapPushAbout('match-day');
  await expect.poll(() => inWorker('globalThis.opened')).toBeTruthy();
  await page.goto(new URL(await inWorker<string>('globalThis.opened'), ORIGIN).href);
  await seeChannel('match-day');
  expect(page.url()).toBe(`${ORIGIN}/`);
});
