import { type Browser, type BrowserContext, chromium, type Page, type Worker } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { findChromium } from '../tools/chromium.ts';

/** Browsers take pushes on secure pages only: the page and the worker seem to come from there. */
const ORIGIN = 'https://quorvel.test';
/** Shows in its title what the worker says to it. */
const PAGE = `<title>Quorvel</title><script>
  navigator.serviceWorker.onmessage = ({ data }) => { document.title = JSON.stringify(data); };
</script>`;
const PATIENT = { timeout: 10_000 };

let browser: Browser;
let context: BrowserContext;
let page: Page;
let worker: Worker;
/** Has the browser receive a push, as if its push service had sent it. */
let push: (payload: string) => Promise<unknown>;

beforeAll(async () => {
  browser = await chromium.launch({ executablePath: findChromium() });
});
afterAll(() => browser.close());

beforeEach(async () => {
  context = await browser.newContext({ permissions: ['notifications'] });
  await context.route(`${ORIGIN}/**`, route => {
    const { pathname } = new URL(route.request().url());
    return route.fulfill(
      pathname === '/' ? { contentType: 'text/html', body: PAGE } : { path: `dist/client${pathname}` },
    );
  });
  page = await context.newPage();
  await page.goto(ORIGIN);

  const devTools = await context.newCDPSession(page);
  const registrationId = new Promise<string>(resolve => {
    devTools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations: [registered] }) => {
      if (registered) resolve(registered.registrationId);
    });
  });
  await devTools.send('ServiceWorker.enable');
  const started = context.waitForEvent('serviceworker');
  await page.evaluate(async () => {
    await navigator.serviceWorker.register('sw.js');
    await navigator.serviceWorker.ready;
  });
  worker = await started;
  const target = { origin: ORIGIN, registrationId: await registrationId };
  push = data => devTools.send('ServiceWorker.deliverPushMessage', { ...target, data });
  return () => context.close();
});

/** What the system shows, as "title: body". */
const shown = () =>
  page.evaluate(async () => {
    const registration = await navigator.serviceWorker.ready;
    return (await registration.getNotifications()).map(({ title, body }) => `${title}: ${body}`);
  });

const fromSam = (body: string, conversationId = 'c1') =>
  push(JSON.stringify({ title: 'Sam', body, data: { type: 'dm', conversationId } }));

/** A tap on the only notification. The browser's own tap cannot be had without a desktop around it. */
const tap = () =>
  worker.evaluate(`registration.getNotifications().then(([notification]) => {
    dispatchEvent(new NotificationEvent('notificationclick', { notification }));
  })`);

test('every push shows something, and a newer one takes the place of the last of its conversation', async () => {
  // One by one: the browser loses one of two that come at the same moment.
  await fromSam('Soup?');
  await expect.poll(shown, PATIENT).toEqual(['Sam: Soup?']);
  await fromSam('It gets cold.');
  await expect.poll(shown, PATIENT).toEqual(['Sam: It gets cold.']);
  await fromSam('Film at eight', 'c2');
  await expect.poll(shown, PATIENT).toHaveLength(2);
  await push('not JSON');
  await expect.poll(shown, PATIENT).toContain('Quorvel: ');
  await push('null');
  await expect.poll(shown, PATIENT).toHaveLength(4);
});

test('a tap leads the open page to where the push is about', async () => {
  await fromSam('Soup?');
  await expect.poll(shown, PATIENT).toHaveLength(1);
  await tap();
  await expect
    .poll(async () => JSON.parse(await page.title()), PATIENT)
    .toEqual({ type: 'quorvel:push-nav', data: { type: 'dm', conversationId: 'c1' } });
  expect(await shown()).toEqual([]);
});

test('without an open page, a tap opens one that knows where to go', async () => {
  await fromSam('Soup?');
  await expect.poll(shown, PATIENT).toHaveLength(1);
  // Only a person's own tap may open windows: this one tells which it would open.
  await worker.evaluate(`
    clients.matchAll = async () => [];
    clients.openWindow = async address => { globalThis.opened = address; };
  `);
  await tap();
  await expect.poll(() => worker.evaluate('globalThis.opened'), PATIENT).toMatch(/^\.\/\?push=/);
  const opened = new URL(await worker.evaluate<string>('globalThis.opened'), ORIGIN);
  expect(JSON.parse(opened.searchParams.get('push') ?? '')).toEqual({ type: 'dm', conversationId: 'c1' });
});
