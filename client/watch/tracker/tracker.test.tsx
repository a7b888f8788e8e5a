// @vitest-environment happy-dom

import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { WatchCollection } from '#contract/library/watch.ts';
import { newWriting } from '#core/requests/makeOnce.ts';
import { closePage, intercept, openPageOf } from '#core/testing/page.ts';
import { fill, leave, press, see, show } from '#core/testing/screen.ts';
import type { LocalServer } from '../../../localserver/server.ts';

let server: LocalServer;
beforeEach(async () => {
  server = await openPageOf('maya');
  document.documentElement.dataset.motion = 'reduce';
});
afterEach(async () => {
  leave();
  await closePage(server);
});

test('notes on a film are saved as the tracker closes; where that fails it says why, and keeps them', async () => {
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
  const line = intercept(`/api/watch/collections/${id}/entries/${entry.id}`, async () =>
    Response.json({ error: 'The cellar is flooded.' }, { status: 500 }),
  );
  await press('Close Watch');
  await see('The cellar is flooded.');
  expect(onClose).not.toHaveBeenCalled();
  // Whoever has read that may leave, and finds their words again.
  await press('Close Watch');
  expect(onClose).toHaveBeenCalled();
  leave();
  await open();
  expect(notes()?.value).toBe('Bring a spoon');

  line.mockImplementation(send => send());
  await press('Close Watch');
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(onSaved.mock.lastCall?.[0].entries[0]?.notes).toBe('Bring a spoon');
});
