import type { BrowserContextOptions, Page } from 'playwright-core';
import type { TestApp } from './app.ts';

const SMALL = { width: 820, height: 480 };

/** Without a graphics card a room takes its time: a small one is drawn, and not too finely. */
export const drawnSmall = (app: TestApp, viewport = SMALL): BrowserContextOptions => ({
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

/** For a room that nobody looks at: without a graphics card its pictures would take all the time there is. */
export async function visitUnseen(app: TestApp, options: BrowserContextOptions = {}): Promise<Page> {
  const page = await app.visit({ viewport: SMALL, ...options });
  await page.addInitScript(() => {
    const draws = ['drawElements', 'drawArrays', 'drawElementsInstanced', 'drawArraysInstanced'] as const;
    for (const draw of draws) WebGL2RenderingContext.prototype[draw] = () => undefined;
  });
  await page.reload();
  return page;
}
