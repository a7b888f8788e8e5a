import type { BrowserContextOptions, Page } from 'playwright-core';
import type { TestApp } from './app.ts';

const SMALL = { width: 820, height: 480 };

/** A small window and low quality: without a graphics card, drawing a room is slow. */
export const getSmallRoomOptions = (app: TestApp, viewport = SMALL): BrowserContextOptions => ({
  viewport,
  storageState: {
    cookies: [],
    origins: [
      {
        origin: app.server.origin,
        localStorage: [{ name: 'quorvel.settings', value: JSON.stringify({ roomQuality: 'low' }) }],
      },
    ],
  },
});

/**
 * Opens the app without drawing its 3D rooms, for tests that don't look at them. Without a graphics card, drawing
 * would take most of the time.
 */
export async function visitWithoutDrawing(app: TestApp, options: BrowserContextOptions = {}): Promise<Page> {
  const page = await app.visit({ viewport: SMALL, ...options });
  await page.addInitScript(() => {
    const draws = ['drawElements', 'drawArrays', 'drawElementsInstanced', 'drawArraysInstanced'] as const;
    for (const draw of draws) WebGL2RenderingContext.prototype[draw] = () => undefined;
  });
  await page.reload();
  return page;
}
