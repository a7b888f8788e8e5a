import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { openHouse } from './house.ts';

const house = openHouse({ devices: true });

/** Somebody of the household, who sits down by the fire. Every device that opens there is noted. */
async function sitDown(userName: string): Promise<Page> {
  const page = await house.enterAs(userName);
  await page.evaluate(() => {
    const opened: MediaStreamTrack[] = [];
    for (const way of ['getUserMedia', 'getDisplayMedia'] as const) {
      const open = navigator.mediaDevices[way].bind(navigator.mediaDevices);
      navigator.mediaDevices[way] = async wishes => {
        const stream = await open(wishes);
        opened.push(...stream.getTracks());
        return stream;
      };
    }
    Object.assign(window, { opened });
  });
  await page
    .getByRole('button', { name: /^Fireplace/ })
    .first()
    .click();
  await page.getByRole('toolbar', { name: 'Voice controls' }).waitFor();
  return page;
}

const liveDevices = (page: Page) =>
  page.evaluate(() =>
    (window as unknown as { opened: MediaStreamTrack[] }).opened
      .filter(({ readyState }) => readyState === 'live')
      .map(({ kind }) => kind),
  );

test('a shared screen is seen by whoever wants to, and is gone everywhere once its owner leaves', async () => {
  const [sam, maya] = [await sitDown('sam'), await sitDown('maya')];
  const controls = sam.getByRole('toolbar', { name: 'Voice controls' });
  await controls.getByRole('button', { name: 'Share screen' }).click();

  await maya.getByText('Sam is sharing their screen').waitFor();
  expect(await maya.locator('video').count()).toBe(0);
  await maya.getByRole('button', { name: 'Watch Now' }).click();
  const timeOfPicture = () => maya.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime);
  await expect.poll(timeOfPicture).toBeGreaterThan(0);
  const seen = await timeOfPicture();
  await expect.poll(timeOfPicture).toBeGreaterThan(seen);
  await sam.getByText('Watching: Maya').first().waitFor({ state: 'attached' });

  expect((await liveDevices(sam)).sort()).toEqual(['audio', 'video']);
  await controls.getByRole('button', { name: 'Disconnect' }).click();
  await expect.poll(() => maya.locator('video').count()).toBe(0);
  await expect.poll(() => liveDevices(sam)).toEqual([]);
});
