/*
 * Drives two signed-in pages through a channel that is shown as a table, and checks that what one
 * person adds, edits, reacts to or deletes reaches the other. The steps of the first test build on
 * one entry: Sam adds it, both open it for editing, Maya's save wins, Sam renames it and Maya
 * deletes it. Both row helpers find an entry by its text, so they must be given the title that is
 * current at that step. The second test uses a page of its own to check a number field in the
 * server settings.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = startApp();

/**
 * The text may be any part of the row, so "Soup, the movie" still finds the entry after it has
 * become "Soup, the movie!".
 */
const entry = (page: Page, text: string) => page.getByRole('row').filter({ hasText: text });

async function edit(page: Page, text: string) {
  await entry(page, text).hover();
  await entry(page, text).getByRole('button', { name: 'Edit entry' }).click();
  return page.getByRole('dialog', { name: 'Edit entry' });
}

test('two people edit the same table entry, and neither overwrites the other', async () => {
  const viewport = { width: 1440, height: 600 };
  const [sam, maya] = await Promise.all([
    app.openPorchAs('sam', { viewport }),
    app.openPorchAs('maya', { viewport }),
  ]);
  for (const page of [sam, maya]) await page.getByRole('button', { name: 'film-shelf' }).click();
  await sam.getByText('Watchlist channel · 9 entries').waitFor();

  await sam.getByRole('button', { name: 'Add entry' }).click();
  await sam.getByLabel('Title').fill('Soup, the movie');
  await sam.getByRole('combobox', { name: 'Status' }).click();
  await sam.getByRole('option', { name: 'Watching' }).click();
  await sam.getByRole('button', { name: 'Save entry' }).click();
  // The page scrolls to the new entry, which would be below the visible part of the table.
  const getTop = async () => (await entry(sam, 'Soup, the movie').boundingBox())?.y;
  await expect.poll(getTop).toBeLessThan(viewport.height);
  await entry(maya, 'Soup, the movie').getByText('Watching').waitFor();

  // Both dialogs must be open before either is saved, so that both start from the same state of
  // the entry.
  const [his, hers] = [await edit(sam, 'Soup, the movie'), await edit(maya, 'Soup, the movie')];
  await his.getByLabel('Notes').fill('Too long');
  await hers.getByLabel('Notes').fill('Just right');
  await hers.getByRole('button', { name: 'Save entry' }).click();
  await hers.waitFor({ state: 'detached' });
  await his.getByText('This entry or its columns changed.').waitFor();
  expect(await his.getByRole('button', { name: 'Save entry' }).isDisabled()).toBe(true);
  await his.getByRole('button', { name: 'Cancel' }).click();
  await entry(sam, 'Soup, the movie').getByText('Just right').waitFor();
  const again = await edit(sam, 'Soup, the movie');
  expect(await again.getByLabel('Notes').inputValue()).toBe('Just right');
  // Typing without a click relies on the dialog having put the caret at the end of the title.
  await sam.keyboard.type('!');
  await sam.keyboard.press('Enter');
  await entry(sam, 'Soup, the movie!').waitFor();

  await entry(maya, 'The Second Anchor').getByRole('button', { name: /^😂/ }).click();
  await entry(sam, 'The Second Anchor').getByRole('button', { name: '😂, 4 reactions' }).waitFor();
  await sam.getByLabel('Search entries').fill('anchor');
  // The search filters only Sam's table. Maya still finds the row below.
  await entry(sam, 'Soup').waitFor({ state: 'detached' });

  await entry(maya, 'Soup, the movie').hover();
  await entry(maya, 'Soup, the movie').getByRole('button', { name: 'Delete entry' }).click();
  await maya.getByRole('dialog').getByRole('button', { name: 'Delete entry' }).click();
  // 9 entries, plus the one added, minus the one deleted, makes 9. Sam's search for "anchor" is
  // still filled in, so this number isn't the count of matching rows.
  await sam.getByText('9 / 200 entries').waitFor();
});

test('scrolling does not change a number that was typed', async () => {
  const maya = await app.openPorchAs('maya', { viewport: { width: 1280, height: 560 } });
  await maya.getByRole('button', { name: 'Server settings' }).click();
  await maya.getByRole('button', { name: 'Channels & Categories' }).click();
  await maya.getByRole('button', { name: 'Channel type for film-shelf' }).click();
  const limit = maya.getByLabel('Entry limit');
  await limit.fill('150');
  const before = await limit.boundingBox();
  // The field has the focus from being filled, and now the pointer is over it too. That is when a
  // browser may let the wheel change a number.
  await limit.hover();
  await maya.mouse.wheel(0, 100);
  // Wait until the field has moved. Otherwise the value could be read before the page has handled
  // the wheel.
  await expect.poll(() => limit.boundingBox()).not.toEqual(before);
  expect(await limit.inputValue()).toBe('150');
});
