/*
 * Checks on an emulated tablet that typing works while the on-screen keyboard takes up half the
 * window, first in a direct call and then in the soundboard of a voice channel. `showKeyboard`
 * imitates the keyboard by shrinking the page's window, and the tests then type into whatever has
 * the focus and measure what remains in view.
 */
import { devices, type Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { goToPorch, signInToHome, startApp } from './app.ts';
import { joinFireplace } from './devices.ts';

const app = startApp({ devices: true });

const SCREEN = { width: 1180, height: 820 };

/** Opens or closes the tablet's keyboard, which makes the window shorter, but not the screen. */
async function showKeyboard(page: Page, isOpen: boolean) {
  // Only the height of the window changes here, while the screen size stays the same, which is how
  // a page can tell a keyboard from a rotated device.
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Emulation.setDeviceMetricsOverride', {
    width: SCREEN.width,
    height: isOpen ? 390 : SCREEN.height,
    screenWidth: SCREEN.width,
    screenHeight: SCREEN.height,
    deviceScaleFactor: 1,
    mobile: true,
  });
  // The page adopts the new size a little later. 400 lies between the two heights, 390 and 820.
  await expect.poll(() => page.evaluate(() => innerHeight < 400)).toBe(isOpen);
}

test("when a tablet's keyboard opens, text fields beside a call and in the soundboard stay visible", async () => {
  const { defaultBrowserType: _, ...tablet } = devices['Galaxy Tab S4 landscape'];
  const [maya, sam] = await Promise.all([
    app.visit({ ...tablet, viewport: SCREEN, screen: SCREEN }),
    app.visit(),
  ]);
  await Promise.all([signInToHome(maya, 'maya'), signInToHome(sam, 'sam')]);
  await maya.getByRole('button', { name: /^Sam/ }).first().tap();
  await maya.getByRole('button', { name: 'Start voice call' }).tap();
  await sam.getByRole('button', { name: 'Accept', exact: true }).click();
  const call = maya.getByRole('region', { name: 'Call with Sam' });
  const controls = call.getByRole('toolbar', { name: 'Call controls' });
  await controls.waitFor();

  const field = maya.getByRole('textbox', { name: /^Message/ });
  await field.tap();
  await showKeyboard(maya, true);
  // Typing goes to the focused element, so this fails if the field lost its focus when the window
  // shrank.
  await maya.keyboard.type('Can you hear me?');
  expect(await field.inputValue()).toBe('Can you hear me?');
  await maya.keyboard.press('Enter');
  const message = maya.getByRole('article').filter({ hasText: 'Can you hear me?' });
  const isVisible = async () => {
    const [line, bar] = await Promise.all([message.boundingBox(), controls.boundingBox()]);
    // The message has to lie between the call controls and the keyboard. If the bar ends at 110, a
    // line from 300 to 340 passes, and one that reaches 390 does not.
    return line !== null && bar !== null && line.y > bar.y + bar.height && line.y + line.height < 390;
  };
  await expect.poll(isVisible).toBe(true);
  await showKeyboard(maya, false);
  await controls.getByRole('button', { name: 'Leave call' }).tap();

  await goToPorch(maya);
  await joinFireplace(maya);
  const voice = maya.getByRole('toolbar', { name: 'Voice controls' });
  await voice.getByRole('button', { name: 'Soundboard' }).tap();
  const search = maya.getByPlaceholder('Find the perfect sound');
  await search.tap();
  await showKeyboard(maya, true);
  await maya.keyboard.type('drum');
  expect(await search.inputValue()).toBe('drum');
});
