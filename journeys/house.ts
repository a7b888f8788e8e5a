import { type Browser, type BrowserContextOptions, chromium, type Page } from 'playwright-core';
import { afterAll, beforeAll, expect } from 'vitest';
import { DEMO_PASSWORD } from '../localserver/household/moveIn.ts';
import { type LocalServer, startLocalServer } from '../localserver/server.ts';
import { findChromium } from '../tools/chromium.ts';

/** The running house of one journey file: the built client, a server full of people, and a browser for each visitor. */
export type House = {
  readonly server: LocalServer;
  /** A browser of one's own, at the front door. */
  visit(options?: BrowserContextOptions): Promise<Page>;
  /** The same, already signed in as one of the household and inside the workspace. */
  enterAs(userName: string, options?: BrowserContextOptions): Promise<Page>;
};

export async function signIn(page: Page, userName: string, password = DEMO_PASSWORD) {
  await page.getByLabel('Username').fill(userName);
  await page.getByLabel('Password', { exact: true }).fill(password);
  await page.getByRole('button', { name: 'Sign in' }).click();
}

/** Opens the house for the tests of this file. A page that logs an error or throws fails the journey. */
export function openHouse(): House {
  let browser: Browser;
  let server: LocalServer;
  const faults: string[] = [];

  beforeAll(async () => {
    [server, browser] = await Promise.all([
      startLocalServer({ demo: true, clientDir: 'dist/client' }),
      chromium.launch({ executablePath: findChromium() }),
    ]);
  });
  afterAll(async () => {
    await browser?.close();
    await server?.close();
    expect(faults).toEqual([]);
  });

  async function visit(options?: BrowserContextOptions) {
    const context = await browser.newContext({ viewport: { width: 1440, height: 900 }, ...options });
    const page = await context.newPage();
    page.on('pageerror', fault => faults.push(`${fault}`));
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
      await signIn(page, userName);
      await page.getByRole('log').waitFor();
      return page;
    },
  };
}
