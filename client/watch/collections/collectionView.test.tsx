// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { newWriting } from '#core/requests/makeOnce.ts';
import { closePage, openPageOf } from '#core/testing/page.ts';
import { leave, see, show } from '#core/testing/screen.ts';
import { defaultWatchFilter } from '../watchOptions.ts';

test('titles that are marked as watched in quick succession are all saved', async () => {
  const server = await openPageOf('maya');
  const { watchApi } = await import('../watchApi.ts');
  const { CollectionView } = await import('./CollectionView.tsx');
  const { id } = await watchApi.create(newWriting(), 'Rainy days', '');
  for (const title of ['The Long Soup', 'Fog', 'Umbrella'])
    await watchApi.addTyped(newWriting(), id, 'movie', title, []);
  const nothing = () => undefined;
  show(() => (
    <CollectionView
      id={id}
      known={undefined}
      watched={[]}
      filters={defaultWatchFilter()}
      onFilter={nothing}
      onCreate={nothing}
      onLeave={nothing}
      onDeleted={async () => undefined}
      onDiscover={nothing}
    />
  ));
  await see('Umbrella');
  for (const button of document.querySelectorAll<HTMLElement>('[aria-label="Mark watched"]')) button.click();
  await expect
    .poll(async () => (await watchApi.list(id)).entries.map(({ status }) => status))
    .toEqual(['finished', 'finished', 'finished']);

  leave();
  await closePage(server);
});
