import { expect, test } from 'vitest';
import { signInToPorch, startApp } from './app.ts';
import { addCable } from './cable.ts';
import { getLiveDevices, joinFireplace } from './devices.ts';

const app = startApp({ devices: true });

test('everyone in the channel can watch a shared screen, which disappears when its owner leaves', async () => {
  const [sam, maya] = [await app.visit(), await app.openPorchAs('maya')];
  const cable = await addCable(sam);
  await signInToPorch(sam, 'sam');
  for (const page of [sam, maya]) await joinFireplace(page);
  const controls = sam.getByRole('toolbar', { name: 'Voice controls' });
  await controls.getByRole('button', { name: 'Share screen' }).click();

  const pictures = maya.getByRole('region', { name: 'Fireplace' }).locator('video');
  await maya.getByText('Sam is sharing their screen').waitFor();
  expect(await pictures.count()).toBe(0);
  const whose = maya.getByText('Sam is sharing their screen');
  const offer = whose.locator('..');
  // Tiles are this small when a dozen people are visible on a laptop.
  const resize = (width: string) =>
    offer.locator('..').evaluate((tile, size) => void Object.assign(tile.style, { width: size }), width);
  await resize('130px');
  expect(await whose.isVisible()).toBe(true);
  await resize('');
  // A click anywhere on the tile starts watching.
  await offer.click({ position: { x: 20, y: 20 }, delay: 60 });
  const timeOfPicture = () => pictures.evaluate((video: HTMLVideoElement) => video.currentTime);
  await expect.poll(timeOfPicture).toBeGreaterThan(0);
  const seen = await timeOfPicture();
  await expect.poll(timeOfPicture).toBeGreaterThan(seen);
  await sam.getByText('Watching: Maya').first().waitFor({ state: 'attached' });

  // Recording for clips starts now and continues when the screen is enlarged.
  await maya.getByRole('button', { name: 'Turn on clips for the screen Sam shares' }).click();
  await maya.getByRole('button', { name: 'Sam is sharing their screen' }).click();
  const saved = maya.waitForEvent('download');
  await maya.getByRole('button', { name: /^Save the last 30 seconds/ }).click();
  expect((await saved).suggestedFilename()).toMatch(/^clip-Sam-.*\.webm$/);

  // In full screen, panels open and can be used.
  const fullScreen = maya.getByRole('button', { name: /full screen/i });
  await fullScreen.click();
  await maya.getByRole('toolbar').getByRole('button', { name: 'Soundboard' }).click();
  await maya.getByRole('button', { name: 'Fog bell', exact: true }).click();
  await maya.keyboard.press('Escape');
  await fullScreen.click();

  // If the owner's connection drops for a while, someone reading a text channel beside the floating video stays
  // there, and the video continues.
  await maya.getByRole('toolbar').getByRole('button', { name: 'Picture-in-picture' }).click();
  await maya.getByRole('button', { name: /^the-sofa/ }).click();
  await maya.getByRole('log', { name: 'Messages in #the-sofa' }).waitFor();
  const floating = () =>
    maya.evaluate(() => {
      const shown = (document.pictureInPictureElement as HTMLVideoElement | null)?.srcObject;
      return shown instanceof MediaStream ? shown.id : '';
    });
  await expect.poll(floating).not.toBe('');
  const beforeTheGap = await floating();
  cable.freeze();
  await sam.waitForTimeout(14_000);
  cable.plugIn();
  await expect.poll(floating).not.toBe(beforeTheGap);
  await expect.poll(floating).not.toBe('');
  await maya.getByRole('log', { name: 'Messages in #the-sofa' }).waitFor();

  // Closing the floating video returns to the voice channel.
  await maya.evaluate(() => document.exitPictureInPicture());
  await maya.getByRole('button', { name: 'Hide', exact: true }).waitFor();
  await maya.getByRole('button', { name: /^the-sofa/ }).click();

  // The screen is still enlarged after reading messages elsewhere.
  await maya
    .getByRole('button', { name: /^Fireplace/ })
    .first()
    .click();
  await maya.getByRole('button', { name: 'Hide', exact: true }).waitFor();

  expect(await getLiveDevices(sam)).toEqual(['audio', 'video']);
  await controls.getByRole('button', { name: 'Disconnect' }).click();
  await expect.poll(() => pictures.count()).toBe(0);
  await expect.poll(() => getLiveDevices(sam)).toEqual([]);
});
