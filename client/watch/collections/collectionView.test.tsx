// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { closePage, openPageOf } from '#core/testing/page.ts';
import { render, unmount, waitForText } from '#core/testing/screen.ts';
import { defaultWatchFilter } from '../watchOptions.ts';

// Covers changes that overlap: none of them may undo the status that another one has saved.
test('titles that are marked as watched in quick succession are all saved', async () => {
  const server = await openPageOf('maya');
  const { watchApi } = await import('../watchApi.ts');
  const { CollectionView } = await import('./CollectionView.tsx');
  const { id } = await watchApi.create('Rainy days', '');
  for (const title of ['The Long Soup', 'Fog', 'Umbrella']) await watchApi.add(id, 'movie', null, title, []);
  const nothing = () => undefined;
  render(() => (
    <CollectionView
      id={id}
      known={undefined}
      filters={defaultWatchFilter()}
      onFilter={nothing}
      onCreate={nothing}
      onLeave={nothing}
      onDeleted={async () => undefined}
      onDiscover={nothing}
    />
  ));
  // The cards must be on the screen before their buttons can be found.
  await waitForText('Umbrella');
  // The loop doesn't wait between clicks, so the second and third change start before the first
  // has been answered.
  for (const button of document.querySelectorAll<HTMLElement>('[aria-label="Mark watched"]')) button.click();
  // Asks the server rather than the screen, and repeats until all three are stored, as the clicks
  // return before their requests end.
  await expect
    .poll(async () => (await watchApi.list(id)).entries.map(({ status }) => status))
    .toEqual(['finished', 'finished', 'finished']);

  unmount();
  await closePage(server);
});
