// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { WatchCollection } from '#contract/library/watch.ts';
import { newWriting } from '#core/requests/makeOnce.ts';
import { holdBack, intercept } from '#core/testing/page.ts';
import { eachOnPageOf, fieldOf, fill, leave, press, see, show } from '#core/testing/screen.ts';

eachOnPageOf('maya');

test('saves notes when the tracker closes, and keeps them and shows why if that fails', async () => {
  const { watchApi } = await import('../watchApi.ts');
  const { WatchProgressTracker } = await import('./WatchProgressTracker.tsx');
  const { id } = await watchApi.create(newWriting(), 'Rainy days', '');
  await watchApi.addTyped(newWriting(), id, 'movie', 'The Long Soup', []);
  const [entry] = (await watchApi.list(id)).entries;
  if (!entry) throw new Error('The film is missing.');
  const onClose = vi.fn();
  const onSaved = vi.fn<(collection: WatchCollection) => void>();
  const open = async () => {
    onClose.mockClear();
    show(() => <WatchProgressTracker collectionId={id} entry={entry} onSaved={onSaved} onClose={onClose} />);
    await see('Private notes');
  };
  const notes = () => document.querySelector('textarea');

  await open();
  await fill('Private notes', 'Bring a spoon');
  const request = intercept(`/api/watch/collections/${id}/entries/${entry.id}`, async () =>
    Response.json({ error: 'The cellar is flooded.' }, { status: 500 }),
  );
  await press('Close Watch');
  await see('The cellar is flooded.');
  expect(onClose).not.toHaveBeenCalled();
  // The tracker can be closed now, and has the notes the next time.
  await press('Close Watch');
  expect(onClose).toHaveBeenCalled();
  leave();
  await open();
  expect(notes()?.value).toBe('Bring a spoon');

  request.mockImplementation(send => send());
  await press('Close Watch');
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(onSaved.mock.lastCall?.[0].entries[0]?.notes).toBe('Bring a spoon');
});

test('saving progress does not close the tracker if the user has typed more in the meantime', async () => {
  const { watchApi } = await import('../watchApi.ts');
  const { WatchProgressTracker } = await import('./WatchProgressTracker.tsx');
  const { id } = await watchApi.create(newWriting(), 'Rainy days', '');
  await watchApi.addTyped(newWriting(), id, 'movie', 'The Long Soup', []);
  const [entry] = (await watchApi.list(id)).entries;
  if (!entry) throw new Error('The film is missing.');
  const onClose = vi.fn();
  const { sent, letGo } = holdBack(`/api/watch/collections/${id}/entries/${entry.id}`);
  show(() => (
    <WatchProgressTracker collectionId={id} entry={entry} onSaved={() => undefined} onClose={onClose} />
  ));
  await fill('Private notes', 'Bring');
  await press('Save progress');
  await vi.waitFor(() => expect(sent).toHaveBeenCalled());
  const notes = await fieldOf('Private notes');
  expect(notes.disabled).toBe(false);
  await fill('Private notes', 'Bring a spoon');
  letGo();
  await see('Progress saved.');
  expect([notes.value, onClose.mock.calls]).toEqual(['Bring a spoon', []]);
  await press('Save progress');
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
  expect((await watchApi.list(id)).entries[0]?.notes).toBe('Bring a spoon');
});

test('closing the tracker does not save a season that "Save progress" refuses', async () => {
  const { watchApi } = await import('../watchApi.ts');
  const { WatchProgressTracker } = await import('./WatchProgressTracker.tsx');
  const { id } = await watchApi.create(newWriting(), 'Rainy days', '');
  await watchApi.addTyped(newWriting(), id, 'tv', 'Soup Street', []);
  const [entry] = (await watchApi.list(id)).entries;
  if (!entry) throw new Error('The show is missing.');
  const onClose = vi.fn();
  const onSaved = vi.fn();
  show(() => <WatchProgressTracker collectionId={id} entry={entry} onSaved={onSaved} onClose={onClose} />);
  await fill('Last watched season', '5000');
  await press('Close Watch');
  await fill('Last watched season', '5');
  await press('Close Watch');
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(onSaved).toHaveBeenCalledOnce();
  expect((await watchApi.list(id)).entries[0]?.season).toBe(5);
});

test('fields that the user has not changed show what another device has saved in the meantime', async () => {
  const { watchApi } = await import('../watchApi.ts');
  const { useLoaded } = await import('#core/asking/useLoaded.ts');
  const { WatchProgressTracker } = await import('./WatchProgressTracker.tsx');
  const { id } = await watchApi.create(newWriting(), 'Rainy days', '');
  await watchApi.addTyped(newWriting(), id, 'tv', 'Soup Street', ['Drama']);
  let reload: () => Promise<void> = async () => undefined;
  const nothing = () => undefined;
  show(() => {
    const list = useLoaded('list', { load: () => watchApi.list(id) });
    ({ reload } = list);
    const entry = list.data?.entries[0];
    return (
      entry && <WatchProgressTracker collectionId={id} entry={entry} onSaved={nothing} onClose={nothing} />
    );
  });
  await see('Private notes');
  const [{ id: entryId } = { id: '' }] = (await watchApi.list(id)).entries;
  await watchApi.progress({ collectionId: id, entryId }, () => ({ genres: ['Drama', 'Crime'], season: 2 }));
  await reload();
  await vi.waitFor(async () => {
    const shown = [await fieldOf('Entry genres'), await fieldOf('Last watched season')];
    expect(shown.map(({ value }) => value)).toEqual(['Drama, Crime', '2']);
  });
});
