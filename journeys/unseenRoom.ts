import type { BrowserContextOptions, Page } from 'playwright-core';
import type { TestApp } from './app.ts';

/** For a room that nobody looks at: without a graphics card its pictures would take all the time there is. */
export async function visitUnseen(app: TestApp, options: BrowserContextOptions = {}): Promise<Page> {
  const page = await app.visit({ viewport: { width: 820, height: 480 }, ...options });
  await page.addInitScript(() => {
    const draws = ['drawElements', 'drawArrays', 'drawElementsInstanced', 'drawArraysInstanced'] as const;
    for (const draw of draws) WebGL2RenderingContext.prototype[draw] = () => undefined;
  });
  await page.reload();
  return page;
}
