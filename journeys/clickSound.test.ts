import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = startApp();

test('plays a sound when the user opens a channel', async () => {
  const page = await app.openPorchAs('maya');
  const channel = page.getByRole('button', { name: 'kitchen-table' });
  await channel.waitFor();
  // The audio element isn't part of the document, so catch it when it starts to play.
  await page.evaluate(() => {
    const { play } = HTMLMediaElement.prototype;
    HTMLMediaElement.prototype.play = function () {
      this.addEventListener('ended', () => console.info(`heard ${this.duration.toFixed(2)} s`));
      return play.call(this);
    };
  });
  const logged = page.waitForEvent('console', message => /^heard|^\[sound\]/.test(message.text()));
  await channel.click();
  expect((await logged).text()).toMatch(/^heard 0\.1/);
});
