/** Takes the README's picture of the app: `npx vite build && npx tsx tools/pictures/app.ts` */
import { join } from 'node:path';
import { startLocalServer } from '../../localserver/server.ts';
import { launchChromium, SOFTWARE_GRAPHICS } from '../chromium.ts';
import { signInToHome } from '../signInToHome.ts';

/** Enough for the 3D characters to load and stand still without a graphics card. */
const LOADING_MS = 15_000;

const server = await startLocalServer({ demo: true, catalog: true, clientDir: 'dist/client' });
const browser = await launchChromium(SOFTWARE_GRAPHICS);
const page = await browser.newPage({ viewport: { width: 1280, height: 800 }, reducedMotion: 'reduce' });
await signInToHome(page, server.origin, 'maya');
await page.getByRole('button', { name: /^The Back Porch/ }).click();
await page.waitForTimeout(LOADING_MS);
await page.screenshot({ path: join(import.meta.dirname, 'app.jpg'), quality: 88 });
await browser.close();
await server.close();
