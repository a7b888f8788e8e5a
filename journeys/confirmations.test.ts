import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startApp } from './app.ts';
import { joinFireplace } from './devices.ts';

const app = startApp({ devices: true });

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first().click();

test('asks before discarding drafts, settings or things that others use, and keeps them if the user declines', async () => {
  const maya = await app.openPorchAs('maya');
  const pressAndDecline = async (name: string, page = maya) => {
    await press(page, name);
    await press(page, 'Cancel');
    await page.getByRole('button', { name: 'Cancel', exact: true }).waitFor({ state: 'detached' });
  };

  const field = maya.getByRole('textbox', { name: /^Message #/ });
  await field.fill('Half a thought');
  // Signing out affects all windows, so each one asks about drafts in the others.
  const other = await maya.context().newPage();
  await other.goto(app.server.origin);
  for (const page of [other, maya]) {
    await press(page, 'User Settings');
    await pressAndDecline('Log out', page);
  }
  await other.close();
  await press(maya, 'Appearance');
  await maya.getByRole('button', { name: 'Light', exact: true }).click();
  await press(maya, 'Layout');
  await pressAndDecline('Reset all to defaults');
  expect(await maya.locator('html').getAttribute('data-theme')).toBe('light');
  await maya.keyboard.press('Escape');
  expect(await field.inputValue()).toBe('Half a thought');

  await maya.getByTitle('Events').click();
  const plans = maya.getByRole('dialog');
  await plans
    .getByRole('button', { name: /Film night/ })
    .first()
    .click();
  await press(maya, 'More');
  await maya.getByRole('menuitem', { name: 'Cancel event' }).click();
  await press(maya, 'Keep event');
  await maya.keyboard.press('Escape');
  await plans
    .getByRole('button', { name: /Film night/ })
    .first()
    .waitFor();
  await maya.keyboard.press('Escape');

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
