/** `npm run bench`: measures what users notice, with the built client, the local server and a real browser. */
import { gzipSync } from 'node:zlib';
import type { Page } from 'playwright-core';
import { startLocalServer } from '../localserver/server.ts';
import { type Person, signIn } from '../localserver/testPerson.ts';
import type { Gathering } from './characters/gathering.ts';
import { launchChromium } from './chromium.ts';
import { compareSizes } from './compareSizes.ts';
import { longestTask, median, watchWork } from './pageWork.ts';
import { inPage } from './pictures/drawPage.ts';
import { measureFullRoom } from './rooms/fullRoom.ts';
import { signInToHome } from './signInToHome.ts';

const MESSAGES = 1_000;
const CHANNELS = 50;
const OPENINGS = 7;

const server = await startLocalServer({ demo: true, clientDir: 'dist/client' });
const browser = await launchChromium();
const context = await browser.newContext({
  viewport: { width: 1440, height: 900 },
  // Without a graphics card, drawing the moving sky would take most of the measured time.
  reducedMotion: 'reduce',
});

// tsx adds calls of `__name` to functions, even to those that run in the page, where it isn't defined.
await context.addInitScript('globalThis.__name = named => named');

const show = (what: string, figure: string) => console.log(`${what.padEnd(64)} ${figure}`);
const FIRST_CONVERSATION = '[aria-label="Direct messages"] li:first-child';
const composer = (page: Page) => page.getByRole('textbox', { name: /^Message #/ });

async function enter(): Promise<Page> {
  const page = await context.newPage();
  await signInToHome(page, server.origin, 'sam');
  await page.getByRole('button', { name: /^The Back Porch/ }).click();
  await composer(page).waitFor();
  return page;
}

/** Returns the size of the scripts and styles that the page loads for a signed-in user, in compressed kilobytes. */
async function firstDownload(): Promise<number> {
  const page = await context.newPage();
  await page.goto(server.origin, { waitUntil: 'commit' });
  const loaded = await page.evaluate(filesUntil, FIRST_CONVERSATION);
  await page.close();
  const files = loaded.filter(url => /\.(js|css)$/.test(new URL(url).pathname));
  const sizes = await Promise.all(
    files.map(async url => gzipSync(Buffer.from(await (await fetch(url)).arrayBuffer())).length),
  );
  return sizes.reduce((sum, size) => sum + size, 0) / 1024;
}

/** Runs in the page. Resolves with the URLs of everything loaded before the selected element appears. */
function filesUntil(selector: string): Promise<string[]> {
  return new Promise(resolve => {
    requestAnimationFrame(function look() {
      if (document.querySelector(selector))
        resolve(performance.getEntriesByType('resource').map(({ name }) => name));
      else requestAnimationFrame(look);
    });
  });
}

/**
 * Opens the page with the stored session. Measures how long the conversations take to appear, the main thread's work until
 * then, and how long it takes to open one.
 */
async function open() {
  const page = await context.newPage();
  const pageWork = await watchWork(page);
  // The page measures the time itself. If the driver waited for an element, its own scripts would
  // run while the page starts.
  await page.addInitScript(selector => {
    const look = () => {
      if (document.querySelector(selector)) console.log(`usable ${performance.now()}`);
      else requestAnimationFrame(look);
    };
    requestAnimationFrame(look);
  }, FIRST_CONVERSATION);
  const usable = page.waitForEvent('console', message => message.text().startsWith('usable '));
  await page.goto(server.origin, { waitUntil: 'commit' });
  const time = Number((await usable).text().slice('usable '.length));
  const work = await pageWork();
  const reading = await page.evaluate(readFirst, FIRST_CONVERSATION);
  await page.close();
  return { time, work, reading };
}

/** Runs in the page. Opens the conversation and resolves with the milliseconds until its messages are visible. */
function readFirst(selector: string): Promise<number> {
  const start = performance.now();
  document.querySelector<HTMLElement>(`${selector} > button:last-child`)?.click();
  return new Promise(resolve => {
    requestAnimationFrame(function look() {
      if (document.querySelector('[role="log"] article')) resolve(performance.now() - start);
      else requestAnimationFrame(look);
    });
  });
}

/** Sends a thousand messages to the open channel, as fast as the server accepts them. */
async function flood(page: Page, friend: Person, channelId: string) {
  const pageWork = await watchWork(page);
  await browser.startTracing(page, { categories: ['toplevel'] });
  for (let sent = 0; sent < MESSAGES; sent += 20) {
    await Promise.all(
      Array.from({ length: 20 }, (_, at) =>
        friend.hub.invoke('SendMessage', channelId, `Message ${sent + at + 1}`, null, null),
      ),
    );
  }
  await page.getByText(`Message ${MESSAGES}`, { exact: true }).waitFor();
  const work = await pageWork();
  return { work, longest: longestTask(await browser.stopTracing()) };
}

/** Measures the time from a key press until the frame with its character has been drawn. */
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
  return { usual: median(waits), worst: Math.max(...waits) };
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
    const channel = { name, type: 'Text', topic: '', categoryId: null };
    const created = await owner.request('POST', `/api/servers/${serverId}/channels`, channel);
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
const [porch] = (await maya.request('GET', '/api/servers')).body;
const channels = (await maya.request('GET', `/api/servers/${porch.id}/channels`)).body as {
  id: string;
  name: string;
}[];
const sofa = channels.find(({ name }) => name === 'the-sofa');
if (!sofa) throw new Error('The demo data has no channel “the-sofa”.');

show('First download, scripts and styles, gzipped', `${(await firstDownload()).toFixed(0)} KB`);

const openings = [];
for (let time = 0; time < OPENINGS; time++) openings.push(await open());
show(
  'Opening the page until the conversations are there',
  `${median(openings.map(each => each.time)).toFixed(0)} ms, of work ${median(openings.map(each => each.work)).toFixed(0)} ms`,
);

show(
  'Opening a conversation right after that',
  `${median(openings.map(each => each.reading)).toFixed(0)} ms`,
);

const keys = await typing(page);
show(
  'From a key press to its character',
  `${keys.usual.toFixed(1)} ms, at worst ${keys.worst.toFixed(1)} ms`,
);

const arrived = await flood(page, maya, sofa.id);
show(`${MESSAGES} messages arriving in the open channel`, `${(arrived.work / MESSAGES).toFixed(2)} ms each`);
show('Longest task during that time', `${arrived.longest.toFixed(0)} ms`);

const heap = await visitChannels(page, maya, porch.id);
show(
  `Memory after visiting ${CHANNELS} channels`,
  `${heap.after.toFixed(1)} MB (${heap.before.toFixed(1)} MB before)`,
);

await maya.hub.stop();
await browser.close();
await server.close();

await compareSizes();

const script = `import { gather } from '/tools/characters/gathering.ts';
  document.body.dataset.figures = JSON.stringify(await gather());`;
const figures = await inPage({ script, width: 800 }, body =>
  body.locator('body').getAttribute('data-figures'),
);
const people: Gathering = JSON.parse(figures ?? '');
show(
  'A frame with 12 people and 8 pets, shadows included',
  `${people.calls} draw calls, ${Math.round(people.triangles / 1000)},000 triangles, ${people.moving.toFixed(1)} ms of script`,
);
show('Longest pause when one of them arrives', `${people.longestArrival.toFixed(0)} ms`);

const room = await measureFullRoom();
show(
  'A frame of a 3D room with them in it',
  `${room.calls} draw calls, ${Math.round(room.triangles / 1000)},000 triangles, ${room.work.toFixed(1)} ms of work`,
);
show(
  'From the click until the user is in the room',
  `${room.entering.time.toFixed(0)} ms, of work ${room.entering.work.toFixed(0)} ms`,
);
show(
  'Memory in that room',
  `${room.memory.inside.toFixed(0)} MB, and ${room.memory.kept.toFixed(1)} MB more after ten visits`,
);
