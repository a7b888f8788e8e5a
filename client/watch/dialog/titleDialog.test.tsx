// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { WatchCollection, WatchTitle } from '#contract/library/watch.ts';
import { click, getScreenText, openPageForEach, render, waitForText } from '#core/testing/screen.ts';

openPageForEach('maya');

/**
 * Its text shows whether sharing is still open, and its button ends sharing through `onClose`.
 */
const Forward = ({ onClose }: { onClose(): void }) => (
  <button type="button" onClick={onClose}>
    Share it
  </button>
);

test('the episode tracker of a newly saved title does not open while the user is sharing the link of the title', async () => {
  const { registerScreens } = await import('#core/navigation/screens.ts');
  const { watchApi } = await import('../watchApi.ts');
  const { default: TitleDialog } = await import('./TitleDialog.tsx');
  registerScreens({ forward: Forward } as unknown as Parameters<typeof registerScreens>[0]);
  const title = { title: 'Fog', genres: [], overview: '', trailer: null, poster: null, score: 7 };
  vi.spyOn(watchApi, 'title').mockResolvedValue({ ...title, kind: 'tv' } as unknown as WatchTitle);
  // Has the kind and ID of the dialog below, so `save` finds it in the answer and can start
  // tracking.
  const entry = { id: 1, kind: 'tv', tmdbId: 7, title: 'Fog', notes: '', updatedAt: '', rating: null };
  // Replaced at once by the resolver of the promise below, which lets the test decide when the
  // save ends.
  let answer: (saved: WatchCollection) => void = () => undefined;
  const saving = new Promise<WatchCollection>(resolve => {
    answer = resolve;
  });
  const add = vi.spyOn(watchApi, 'add').mockReturnValue(saving);
  render(() => <TitleDialog kind="tv" id={7} onClose={() => undefined} />);
  await click('Track episodes');
  // The save must be under way before sharing starts, so that its answer arrives while the share
  // dialog is open.
  await vi.waitFor(() => expect(add).toHaveBeenCalled());
  await click('Share title');
  await waitForText('Share it');
  answer({ entries: [entry] } as unknown as WatchCollection);
  await waitForText('Saved “Fog” to your collection.');
  // The tracker is ready by now, but sharing holds it back.
  expect(getScreenText()).toContain('Share it');
  await click('Share it');
  // This text belongs to the tracker, which takes over as soon as sharing ends.
  await waitForText('Private notes');
});
