import { createServer } from 'vite';
import { launchChromium, SOFTWARE_GRAPHICS } from '../chromium.ts';
import { readSheet } from './sitters.ts';

/**
 * Draws people as the client shows them, to be looked at:
 * `npx tsx tools/characters/sheet.ts out.png classic studio:2 headItem=1..15 closer=2.5` (sitters.ts tells what else)
 */
const [picture = 'characters.png', ...words] = process.argv.slice(2);
const sheet = readSheet(words);

const STYLE = `body { display: flex; flex-wrap: wrap; margin: 0; background: #241b45; color: #f3effa;
  font: 500 14px system-ui } figure { margin: 0; text-align: center } img { display: block }`;

const vite = await createServer({
  configFile: false,
  root: '.',
  publicDir: 'assets',
  logLevel: 'warn',
  cacheDir: `/tmp/characterSheet-${process.pid}`,
  server: { port: 0, hmr: false, ws: false },
});
const browser = await launchChromium(SOFTWARE_GRAPHICS);
try {
  await vite.listen();
  const address = `${vite.resolvedUrls?.local[0]}sheet`;
  const page = await browser.newPage({ viewport: { width: 1560, height: 720 } });
  page.on('console', message => console.log(message.text()));
  page.on('pageerror', error => console.log(error.message));
  const script = `import { drawSheet } from '/tools/characters/sheetPage.ts';
    await drawSheet(${JSON.stringify(sheet)}); document.body.dataset.ready = '';`;
  const body = `<style>${STYLE}</style><body><script type="module">${script}</script>`;
  await page.route(address, route => route.fulfill({ contentType: 'text/html', body }));
  await page.goto(address);
  await page.waitForSelector('body[data-ready]', { timeout: 600_000 });
  await page.screenshot({ path: picture, fullPage: true });
} finally {
  await browser.close();
  await vite.close();
}
