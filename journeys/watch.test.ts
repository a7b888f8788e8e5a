/*
 * Follows film collections and episode progress from one person's window to another. The first
 * test is one long chain in which Maya fills, shares and finally revokes a collection while Sam
 * keeps both a saved link to it and a title of his own. The other two tests concern progress:
 * quick ticks must not overwrite each other, and saving must not move the page.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { signInToHome, startApp } from './app.ts';

const app = startApp({ otherServer: true });

const openWatch = (page: Page) => page.getByRole('button', { name: 'Watch', exact: true }).first().click();
const section = (page: Page, name: string) => page.getByRole('radio', { name, exact: true }).click();

test('a collection of films can be shared, saved by a friend, and unshared', async () => {
  const [maya, sam] = await Promise.all([app.visit(), app.visit()]);
  await Promise.all([signInToHome(maya, 'maya'), signInToHome(sam, 'sam')]);
  await openWatch(maya);
  // These two titles make up the collection that Sam later sees as "2 titles".
  for (const title of ['Paper Planets', 'Half the Night']) {
    await maya.getByRole('button', { name: title }).click();
    const details = maya.getByRole('dialog', { name: title });
    await details.getByRole('button', { name: 'Want to watch' }).click();
    await details.getByText(`Saved “${title}” to your collection.`).waitFor();
    await details.getByRole('button', { name: 'Close Watch' }).click();
  }
  await section(maya, 'My collections');
  await maya.getByRole('button', { name: /^My watchlist|Explore collection/ }).click();
  await maya.getByRole('button', { name: 'Enable shared link' }).click();
  // The button that opens this dialog has the same name as the one that confirms it, so the search
  // is limited to the dialog.
  await maya
    .getByRole('dialog', { name: 'Share this collection?' })
    .getByRole('button', { name: 'Enable shared link' })
    .click();
  await maya.getByRole('button', { name: 'Share collection' }).click();
  const sharing = maya.getByRole('dialog', { name: 'Share Watch' });
  await sharing.getByText('Sam', { exact: true }).click();
  await sharing.getByRole('button', { name: 'Send' }).click();

  await sam
    .getByRole('list', { name: 'Direct messages' })
    .getByRole('button', { name: 'Maya' })
    .last()
    .click();
  await sam.getByRole('button', { name: /Browse collection/ }).click();
  const shared = sam.getByRole('dialog', { name: 'My watchlist' });
  // This keeps a reference to Maya's collection, listed under "Saved". Saving an individual title
  // below goes into a collection that belongs to Sam.
  await shared.getByRole('button', { name: 'Save collection' }).click();
  await shared.getByRole('button', { name: 'Remove saved collection' }).waitFor();
  // The title goes into the collection that is chosen now, not the one chosen when the list was drawn.
  await shared.getByText('Save individual titles to my collection').click();
  await shared.getByRole('combobox', { name: 'Save to collection' }).click();
  await sam.getByRole('option', { name: 'Create a new collection' }).click();
  await shared.getByRole('textbox', { name: 'New collection name' }).fill('From Maya');
  await shared.getByRole('button', { name: 'Save to mine' }).first().click();
  await shared.getByText(/^Saved “.+” to your collection\.$/).waitFor();
  await shared.getByRole('button', { name: 'Details' }).first().click();
  // Either film may come first in the list, so both names are accepted.
  const title = sam.getByRole('dialog', { name: /Paper Planets|Half the Night/ });
  await title.waitFor();
  // Going back must close only the details. The shared collection beneath them is still used
  // afterwards.
  await sam.goBack();
  await title.waitFor({ state: 'detached' });
  await shared.getByRole('button', { name: 'Close Watch' }).click();

  await openWatch(sam);
  await section(sam, 'My collections');
  // Only one title was saved individually, although the shared collection has two.
  await sam.getByRole('button', { name: /From Maya.*1 title/ }).waitFor();
  await section(sam, 'Saved');
  await sam.getByText('Maya · 2 titles').waitFor();
  await maya.getByRole('button', { name: 'Revoke shared link' }).click();
  // Sam's window learns of this without a reload, and the entry stays in his list instead of
  // vanishing.
  await sam.getByText('Maya · Link unavailable').waitFor();

  await maya.getByRole('button', { name: "Pick tonight's watch" }).click();
  // The pick may be either of the two saved films.
  await maya.getByRole('dialog', { name: /Paper Planets|Half the Night/ }).waitFor();
});

test('ticking episodes quickly saves all of them, and the other window shows them, too', async () => {
  const [sam, other] = await Promise.all([app.openPorchAs('sam'), app.openPorchAs('sam')]);
  for (const window of [sam, other]) {
    await openWatch(window);
    await window.getByRole('button', { name: 'Track progress' }).click();
  }
  // The colon ends the number, so that episode 1 doesn't also match episode 10.
  const episode = (window: Page, number: number) =>
    window.getByRole('button', { name: new RegExp(`^S1 E${number}:`) });
  await sam.getByRole('textbox', { name: 'Private notes' }).fill('Not alone!');
  // Every response takes longer than the time between two clicks.
  await sam.route('**/api/watch/**', async route => {
    // Holds each request for 400 ms before letting it continue, so the clicks below happen while
    // earlier saves are still under way.
    await new Promise(resolve => setTimeout(resolve, 400));
    await route.fallback();
  });
  for (const number of [5, 6, 7]) await episode(sam, number).click();
  // The last tick has to arrive in the other window, and the earlier saves that finish around it
  // must not undo it.
  await expect.poll(() => episode(other, 7).getAttribute('aria-pressed')).toBe('true');

  // The other window has received the notes, and a tick there adds to the same list.
  await episode(other, 8).click();
  // The total includes the tick from the other window, so that save must have been merged with the
  // ticks made here and not have replaced them.
  await sam.getByRole('region', { name: 'Episode tracker' }).getByText('8 episodes tracked').waitFor();
  expect(await other.getByRole('textbox', { name: 'Private notes' }).inputValue()).toBe('Not alone!');
});

test('on a phone, an episode stays under the finger when progress is saved', async () => {
  const sam = await app.visit({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true });
  await signInToHome(sam, 'sam');
  await sam.getByRole('button', { name: 'Watch', exact: true }).last().tap();
  await sam.getByRole('button', { name: 'Track progress' }).tap();
  const episode = sam.getByRole('button', { name: /^S1 E1:/ });
  // A tap scrolls by itself if the button is out of view, which would change the position being
  // compared. Scrolling first keeps that out of the measurement.
  await episode.scrollIntoViewIfNeeded();
  // The position is relative to the viewport, so a notice inserted above the episode would change
  // it unless the page makes up for the shift.
  const getTop = async () => (await episode.boundingBox())?.y;
  const top = await getTop();
  await episode.tap();
  await sam.getByText('Progress saved.').waitFor();
  expect(await getTop()).toBe(top);
});
