import type { Page } from 'playwright-core';
import { createServer } from 'vite';
import { launchChromium, SOFTWARE_GRAPHICS } from '../chromium.ts';

const STYLE = `body { display: flex; flex-wrap: wrap; margin: 0; background: #241b45; color: #f3effa;
  font: 500 14px system-ui } figure { margin: 0; text-align: center } img { vertical-align: top }`;

type Options = {
  /** Source of a module that fills the page with pictures. It imports our modules by their path in the repository. */
  readonly script: string;
  readonly width: number;
};

/** Runs a module in a browser with WebGL, then calls `look` with the finished page. */
export async function inPage<Result>(
  { script, width }: Options,
  look: (page: Page) => Promise<Result>,
): Promise<Result> {
  const vite = await createServer({
    configFile: false,
    root: '.',
    publicDir: 'assets',
    logLevel: 'warn',
    cacheDir: `/tmp/drawPage-${process.pid}`,
    server: { port: 0, hmr: false, ws: false },
  });
  const browser = await launchChromium(SOFTWARE_GRAPHICS);
  try {
    await vite.listen();
    const address = `${vite.resolvedUrls?.local[0]}sheet`;
    const page = await browser.newPage({ viewport: { width, height: 300 } });
    page.on('console', message => console.log(message.text()));
    page.on('pageerror', error => console.log(error.message));
    const body = `<style>${STYLE}</style><body><script type="module">${script}
      document.body.dataset.ready = '';</script>`;
    await page.route(address, route => route.fulfill({ contentType: 'text/html', body }));
    // The page counts as loaded only when the module has finished, which can take minutes.
    await page.goto(address, { waitUntil: 'commit' });
    await page.waitForSelector('body[data-ready]', { timeout: 600_000 });
    return await look(page);
  } finally {
    await browser.close();
    await vite.close();
  }
}

/** Takes a picture of the page that a module creates, and writes it to the file `picture`. */
export const drawPage = ({ picture, ...options }: Options & { readonly picture: string }): Promise<unknown> =>
  inPage(options, page => page.screenshot({ path: picture, fullPage: true }));
