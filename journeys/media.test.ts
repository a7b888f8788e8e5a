/*
 * Sends voice messages, pictures, GIFs and stickers from Sam's page and checks on Maya's page what
 * arrives. Each test drives the real controls, including the file chooser, the clipboard and a
 * recording device, and then looks at the newest message on the other side. Uploading, decoding
 * and playing take time, so the tests wait for visible results or poll for them.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = startApp({ devices: true });
const MELON = 'localserver/demoData/pictures/melon-hat.jpg';
const CLIPBOARD = { permissions: ['clipboard-read', 'clipboard-write'] };

/**
 * A locator is looked up again at each use, so this means the last message at that moment, not the
 * one that was last when it was created.
 */
const newest = (page: Page) => page.getByRole('article').last();

/** Clicks a button that opens the file chooser, and chooses this file. */
async function choose(page: Page, button: string, file: string) {
  // Starts listening before the click, since the event could otherwise be missed. It is awaited
  // only afterwards, because the click is what causes it.
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: button }).click();
  await (await chooser).setFiles(file);
}

test('records a voice message, and the other person can play it', async () => {
  const [sam, maya] = await Promise.all([app.openPorchAs('sam'), app.openPorchAs('maya')]);
  await sam.getByRole('button', { name: 'Record a voice message' }).click();
  // Waits until at least one second has been recorded, as 0:00 doesn't match.
  await sam
    .getByRole('timer')
    .getByText(/0:0[1-9]/)
    .waitFor();
  await sam.getByRole('button', { name: 'Send', exact: true }).press('Enter');

  const note = newest(maya).getByRole('group', { name: 'Voice message' });
  await note.getByText(/0:0?[1-9]/).waitFor();
  // Logs the text changes that a screen reader would announce.
  const readOut = await maya.getByRole('log').evaluateHandle(log => {
    const texts: (string | null)[] = [];
    new MutationObserver(changes => {
      for (const { target } of changes)
        if (!target.parentElement?.closest('[aria-live="off"], [aria-relevant="additions"]'))
          texts.push(target.textContent);
    }).observe(log, { subtree: true, characterData: true });
    return texts;
  });
  await note.getByRole('button', { name: 'Play voice message' }).click();
  // Seeing "Pause" first proves that playing began. Without it, the next wait would be satisfied
  // by the button from before the click.
  await note.getByRole('button', { name: 'Pause' }).waitFor();
  // The message returns to its start after it has played.
  await note.getByRole('button', { name: 'Play voice message' }).waitFor();
  expect(await readOut.jsonValue(), 'the position is not announced every second').toEqual([]);

  const notes = maya.getByRole('group', { name: 'Voice message' });
  const before = await notes.count();
  // If sending a voice message fails, it can be sent again.
  await sam.route('**/api/uploads', request => request.abort());
  await sam.getByRole('button', { name: 'Record a voice message' }).click();
  await sam
    .getByRole('timer')
    .getByText(/0:0[1-9]/)
    .waitFor();
  await sam.getByRole('button', { name: 'Send', exact: true }).click();
  await sam.getByText('Could not send the voice message').waitFor();
  await sam.unroute('**/api/uploads');
  // Sends the recording that is still there, without a new one. The count must then rise by
  // exactly one, so the failed attempt may not appear as well.
  await sam.getByRole('button', { name: 'Send', exact: true }).click();
  await expect.poll(() => notes.count()).toBe(before + 1);
});

test('a picture can be rotated, hidden as a spoiler, enlarged and copied', async () => {
  const [sam, maya] = await Promise.all([app.openPorchAs('sam'), app.openPorchAs('maya', CLIPBOARD)]);
  await choose(sam, 'Attach files', MELON);
  await sam.getByRole('button', { name: 'Modify' }).click();
  const editor = sam.getByRole('dialog', { name: 'Modify Attachment' });
  await editor.getByRole('button', { name: 'Rotate right' }).click();
  await editor.getByLabel('Description (Alt Text)').fill('A melon lies down');
  await editor.getByRole('switch', { name: 'Mark as spoiler' }).click();
  await editor.getByRole('button', { name: 'Save' }).click();
  await sam.getByRole('button', { name: 'Send', exact: true }).click();

  // The picture is covered until this click. After that it is found by the description Sam
  // entered, not by its file name.
  await newest(maya).getByRole('button', { name: 'SPOILER' }).click();
  await newest(maya).getByRole('button', { name: 'A melon lies down' }).click();
  const viewer = maya.getByRole('dialog', { name: 'melon-hat.jpg' });
  await viewer.getByAltText('melon-hat.jpg').dblclick();
  await viewer.getByText('250%').waitFor();
  // One press adds 40 percentage points to the 250% reached by the double click.
  await maya.keyboard.press('+');
  await viewer.getByText('290%').waitFor();
  await viewer.getByRole('button', { name: 'Copy image' }).click();
  const copied = () =>
    maya.evaluate(async () => {
      const [item] = await navigator.clipboard.read();
      // Without a PNG, the empty blob can't be decoded and the call fails. The poll below turns
      // that into null and tries again until the copy is finished.
      const { width, height } = await createImageBitmap((await item?.getType('image/png')) ?? new Blob());
      return { width, height };
    });
  // A quarter turn swaps width and height, so a result of 900 by 600 would fail.
  await expect.poll(() => copied().catch(() => null)).toEqual({ width: 600, height: 900 });
  await maya.keyboard.press('Escape');
  await viewer.waitFor({ state: 'detached' });
});

test('finds and sends a GIF, and makes a sticker from a picture', async () => {
  const [sam, maya] = await Promise.all([app.openPorchAs('sam'), app.openPorchAs('maya')]);
  const openPicker = () => sam.getByRole('button', { name: 'Emoji, GIFs & stickers' }).click();
  await openPicker();
  await sam.getByRole('tab', { name: 'GIFs' }).click();
  await sam.getByLabel('Search GIFs').fill('soup');
  await sam.getByRole('button', { name: 'both soup' }).click();

  // Matches only when the newest message contains the GIF, so the hover waits for it and can't
  // land on an older message.
  const gif = newest(maya).filter({ has: maya.getByAltText('both soup') });
  await gif.hover();
  await gif.getByRole('button', { name: 'Add reaction' }).click();
  await maya.getByLabel('Search emoji').fill('star fav');
  await maya.getByRole('button', { name: 'star favourite' }).click();
  await newest(sam).getByRole('button', { name: /⭐/ }).waitFor();

  await openPicker();
  await sam.getByRole('tab', { name: 'Stickers' }).click();
  await choose(sam, '+ Create', MELON);
  await sam.getByRole('dialog', { name: 'Adjust sticker' }).getByRole('button', { name: 'Apply' }).click();
  // The new sticker has to be counted before it is picked from the list. `last()` then settles
  // which one is used if several share the name.
  await sam.getByText('10 stickers').waitFor();
  await sam
    .getByRole('list', { name: 'Stickers' })
    .getByRole('button', { name: 'melon-hat', exact: true })
    .last()
    .click();
  const sticker = newest(maya).getByAltText('melon-hat');
  // The natural size is that of the picture file, whatever size it is shown at. It is 0 until the
  // picture has loaded, hence the poll.
  await expect
    .poll(() =>
      sticker.evaluate((picture: HTMLImageElement) => [picture.naturalWidth, picture.naturalHeight]),
    )
    .toEqual([512, 512]);
});
