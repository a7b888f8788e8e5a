// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { WatchCollection } from '#contract/library/watch.ts';
import { delayRequests, intercept } from '#core/testing/page.ts';
import { click, fill, findField, openPageForEach, render, waitForText } from '#core/testing/screen.ts';

openPageForEach('maya');

test('saves notes when the tracker closes, and if that fails, stays open and shows the error', async () => {
  const { watchApi } = await import('../watchApi.ts');
  const { WatchProgressTracker } = await import('./WatchProgressTracker.tsx');
  const { id } = await watchApi.create('Rainy days', '');
  await watchApi.add(id, 'movie', null, 'The Long Soup', []);
  const [entry] = (await watchApi.list(id)).entries;
  if (!entry) throw new Error('The film is missing.');
  const onClose = vi.fn();
  const onSaved = vi.fn<(collection: WatchCollection) => void>();
  render(() => <WatchProgressTracker collectionId={id} entry={entry} onSaved={onSaved} onClose={onClose} />);
  await fill('Private notes', 'Bring a spoon');
  const request = intercept(`/api/watch/collections/${id}/entries/${entry.id}`, async () =>
    Response.json({ error: 'The cellar is flooded.' }, { status: 500 }),
  );
  await click('Close Watch');
  await waitForText('The cellar is flooded.');
  expect(onClose).not.toHaveBeenCalled();
  expect((await findField('Private notes')).value).toBe('Bring a spoon');

  request.mockImplementation(send => send());
  await click('Save progress');
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(onSaved.mock.lastCall?.[0].entries[0]?.notes).toBe('Bring a spoon');
});

test('saving progress does not close the tracker if the user has typed more in the meantime', async () => {
  const { watchApi } = await import('../watchApi.ts');
  const { WatchProgressTracker } = await import('./WatchProgressTracker.tsx');
  const { id } = await watchApi.create('Rainy days', '');
  await watchApi.add(id, 'movie', null, 'The Long Soup', []);
  const [entry] = (await watchApi.list(id)).entries;
  if (!entry) throw new Error('The film is missing.');
  const onClose = vi.fn();
  const { sent, release } = delayRequests(`/api/watch/collections/${id}/entries/${entry.id}`);
  render(() => (
    <WatchProgressTracker collectionId={id} entry={entry} onSaved={() => undefined} onClose={onClose} />
  ));
  await fill('Private notes', 'Bring');
  await click('Save progress');
  await vi.waitFor(() => expect(sent).toHaveBeenCalled());
  const notes = await findField('Private notes');
  expect(notes.disabled).toBe(false);
  await fill('Private notes', 'Bring a spoon');
  release();
  await waitForText('Progress saved.');
  expect([notes.value, onClose.mock.calls]).toEqual(['Bring a spoon', []]);
  await click('Save progress');
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
  expect((await watchApi.list(id)).entries[0]?.notes).toBe('Bring a spoon');
});

test('closing the tracker does not save an invalid season', async () => {
  const { watchApi } = await import('../watchApi.ts');
  const { WatchProgressTracker } = await import('./WatchProgressTracker.tsx');
  const { id } = await watchApi.create('Rainy days', '');
  await watchApi.add(id, 'tv', null, 'Soup Street', []);
  const [entry] = (await watchApi.list(id)).entries;
  if (!entry) throw new Error('The show is missing.');
  const onClose = vi.fn();
  const onSaved = vi.fn();
  render(() => <WatchProgressTracker collectionId={id} entry={entry} onSaved={onSaved} onClose={onClose} />);
  await fill('Last watched season', '5000');
  await click('Close Watch');
  await fill('Last watched season', '5');
  await click('Close Watch');
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(onSaved).toHaveBeenCalledOnce();
  expect((await watchApi.list(id)).entries[0]?.season).toBe(5);
});

test('fields that the user has not changed show what another device has saved in the meantime', async () => {
  const { watchApi } = await import('../watchApi.ts');
  const { useLoaded } = await import('#core/loading/useLoaded.ts');
  const { WatchProgressTracker } = await import('./WatchProgressTracker.tsx');
  const { id } = await watchApi.create('Rainy days', '');
  await watchApi.add(id, 'tv', null, 'Soup Street', ['Drama']);
  let reload: () => Promise<void> = async () => undefined;
  const nothing = () => undefined;
  render(() => {
    const list = useLoaded('list', { load: () => watchApi.list(id) });
    ({ reload } = list);
    const entry = list.data?.entries[0];
    return (
      entry && <WatchProgressTracker collectionId={id} entry={entry} onSaved={nothing} onClose={nothing} />
    );
  });
  await waitForText('Private notes');
  const [{ id: entryId } = { id: '' }] = (await watchApi.list(id)).entries;
  await watchApi.progress({ collectionId: id, entryId }, () => ({ genres: ['Drama', 'Crime'], season: 2 }));
  await reload();
  await vi.waitFor(async () => {
    const shown = [await findField('Entry genres'), await findField('Last watched season')];
    expect(shown.map(({ value }) => value)).toEqual(['Drama, Crime', '2']);
  });
});
