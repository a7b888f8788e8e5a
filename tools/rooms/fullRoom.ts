import type { CDPSession, Page } from 'playwright-core';
import { wait } from '../../client/core/async.ts';
import { startLocalServer } from '../../localserver/server.ts';
import { openRoomHub, signIn } from '../../localserver/testPerson.ts';
import { ROOM_LAYOUTS } from '../../rules/rooms/themes.ts';
import { GUESTS } from '../characters/guests.ts';
import { FAKE_DEVICES, launchChromium, SOFTWARE_GRAPHICS } from '../chromium.ts';
import { watchWork } from '../pageWork.ts';
import { signInToHome } from '../signInToHome.ts';

const PEOPLE = [
  'maya',
  'sam',
  'theo',
  'kofi',
  'noor',
  'ines',
  'jonas',
  'priya',
  'ada',
  'wren',
  'otis',
  'luca',
];
const SEATED = 6;
const ROOM = 'Night Lounge';
const CANVAS = '.lounge-overlay canvas';
const VISITS = 10;
const FRAMES = 100;
/** Characters that were still loading when the room closed are freed a little later. */
const SETTLING_MS = 3_000;

export type RoomFigures = {
  /** Draw calls of one frame with everyone visible, shadows included. */
  readonly calls: number;
  readonly triangles: number;
  /** The main thread's work for one frame, in milliseconds. */
  readonly work: number;
  /** Time from the click until the user is in the room, and the main thread's work in that time, in milliseconds. */
  readonly entering: { readonly time: number; readonly work: number };
  /** Megabytes used inside the room, and how many more the page keeps after ten visits. */
  readonly memory: { readonly inside: number; readonly kept: number };
};

/**
 * Fills a room of the demo server with people. Maya, the owner, takes a seat and leaves again, so she will return to it.
 */
async function invite(server: Awaited<ReturnType<typeof startLocalServer>>) {
  const owner = await signIn(server, 'maya');
  const [porch] = (await owner.request('GET', '/api/servers')).body;
  const path = `/api/servers/${porch.id}`;
  const channels: { id: string; name: string }[] = (await owner.request('GET', `${path}/channels`)).body;
  const room = channels.find(({ name }) => name === ROOM)?.id ?? '';
  const { code } = (await owner.request('POST', `${path}/invites`)).body;
  const seats = ROOM_LAYOUTS.NightLounge?.seats ?? [];
  for (const [at, name] of PEOPLE.entries()) {
    const guest = await signIn(server, name);
    await guest.request('POST', '/api/servers/join', { code });
    await guest.request('PUT', '/api/me/character', GUESTS[at]);
    const { hub } = await openRoomHub(server, guest);
    await hub.invoke('Join', room);
    const seat = at < SEATED ? at * 2 : null;
    const [x, z] = (seat !== null && seats[seat]) || [at - 7, 5];
    await hub.invoke('MoveAt', x, z, 0, seat, 0);
    if (name === 'maya') await hub.stop();
  }
}

async function openChannel(page: Page, origin: string): Promise<void> {
  await signInToHome(page, origin, 'maya');
  await page.getByRole('button', { name: /^The Back Porch/ }).click();
  await page.getByRole('button', { name: ROOM }).first().click();
  await page.getByRole('button', { name: 'Enter NightLounge room' }).last().waitFor();
}

/** Runs in the page. Turns off drawing, which would take most of the measured time without a graphics card. */
function drawNothing() {
  for (const name of ['drawElements', 'drawArrays', 'drawElementsInstanced', 'drawArraysInstanced'] as const)
    WebGL2RenderingContext.prototype[name] = () => undefined;
}

async function megabytes(session: CDPSession): Promise<number> {
  // Collect garbage several times, because objects freed by one collection can release more for the next.
  for (let pass = 0; pass < 4; pass += 1) {
    await session.send('HeapProfiler.collectGarbage');
    await wait(200);
  }
  const heap: { usedSize: number; backingStorageSize?: number } = await session.send('Runtime.getHeapUsage');
  return (heap.usedSize + (heap.backingStorageSize ?? 0)) / 1024 / 1024;
}

/** Measures a room with twelve people and eight pets in the running client. */
export async function measureFullRoom(): Promise<RoomFigures> {
  const server = await startLocalServer({ demo: true, clientDir: 'dist/client' });
  const browser = await launchChromium([...SOFTWARE_GRAPHICS, ...FAKE_DEVICES]);
  try {
    await invite(server);
    const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
    await page.addInitScript(drawNothing);
    await openChannel(page, server.origin);
    const session = await page.context().newCDPSession(page);
    const canvas = page.locator(CANVAS);
    const read = async (name: string) => Number(await canvas.getAttribute(`data-${name}`));

    const enter = async () => {
      await page.getByRole('button', { name: 'Enter NightLounge room' }).last().click();
      await page.waitForSelector(`${CANVAS}[data-frames]:not([data-frames="0"], [data-local-x=""])`);
    };
    const leave = async () => {
      await page.mouse.move(400, 200 + Math.random());
      await page.getByRole('button', { name: 'Close lounge' }).first().click();
      await canvas.waitFor({ state: 'detached' });
    };

    const enteringWork = await watchWork(page);
    const clickedAt = performance.now();
    await enter();
    const entering = {
      time: performance.now() - clickedAt,
      work: await enteringWork(),
    };
    await page.waitForSelector(`${CANVAS}[data-animated-avatars="${GUESTS.length}"]`);
    await page.getByRole('button', { name: 'Overview' }).click();
    await page.waitForTimeout(SETTLING_MS);
    const firstFrame = await read('frames');
    const frameWork = await watchWork(page);
    while ((await read('frames')) < firstFrame + FRAMES) await page.waitForTimeout(200);
    const work = (await frameWork()) / ((await read('frames')) - firstFrame);
    const [calls, triangles] = [await read('draw-calls'), await read('triangles')];
    const inside = await megabytes(session);

    await leave();
    await page.waitForTimeout(SETTLING_MS);
    const before = await megabytes(session);
    for (let visit = 0; visit < VISITS; visit += 1) {
      await enter();
      await leave();
    }
    await page.waitForTimeout(SETTLING_MS);
    return {
      calls,
      triangles,
      work,
      entering,
      memory: { inside, kept: (await megabytes(session)) - before },
    };
  } finally {
    await browser.close();
    await server.close();
  }
}
