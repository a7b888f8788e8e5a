/*
 * Changes a character in Maya's settings and checks that Sam's page shows the change once it is
 * saved. A rendered character has no text to look for, so the checks take pictures and count
 * pixels inside the browser. Sam's page must first show no green at all, then clearly some after
 * the save. At the end, a reload shows that the choice was stored and not just kept in Maya's
 * page.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = startApp();

/**
 * This is red 0, green 138, blue 20, which passes the test in countGreenPixels: 138 is above 90,
 * above 2 × 0 and above 2 × 20.
 */
const GREEN = '#008a14';

async function openEditor(page: Page) {
  await page.getByRole('button', { name: 'User Settings' }).click();
  const settings = page.getByRole('dialog', { name: 'Your settings' });
  await settings.getByRole('navigation').getByRole('button', { name: '3D Character' }).click();
  await settings.getByRole('tablist', { name: 'Character editor' }).waitFor();
  return settings;
}

/** Counts the pixels in the members' stage with the green that only Maya's character wears. */
async function countGreenPixels(page: Page): Promise<number> {
  const stage = page.getByRole('list', { name: 'Online members' }).locator('..');
  // Arguments for the page have to be serializable, so the picture travels as base64 text and is
  // turned back into bytes there.
  const picture = (await stage.screenshot()).toString('base64');
  return page.evaluate(async encoded => {
    const bytes = Uint8Array.from(atob(encoded), character => character.charCodeAt(0));
    const bitmap = await createImageBitmap(new Blob([bytes]));
    const pen = new OffscreenCanvas(bitmap.width, bitmap.height).getContext('2d');
    pen?.drawImage(bitmap, 0, 0);
    const { data = [] } = pen?.getImageData(0, 0, bitmap.width, bitmap.height) ?? {};
    let green = 0;
    // Each pixel takes four values: red, green, blue and alpha.
    for (let at = 0; at < data.length; at += 4) {
      const [red = 0, greens = 0, blue = 0] = [data[at], data[at + 1], data[at + 2]];
      // Comparing with red and blue lets darker shades count as well: (0, 100, 15) is green, but a
      // light grey of (200, 200, 200) isn't, because 200 is not above 400.
      if (greens > 90 && greens > 2 * red && greens > 2 * blue) green += 1;
    }
    return green;
  }, picture);
}

/** Runs in the page. Returns the share of the picture that isn't transparent. */
function getPaintedShare(picture: Element): number {
  // Playwright sends only the source of this function to the page, so it can't use anything
  // declared outside it. Scaling to 64 × 64 makes the share independent of the size of the
  // picture.
  const pen = new OffscreenCanvas(64, 64).getContext('2d');
  if (picture instanceof HTMLImageElement) pen?.drawImage(picture, 0, 0, 64, 64);
  const { data = [] } = pen?.getImageData(0, 0, 64, 64) ?? {};
  let painted = 0;
  // Start at 3 to read only the alpha values. Faint edges, up to 200 of 255, don't count as
  // painted.
  for (let at = 3; at < data.length; at += 4) if ((data[at] ?? 0) > 200) painted += 1;
  return painted / 64 ** 2;
}

test('friends see a changed character as soon as it is saved', { timeout: 300_000 }, async () => {
  const [maya, sam] = await Promise.all([app.openPorchAs('maya'), app.openPorchAs('sam')]);
  // Without a graphics card, a moving character slows everything else down.
  for (const page of [maya, sam]) page.setDefaultTimeout(90_000);
  await sam.getByRole('button', { name: "View Maya's profile" }).waitFor();
  expect(await countGreenPixels(sam)).toBe(0);

  const editor = await openEditor(maya);
  // From here on, `page` finds a tab of the editor, not a browser page.
  const page = (name: string) => editor.getByRole('tab', { name });
  await page('Colours').click();
  await editor.getByRole('button', { name: 'Top color' }).click();
  await maya.getByLabel('Top color: hex code').fill(GREEN);
  await maya.keyboard.press('Escape');

  // Use only the keyboard: go to the clothes, along the hats, and back.
  await page('Colours').focus();
  await maya.keyboard.press('ArrowRight');
  await maya.keyboard.press('Tab');
  await maya.keyboard.press('Tab');
  // The number of steps depends on the order of the hats: five must end at the crown.
  for (let hat = 0; hat < 5; hat += 1) await maya.keyboard.press('ArrowRight');
  await maya.keyboard.press('Enter');
  const crown = editor.getByRole('radio', { name: 'Crown', exact: true });
  await expect.poll(() => crown.getAttribute('aria-checked')).toBe('true');
  // Each choice shows a picture of the user's own character wearing it.
  expect(await crown.locator('img').evaluate(getPaintedShare)).toBeGreaterThan(0.15);
  // This must take back only the crown. The green top has to survive it, or Sam would see no green
  // later.
  await editor.getByRole('button', { name: 'Undo' }).click();
  await expect.poll(() => crown.getAttribute('aria-checked')).toBe('false');

  await page('Pet').click();
  await editor.getByRole('radio', { name: 'Cat' }).click();
  await editor.getByText('Unsaved changes').waitFor();
  await editor.getByRole('button', { name: 'Save character' }).click();
  await editor.getByText('Character saved to your account.').waitFor();
  await expect.poll(() => countGreenPixels(sam), { timeout: 60_000 }).toBeGreaterThan(100);

  // Reloading drops everything the page held in memory, so the cat can only come from what was
  // saved.
  await maya.reload();
  const again = await openEditor(maya);
  await again.getByText('All changes saved').waitFor();
  await again.getByRole('tab', { name: 'Pet' }).click();
  await expect
    .poll(() => again.getByRole('radio', { name: 'Cat' }).getAttribute('aria-checked'))
    .toBe('true');
});
