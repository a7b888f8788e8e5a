import type { Browser, BrowserContextOptions, Page } from 'playwright-core';
import { afterAll, beforeAll, expect } from 'vitest';
import type { Database } from '../localserver/database.ts';
import { DEMO_PASSWORD } from '../localserver/demoData/addDemoData.ts';
import { type LocalServer, startLocalServer } from '../localserver/server.ts';
import { FAKE_DEVICES, launchChromium } from '../tools/chromium.ts';
import { imitateOtherServer } from './otherServer.ts';

/** The running app of one journey file: the built client, a server with demo data, and a browser for each visitor. */
export type TestApp = {
  readonly server: LocalServer;
  /** Opens the sign-in page in a new browser. */
  visit(options?: BrowserContextOptions): Promise<Page>;
  /** Opens a new browser, signs in as one of the demo people, skips the tour and opens The Back Porch. */
  openPorchAs(userName: string, options?: BrowserContextOptions): Promise<Page>;
};

export async function signIn(page: Page, userName: string, password = DEMO_PASSWORD) {
  await page.getByLabel('Username').fill(userName);
  await page.getByLabel('Password', { exact: true }).fill(password);
  await page.getByRole('button', { name: 'Sign in' }).click();
}

/** Goes from Home, where everyone starts, to The Back Porch, the demo people's server. */
export async function goToPorch(page: Page) {
  await page.getByRole('heading', { name: 'Home' }).waitFor();
  // Phones keep the servers in a drawer.
  const drawer = page.getByRole('button', { name: /^Servers/ });
  if (await drawer.isVisible()) await drawer.click();
  await page.getByRole('button', { name: /^The Back Porch/ }).click();
  await page.getByRole('log').waitFor();
}

/** Signs in and skips the tour. After that, Home is open. */
export async function signInToHome(page: Page, userName: string) {
  await signIn(page, userName);
  await page.getByRole('button', { name: 'Skip tour' }).click();
}

export async function signInToPorch(page: Page, userName: string) {
  await signInToHome(page, userName);
  await goToPorch(page);
}

export async function sendMessage(page: Page, text: string) {
  const field = page.getByRole('textbox', { name: /^Message #/ });
  await field.fill(text);
  await field.press('Enter');
}

export const message = (page: Page, text: string) => page.getByRole('article').filter({ hasText: text });

/** Chooses an action from the menu of a message in a channel. */
export async function choose(page: Page, text: string, action: string) {
  await message(page, text).last().hover();
  await page.getByRole('button', { name: 'More', exact: true }).click();
  await page.getByRole('menuitem', { name: action }).click();
}

type AppOptions = {
  readonly demo?: boolean;
  readonly devices?: boolean;
  readonly more?: (database: Database) => void;
  /** Pages get valid responses and events that the local server itself never sends. `otherServer.ts` says which. */
  readonly otherServer?: boolean;
};

/**
 * Starts the app for the tests of this file, with a fake microphone, camera and screen to share if `devices` is set. The
 * tests fail if a page throws, crashes or violates the Content Security Policy.
 */
export function startApp({
  demo = true,
  devices = false,
  more,
  otherServer = false,
}: AppOptions = {}): TestApp {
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
    // Requests that a test still holds back would fail once the server has stopped.
    const pages = browser?.contexts().flatMap(context => context.pages()) ?? [];
    await Promise.all(pages.map(page => page.unrouteAll({ behavior: 'ignoreErrors' })));
    await browser?.close();
    await server?.close();
    expect(faults).toEqual([]);
  });

  async function visit(options?: BrowserContextOptions) {
    const context = await browser.newContext({
      viewport: { width: 1440, height: 900 },
      // Without a graphics card, every page with an animated sky would keep half a processor busy.
      reducedMotion: 'reduce',
      ...options,
    });
    if (otherServer) await imitateOtherServer(context, server.origin);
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
    async openPorchAs(userName, options) {
      const page = await visit(options);
      await signInToPorch(page, userName);
      return page;
    },
  };
}
