import type { Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { message, say, startApp } from './app.ts';

const app = startApp();

test('older messages come in above, and what is being read stays where it is to the pixel', async () => {
  const [sam, maya] = await Promise.all([app.enterAs('sam'), app.enterAs('maya')]);
  // They wait until everything else has happened that could move the list.
  const olderPages: Route[] = [];
  await sam.route(/\/messages\?before=/, route => void olderPages.push(route));
  await sam.getByRole('log').hover();
  await expect
    .poll(async () => {
      await sam.mouse.wheel(0, -2_000);
      return olderPages.length;
    })
    .toBe(1);

  const oldest = () => sam.getByRole('article').first().getAttribute('data-mid');
  const id = await oldest();
  const top = async () => (await sam.locator(`[data-mid="${id}"]`).boundingBox())?.y ?? 0;
  const place = await top();
  await maya.getByLabel('Message #the-sofa').pressSequentially('Tea?');
  await sam.getByText('Maya is typing').waitFor();
  await maya.keyboard.press('Enter');
  await message(sam, 'Tea?').waitFor();
  expect(await top()).toBe(place);

  await olderPages[0]?.continue();
  await expect.poll(oldest).not.toBe(id);
  expect(Math.abs((await top()) - place)).toBeLessThan(1);

  await sam.getByRole('button', { name: 'Jump to Present' }).click();
  await say(sam, 'With milk.');
  await expect.poll(async () => (await message(sam, 'With milk.').boundingBox())?.y ?? 0).toBeLessThan(900);
});
