// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { WatchCollection } from '#contract/library/watch.ts';
import { intercept } from '#core/testing/page.ts';
import { click, fill, findField, openPageForEach, render, waitForText } from '#core/testing/screen.ts';

openPageForEach('maya');

test('stays open with the notes and shows the error if saving fails, and closes otherwise', async () => {
  const { watchApi } = await import('../watchApi.ts');
  const { WatchProgressTracker } = await import('./WatchProgressTracker.tsx');
  const { id } = await watchApi.create('Rainy days', '');
  // The null is the catalogue id. Without one the tracker shows only the form, so the test needs
  // no episode data.
  await watchApi.add(id, 'movie', null, 'The Long Soup', []);
  const [entry] = (await watchApi.list(id)).entries;
  if (!entry) throw new Error('The film is missing.');
  const onClose = vi.fn();
  const onSaved = vi.fn<(collection: WatchCollection) => void>();
  render(() => <WatchProgressTracker collectionId={id} entry={entry} onSaved={onSaved} onClose={onClose} />);
  await fill('Private notes', 'Bring a spoon');
  // Only requests for this entry are answered with the failure. The collection and its film were
  // created before, through the normal route.
  const request = intercept(`/api/watch/collections/${id}/entries/${entry.id}`, async () =>
    Response.json({ error: 'The cellar is flooded.' }, { status: 500 }),
  );
  await click('Save progress');
  await waitForText('The cellar is flooded.');
  // By now the error is on screen, so the save has ended and a wrong call of `onClose` would
  // already be likely to show.
  expect(onClose).not.toHaveBeenCalled();
  // The draft must survive the failed request, or the user would have to type the notes again.
  expect((await findField('Private notes')).value).toBe('Bring a spoon');

  // From here on the interceptor passes requests through, so the same button now saves for real
  // without any new typing.
  request.mockImplementation(send => send());
  await click('Save progress');
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
  // The parent receives the collection loaded after the save, so the note found here has been to
  // the server and back.
  expect(onSaved.mock.lastCall?.[0].entries[0]?.notes).toBe('Bring a spoon');
});

test('fields that the user has not changed show what another device has saved in the meantime', async () => {
  const { watchApi } = await import('../watchApi.ts');
  const { useLoaded } = await import('#core/loading/useLoaded.ts');
  const { WatchProgressTracker } = await import('./WatchProgressTracker.tsx');
  const { id } = await watchApi.create('Rainy days', '');
  await watchApi.add(id, 'tv', null, 'Soup Street', ['Drama']);
  // Does nothing until the first render replaces it with the loader's own function.
  let reload: () => Promise<void> = async () => undefined;
  const nothing = () => undefined;
  render(() => {
    const list = useLoaded('list', { load: () => watchApi.list(id) });
    // Assigned during render, which lets the test trigger a reload from outside the component.
    ({ reload } = list);
    const entry = list.data?.entries[0];
    return (
      entry && <WatchProgressTracker collectionId={id} entry={entry} onSaved={nothing} onClose={nothing} />
    );
  });
  await waitForText('Private notes');
  const [entry] = (await watchApi.list(id)).entries;
  // Saves through the API and not through the open tracker, which therefore knows nothing of it
  // until the reload. Spreading the entry leaves its other fields as they were.
  if (entry) await watchApi.progress(id, { ...entry, genres: ['Drama', 'Crime'], season: 2 });
  await reload();
  // Polls because the reloaded entry reaches the fields only after another render. The two genres
  // appear as one text, joined by a comma.
  await vi.waitFor(async () => {
    const shown = [await findField('Entry genres'), await findField('Last watched season')];
    expect(shown.map(({ value }) => value)).toEqual(['Drama, Crime', '2']);
  });
});
