import type { Browser, BrowserContextOptions, Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect } from 'vitest';
import type { Database } from '../localserver/database.ts';
import { DEMO_PASSWORD } from '../localserver/demoData/addDemoData.ts';
import { type LocalServer, startLocalServer } from '../localserver/server.ts';
import { FAKE_DEVICES, launchChromium } from '../tools/chromium.ts';

/** The running app of one journey file: the built client, a server full of people, and a browser for each visitor. */
export type TestApp = {
  readonly server: LocalServer;
  /** A browser of one's own, at the front door. */
  visit(options?: BrowserContextOptions): Promise<Page>;
  /** The same, for one of the household who is in already and has seen the tour. */
  enterAs(userName: string, options?: BrowserContextOptions): Promise<Page>;
};

export async function signIn(page: Page, userName: string, password = DEMO_PASSWORD) {
  await page.getByLabel('Username').fill(userName);
  await page.getByLabel('Password', { exact: true }).fill(password);
  await page.getByRole('button', { name: 'Sign in' }).click();
}

/** From the home view, where everybody arrives, to the household's own server. */
export async function goToPorch(page: Page) {
  await page.getByRole('heading', { name: 'Home' }).waitFor();
  // Phones keep the servers in a drawer.
  const drawer = page.getByRole('button', { name: /^Servers/ });
  if (await drawer.isVisible()) await drawer.click();
  await page.getByRole('button', { name: /^The Back Porch/ }).click();
  await page.getByRole('log').waitFor();
}

/** What somebody of the household does at the front door of a browser of their own. */
export async function arrive(page: Page, userName: string) {
  await signIn(page, userName);
  await page.getByRole('button', { name: 'Skip tour' }).click();
}

/** The same, and on to where everybody talks. */
export async function enter(page: Page, userName: string) {
  await arrive(page, userName);
  await goToPorch(page);
}

/** Says something in the channel that is open. */
export async function say(page: Page, text: string) {
  const field = page.getByRole('textbox', { name: /^Message #/ });
  await field.fill(text);
  await field.press('Enter');
}

/** The message with that text, in the channel that is open. */
export const message = (page: Page, text: string) => page.getByRole('article').filter({ hasText: text });

/** What one chooses from the menu of a message in a channel. */
export async function choose(page: Page, text: string, action: string) {
  await message(page, text).last().hover();
  await page.getByRole('button', { name: 'More', exact: true }).click();
  await page.getByRole('menuitem', { name: action }).click();
}

/** Takes the time to see what has just come: until then, polls and lists ignore a press on it. */
export const look = (page: Page) => page.waitForTimeout(300);

/** Presses there. Gives whether the page hears it. For the page it comes at that time, in seconds, however long a busy machine takes. */
export async function isPressHeard(
  page: Page,
  at: { readonly x: number; readonly y: number },
  timestamp = Date.now() / 1_000,
): Promise<boolean> {
  const listening = await page.evaluateHandle(() => {
    let isHeard = false;
    const hear = (event: Event) => {
      isHeard = true;
      event.stopPropagation();
    };
    document.addEventListener('click', hear, true);
    return () => {
      document.removeEventListener('click', hear, true);
      return isHeard;
    };
  });
  const browser = await page.context().newCDPSession(page);
  const press = { ...at, button: 'left', clickCount: 1, timestamp } as const;
  for (const type of ['mousePressed', 'mouseReleased'] as const)
    await browser.send('Input.dispatchMouseEvent', { ...press, type });
  await browser.detach();
  return listening.evaluate(end => end());
}

/** Presses where a row stood until others moved it, and once more when that was to be seen. Gives which press was heard. */
export async function pressWhere(
  row: Locator,
  isMovedBy: () => Promise<unknown>,
): Promise<readonly boolean[]> {
  const page = row.page();
  const before = await row.boundingBox();
  const at = { x: (before?.x ?? 0) + 60, y: (before?.y ?? 0) + 8 };
  const now = Date.now() / 1_000;
  await isMovedBy();
  await expect.poll(() => row.boundingBox()).not.toEqual(before);
  const isFirstHeard = await isPressHeard(page, at, now);
  await look(page);
  return [isFirstHeard, await isPressHeard(page, at)];
}

type Household = {
  readonly demo?: boolean;
  readonly devices?: boolean;
  readonly more?: (database: Database) => void;
};

/** Opens the app for the tests of this file, on request with a microphone, a camera and a screen to share. A page that throws, crashes or reaches for what it may not fails them. */
export function startApp({ demo = true, devices = false, more }: Household = {}): TestApp {
  let browser: Browser;
  let server: LocalServer;
  const faults: string[] = [];

  beforeAll(async () => {
    [server, browser] = await Promise.all([
      startLocalServer({ demo, more, clientDir: 'dist/client' }),
      launchChromium(devices ? FAKE_DEVICES : []),
    ]);
  });
  afterAll(async () => {
    // What pages still load through a test's hands has nowhere to go any more.
    const pages = browser?.contexts().flatMap(context => context.pages()) ?? [];
    await Promise.all(pages.map(page => page.unrouteAll({ behavior: 'ignoreErrors' })));
    await browser?.close();
    await server?.close();
    expect(faults).toEqual([]);
  });

  async function visit(options?: BrowserContextOptions) {
    const context = await browser.newContext({
      viewport: { width: 1440, height: 900 },
      // Without a graphics card, every page whose sky drifts would keep half a processor busy.
      reducedMotion: 'reduce',
      ...options,
    });
    const page = await context.newPage();
    page.on('pageerror', fault => faults.push(`${fault}`));
    page.on('console', line => {
      if (/Unhandled UI error|Content Security Policy/.test(line.text())) faults.push(line.text());
    });
    await page.goto(server.origin);
    return page;
  }
  return {
    get server() {
      return server;
    },
    visit,
    async enterAs(userName, options) {
      const page = await visit(options);
      await enter(page, userName);
      return page;
    },
  };
}
