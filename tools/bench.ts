/** `npm run bench`: what people feel, measured against the built client, the local server and a real browser. */
import { gzipSync } from 'node:zlib';
import { type CDPSession, chromium, type Page } from 'playwright-core';
import { startLocalServer } from '../localserver/server.ts';
import { type Person, signIn } from '../localserver/testPerson.ts';
import { findChromium } from './chromium.ts';

const MESSAGES = 1_000;
const CHANNELS = 50;
const OPENINGS = 7;

const server = await startLocalServer({ demo: true, clientDir: 'dist/client' });
const browser = await chromium.launch({ executablePath: findChromium() });
const context = await browser.newContext({ viewport: { width: 1440, height: 900 } });

// The runner names every function through this helper, in the code that it hands to the page too.
await context.addInitScript('globalThis.__name = named => named');

const middle = (values: readonly number[]) =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0;
const show = (what: string, figure: string) => console.log(`${what.padEnd(64)} ${figure}`);
const composer = (page: Page) => page.getByRole('textbox', { name: /^Message #/ });

async function enter(): Promise<Page> {
  const page = await context.newPage();
  await page.goto(server.origin);
  await page.getByLabel('Username').fill('sam');
  await page.getByLabel('Password', { exact: true }).fill('porchlight');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'Skip tour' }).click();
  await composer(page).waitFor();
  return page;
}

/** Opens the page with the stored session; the script and style bytes it took, and the time until one can type. */
async function open() {
  const page = await context.newPage();
  const files = new Map<string, Promise<number>>();
  page.on('response', response => {
    if (/\.(js|css)$/.test(new URL(response.url()).pathname)) {
      files.set(
        response.url(),
        response.body().then(body => gzipSync(body).length),
      );
    }
  });
  // The clock runs in the page, so that the driver's own delay does not count.
  await page.addInitScript(() => {
    const look = () => {
      const field = document.querySelector<HTMLTextAreaElement>('textarea[placeholder^="Message #"]');
      if (field && !field.disabled) document.documentElement.dataset.typable = String(performance.now());
      else requestAnimationFrame(look);
    };
    requestAnimationFrame(look);
  });
  await page.goto(server.origin);
  await page.waitForSelector('html[data-typable]', { state: 'attached' });
  const typable = Number(await page.evaluate(() => document.documentElement.dataset.typable));
  const bytes = await Promise.all(files.values());
  await page.close();
  return { typable, kilobytes: bytes.reduce((sum, size) => sum + size, 0) / 1024 };
}

/** A thousand messages arrive in the open channel, as fast as the server takes them. */
async function flood(page: Page, friend: Person, channelId: string) {
  const mainThread = await context.newCDPSession(page);
  await mainThread.send('Performance.enable');
  await page.evaluate(() => {
    const frames: number[] = [];
    let last = performance.now();
    const next = (now: number) => {
      frames.push(now - last);
      last = now;
      requestAnimationFrame(next);
    };
    requestAnimationFrame(next);
    Object.assign(window, { frames });
  });
  const before = await busyMilliseconds(mainThread);
  for (let sent = 0; sent < MESSAGES; sent += 20) {
    await Promise.all(
      Array.from({ length: 20 }, (_, at) =>
        friend.hub.invoke('SendMessage', channelId, `Message ${sent + at + 1}`, null, null),
      ),
    );
  }
  await page.getByText(`Message ${MESSAGES}`, { exact: true }).waitFor();
  const busy = (await busyMilliseconds(mainThread)) - before;
  const longest = await page.evaluate(() =>
    Math.max(...(window as unknown as { frames: number[] }).frames.slice(1)),
  );
  return { busy, longest };
}

async function busyMilliseconds(session: CDPSession): Promise<number> {
  const { metrics } = await session.send('Performance.getMetrics');
  return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? 0) * 1000;
}

/** From the key press until the frame that shows its character is done. */
async function typing(page: Page) {
  await composer(page).click();
  await page.evaluate(() => {
    const waits: number[] = [];
    addEventListener(
      'keydown',
      ({ timeStamp }) =>
        requestAnimationFrame(() => {
          const frame = new MessageChannel();
          frame.port1.onmessage = () => waits.push(performance.now() - timeStamp);
          frame.port2.postMessage(null);
        }),
      { capture: true },
    );
    Object.assign(window, { waits });
  });
  await page.keyboard.type('The kettle is on and the good blanket is by the door. '.repeat(2), { delay: 25 });
  const waits = await page.evaluate(() => (window as unknown as { waits: number[] }).waits);
  return { usual: middle(waits), worst: Math.max(...waits) };
}

async function memory(page: Page): Promise<number> {
  const session = await context.newCDPSession(page);
  await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  return usedSize / 1024 / 1024;
}

async function visitChannels(page: Page, owner: Person, serverId: string) {
  const names = Array.from({ length: CHANNELS }, (_, at) => `room-${at + 1}`);
  for (const name of names) {
    const created = await owner.ask('POST', `/api/servers/${serverId}/channels`, {
      ...{ name, type: 'Text', topic: '', categoryId: null },
    });
    for (let line = 1; line <= 60; line++) {
      await owner.hub.invoke('SendMessage', created.body.id, `${name}, line ${line}`, null, null);
    }
  }
  const before = await memory(page);
  for (const name of names) {
    await page
      .getByRole('button', { name: new RegExp(`^${name}\\b`) })
      .first()
      .click();
    await page.getByText(`${name}, line 60`, { exact: true }).waitFor();
  }
  return { before, after: await memory(page) };
}

const page = await enter();
const maya = await signIn(server, 'maya');
const [porch] = (await maya.ask('GET', '/api/servers')).body;
const channels = (await maya.ask('GET', `/api/servers/${porch.id}/channels`)).body as {
  id: string;
  name: string;
}[];
const sofa = channels.find(({ name }) => name === 'the-sofa');
if (!sofa) throw new Error('The demo household has no sofa.');

const openings = [];
for (let time = 0; time < OPENINGS; time++) openings.push(await open());
show(
  'First download, scripts and styles, gzipped',
  `${Math.max(...openings.map(each => each.kilobytes)).toFixed(0)} KB`,
);
show(
  'Opening the page until the channel can be typed in',
  `${middle(openings.map(each => each.typable)).toFixed(0)} ms`,
);

const keys = await typing(page);
show(
  'From a key press to its character',
  `${keys.usual.toFixed(1)} ms, at worst ${keys.worst.toFixed(1)} ms`,
);

const arrived = await flood(page, maya, sofa.id);
show(`${MESSAGES} messages arriving in the open channel`, `${(arrived.busy / MESSAGES).toFixed(2)} ms each`);
show('Longest frame meanwhile', `${arrived.longest.toFixed(0)} ms`);

const heap = await visitChannels(page, maya, porch.id);
show(
  `Memory after visiting ${CHANNELS} channels`,
  `${heap.after.toFixed(1)} MB (${heap.before.toFixed(1)} MB before)`,
);

await maya.hub.stop();
await browser.close();
await server.close();
