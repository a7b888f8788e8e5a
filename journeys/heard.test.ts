import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = startApp();

test('choosing a channel is heard', async () => {
  const page = await app.enterAs('maya');
  const channel = page.getByRole('button', { name: 'kitchen-table' });
  await channel.waitFor();
  // The element that plays is in no document, so it is met when it begins.
  await page.evaluate(() => {
    const { play } = HTMLMediaElement.prototype;
    HTMLMediaElement.prototype.play = function () {
      this.addEventListener('ended', () => console.info(`heard ${this.duration.toFixed(2)} s`));
      return play.call(this);
    };
  });
  const said = page.waitForEvent('console', message => /^heard|^\[sound\]/.test(message.text()));
  await channel.click();
  expect((await said).text()).toMatch(/^heard 0\.1/);
});
