import type { Browser, Page } from 'playwright-core';
import { createServer, type ViteDevServer } from 'vite';
import { afterAll, beforeAll } from 'vitest';
import { FAKE_DEVICES, launchChromium } from './chromium.ts';

/**
 * Opens a page in a real browser with fake devices, for tests that need real media, canvas or connections. `script` is
 * a module that can import the client's files by their path. It runs before the tests, which use `evaluate` to reach
 * what it puts on `window`.
 */
export function openRealPage(script: string): { readonly page: Page } {
  let vite: ViteDevServer;
  let browser: Browser;
  let page: Page;

  beforeAll(async () => {
    [vite, browser] = await Promise.all([
      createServer({
        configFile: false,
        root: 'client',
        logLevel: 'silent',
        cacheDir: `/tmp/realPage-${process.pid}`,
        server: { port: 0, hmr: false, ws: false },
      }),
      launchChromium(FAKE_DEVICES),
    ]);
    await vite.listen();
    const address = `${vite.resolvedUrls?.local[0]}test`;
    page = await browser.newPage();
    const body = `<script type="module">${script}; window.hasRun = true;</script>`;
    await page.route(address, route => route.fulfill({ contentType: 'text/html', body }));
    await page.goto(address);
    await page.waitForFunction(() => 'hasRun' in globalThis);
  });
  afterAll(async () => {
    await browser?.close();
    await vite?.close();
  });
  return {
    get page() {
      return page;
    },
  };
}
