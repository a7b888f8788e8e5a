// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { intercept } from '#core/testing/page.ts';
import { click, getScreenText, openPageForEach, render, waitForText } from '#core/testing/screen.ts';

openPageForEach('maya');

test('loading a shared collection can be retried, and so can saving a title from it', async () => {
  const { watchApi } = await import('../watchApi.ts');
  const { default: SharedListDialog } = await import('./SharedListDialog.tsx');
  const list = await watchApi.create('Rainy days', '');
  // Null as the catalogue ID makes this a manually added title, which is saved again without a
  // search for an existing copy.
  await watchApi.add(list.id, 'movie', null, 'The Long Soup', []);
  const { shareToken } = await watchApi.update(list, { shared: true });
  const flooded = async () => Response.json({ error: 'The cellar is flooded.' }, { status: 500 });
  const shared = intercept(`/api/watch/shared/${shareToken}`, flooded);
  // Fails as well, so that the first save can't find out which collections exist.
  const lists = intercept('/api/watch/collections', flooded);
  render(() => <SharedListDialog token={shareToken ?? ''} onClose={() => undefined} />);
  await waitForText('The cellar is flooded.');
  shared.mockImplementation(send => send());
  await click('Retry');
  await waitForText('The Long Soup');

  const failures = () => getScreenText().split('The cellar is flooded.').length - 1;
  // Counted first, because the choice of collection can already show the same error text. Only one
  // more occurrence proves that the save failed.
  const before = failures();
  await click('Save to mine');
  await expect.poll(failures).toBe(before + 1);
  lists.mockImplementation(send => send());
  await click('Save to mine');
  await waitForText('Saved “The Long Soup” to your collection.');
  // Still one collection: the second save loaded the lists itself and found "Rainy days" instead
  // of creating another.
  expect(await watchApi.lists()).toHaveLength(1);

  // Titles that were added manually can't be told apart by name, so saving adds another one.
  const copies = async () => (await watchApi.list(list.id)).entries.length;
  // The original entry and the copy from the one successful save.
  expect(await copies()).toBe(2);
  await click('Save to mine');
  // Polled because this save reports the same text as the one before, so waiting for the text
  // would prove nothing.
  await expect.poll(copies).toBe(3);
});
