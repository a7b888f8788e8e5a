/*
 * Starts to delete a sticker and then a sound, declines each time, and checks that the item is
 * still there. The soundboard is opened from the voice controls, so Maya joins the voice channel
 * before the second half.
 */
import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { startApp } from './app.ts';
import { joinFireplace } from './devices.ts';

const app = startApp({ devices: true });

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first().click();

test('asks before deleting things that others use, and keeps them if the user declines', async () => {
  const maya = await app.openPorchAs('maya');
  // Wait until the question has gone, so that the check that follows looks at the page after the
  // answer was handled.
  const pressAndDecline = async (name: string) => {
    await press(maya, name);
    await press(maya, 'Cancel');
    await maya.getByRole('button', { name: 'Cancel', exact: true }).waitFor({ state: 'detached' });
  };

  await press(maya, 'Emoji, GIFs & stickers');
  await maya.getByRole('tab', { name: 'Stickers' }).click();
  await pressAndDecline('Delete the-lamp');
  await maya.getByRole('img', { name: 'the-lamp' }).waitFor();
  await maya.keyboard.press('Escape');

  await joinFireplace(maya);
  await maya
    .getByRole('toolbar', { name: 'Voice controls' })
    .getByRole('button', { name: 'Soundboard' })
    .click();
  await pressAndDecline('Delete Drum roll');
  await maya.getByRole('button', { name: 'Drum roll', exact: true }).waitFor();
});
