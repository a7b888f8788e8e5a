/*
 * Follows one idea from the empty form to its deletion on two pages: Sam writes it, and Maya
 * votes, moves it and deletes it. After each change by one of them, the test waits for the result
 * on the other's page without reloading. The picture's upload is held back until the test releases
 * it, so the form can be checked in the middle of uploading.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = startApp();

const openBoard = (page: Page) => page.getByRole('button', { name: /^Suggestions and roadmap/ }).click();
const column = (page: Page, label: string) => page.getByRole('region', { name: label });

test('an idea with a picture gets a vote, moves across the roadmap and is deleted', async () => {
  const [sam, maya] = await Promise.all([app.openPorchAs('sam'), app.openPorchAs('maya')]);
  await Promise.all([openBoard(sam), openBoard(maya)]);
  const title = 'Quiet hours for the trumpet';

  await sam.getByRole('button', { name: 'New idea' }).click();
  // Nothing is clicked before typing: the new form must put the focus in the title, and Tab must
  // lead on to the details.
  await sam.keyboard.type(title);
  await sam.keyboard.press('Tab');
  await sam.keyboard.type('After ten');
  expect(await sam.getByLabel('Details').inputValue()).toBe('After ten');
  let upload: () => void = () => undefined;
  // The function given to a Promise runs immediately, so `upload` is already the real resolve when
  // the route is set up.
  const isAsked = new Promise<void>(resolve => {
    upload = resolve;
  });
  await sam.route('**/api/suggestions/images', async route => {
    // Holds the request until `upload` is called. Any later request would pass at once, because
    // the promise stays resolved.
    await isAsked;
    await route.continue();
  });
  // Listening starts before the click, as the event could otherwise be missed. It is awaited only
  // afterwards.
  const choosing = sam.waitForEvent('filechooser');
  await sam.getByRole('button', { name: 'Add images' }).click();
  await (await choosing).setFiles('localserver/demoData/pictures/idea-dim.webp');
  // Sam closes the form and opens it again while the picture is uploading.
  await sam.getByRole('button', { name: 'Cancel' }).click();
  await sam.getByRole('button', { name: 'New idea' }).click();
  await sam.getByRole('button', { name: 'Uploading…' }).waitFor();
  // Posting has to wait for the picture, or the idea would appear without it.
  expect(await sam.getByRole('button', { name: 'Post suggestion' }).isDisabled()).toBe(true);
  upload();
  await sam.getByRole('img', { name: 'Attached image 1' }).waitFor();
  await sam.getByRole('button', { name: 'Post suggestion' }).click();

  const upvote = maya.getByRole('button', { name: `Upvote ${title}` });
  await upvote.waitFor();
  await upvote.click();
  // Sam never clicked the upvote button, yet he can take a vote back: his own idea starts with his
  // vote. Together with Maya's, that makes the 2 expected below.
  await column(sam, 'Suggested')
    .getByRole('button', { name: `Remove your upvote from ${title}` })
    .waitFor();
  await expect.poll(() => column(sam, 'Suggested').innerText()).toContain(`2\n${title}`);
  // Sam can delete his idea while it is only suggested. Seeing the button here gives meaning to
  // its disappearance after the move to Planned.
  await sam.getByRole('button', { name: `Delete ${title}` }).waitFor();

  // The owner drags the card to another column.
  await maya.getByRole('button', { name: `Open ${title}` }).dragTo(column(maya, 'Planned'));
  await column(sam, 'Planned').getByText(title).waitFor();
  await sam.getByRole('button', { name: `Delete ${title}` }).waitFor({ state: 'detached' });

  // Sam has the idea open while Maya changes its status.
  await sam.getByRole('button', { name: `Open ${title}` }).click();
  await maya.getByRole('button', { name: `Open ${title}` }).click();
  await maya.getByRole('combobox', { name: 'Status' }).click();
  await maya.getByRole('option', { name: 'In progress' }).click();
  await maya.getByRole('textbox', { name: 'Status note' }).fill('From ten in the evening.');
  await maya.getByRole('button', { name: 'Save', exact: true }).click();
  const his = sam.getByRole('dialog', { name: title });
  await his.getByText('From ten in the evening.').waitFor();
  await his.getByText('In progress').waitFor();
  await his.getByRole('button', { name: 'View image 1 of 1' }).waitFor();

  // The idea is deleted for everyone, and Sam is back at the board.
  await maya.getByRole('dialog', { name: title }).getByRole('button', { name: 'Delete' }).click();
  await maya.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
  await his.waitFor({ state: 'detached' });
  await sam.getByRole('dialog', { name: 'Ideas' }).waitFor();
});
