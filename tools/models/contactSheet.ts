/*
 * Starts a local server for the page, three.js and the models, opens the page in Chromium and
 * saves a screenshot of its full length. The words of the command line become the page's query,
 * and the picture is taken after the page has marked its body as ready. Browser and server are
 * closed even if a step fails.
 */
import { mkdirSync, readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { dirname, extname, resolve } from 'node:path';
import { launchChromium, SOFTWARE_GRAPHICS } from '../chromium.ts';

/**
 * Draws models as the client loads them, to be looked at:
 * `npx tsx tools/models/contactSheet.ts out.png characters/masculine-punk pets/cat still=1` (contactSheet.js tells what else)
 */
const [picture = 'models.png', ...rest] = process.argv.slice(2);
/**
 * "pets/cat still=1" becomes "file=pets/cat.glb&still=1".
 */
const query = rest.map(word => (word.includes('=') ? word : `file=${word}.glb`)).join('&');

const root = resolve(import.meta.dirname, '../..');
/**
 * The first matching prefix wins, so '/' has to stay last or it would catch the requests meant for
 * the others.
 */
const FOLDERS = { '/three/': 'node_modules/three/', '/lounge/': 'assets/lounge/', '/': 'tools/models/' };
const TYPES: Record<string, string> = { '.html': 'text/html', '.js': 'text/javascript' };

/**
 * Port 0 lets the system pick a free port, which the page's address reads back.
 */
const server = createServer((request, response) => {
  const path = (request.url ?? '').replace(/\?.*/, '');
  const [prefix, folder] = Object.entries(FOLDERS).find(([start]) => path.startsWith(start)) ?? ['/', ''];
  try {
    const content = readFileSync(resolve(root, folder, path.slice(prefix.length)));
    response
      .writeHead(200, { 'Content-Type': TYPES[extname(path)] ?? 'application/octet-stream' })
      .end(content);
  } catch {
    response.writeHead(404).end();
  }
}).listen(0, '127.0.0.1');

const browser = await launchChromium(SOFTWARE_GRAPHICS);
try {
  const page = await browser.newPage({ viewport: { width: 1600, height: 900 } });
  page.on('console', message => console.log(message.text()));
  page.on('pageerror', error => console.log(error.message));
  await page.goto(`http://127.0.0.1:${(server.address() as AddressInfo).port}/contactSheet.html?${query}`);
  await page.waitForSelector('body[data-ready]', { timeout: 60_000 });
  mkdirSync(dirname(resolve(picture)), { recursive: true });
  await page.screenshot({ path: picture, fullPage: true });
} finally {
  await browser.close();
  server.close();
}
