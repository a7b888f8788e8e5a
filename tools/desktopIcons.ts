/** `npx tsx tools/desktopIcons.ts` redraws the desktop program's icons from the logo. */
import { readFileSync, writeFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { launchChromium } from './chromium.ts';

const root = resolve(import.meta.dirname, '..');
const logo = readFileSync(resolve(root, 'assets/logo.svg'), 'utf8');
const SIZES = [16, 24, 32, 48, 64, 128, 256];

const browser = await launchChromium();
const page = await browser.newPage();

async function draw(size: number): Promise<Buffer> {
  await page.setViewportSize({ width: size, height: size });
  await page.setContent(
    `<style>body{margin:0}svg{display:block;width:${size}px;height:${size}px}</style>${logo}`,
  );
  return page.screenshot({ omitBackground: true });
}

/** Creates an .ico file: a list of entries, 16 bytes each, followed by the images. */
function createIco(pictures: readonly Buffer[]): Buffer {
  const head = Buffer.alloc(6 + 16 * pictures.length);
  head.writeUInt16LE(1, 2);
  head.writeUInt16LE(pictures.length, 4);
  let at = head.length;
  pictures.forEach((picture, index) => {
    const entry = 6 + 16 * index;
    const size = SIZES[index] ?? 0;
    // 256 doesn't fit into a byte and is written as 0.
    head.writeUInt8(size % 256, entry);
    head.writeUInt8(size % 256, entry + 1);
    head.writeUInt16LE(1, entry + 4);
    head.writeUInt16LE(32, entry + 6);
    head.writeUInt32LE(picture.length, entry + 8);
    head.writeUInt32LE(at, entry + 12);
    at += picture.length;
  });
  return Buffer.concat([head, ...pictures]);
}

const pictures: Buffer[] = [];
for (const size of SIZES) pictures.push(await draw(size));
writeFileSync(resolve(root, 'desktop/icons/icon.ico'), createIco(pictures));
writeFileSync(resolve(root, 'desktop/icons/icon.png'), await draw(512));
await browser.close();
