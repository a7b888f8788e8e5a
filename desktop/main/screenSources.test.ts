/*
 * Checks that a request cancelled during listing ends with null, using `list` promises that the
 * test resolves by hand.
 */
import { expect, test, vi } from 'vitest';
import { type SystemSource, screenSources } from './screenSources.ts';

test('a reload cancels the open request for a screen, and the page can ask again', async () => {
  const listings: ((sources: readonly SystemSource[]) => void)[] = [];
  const show = vi.fn();
  const sources = screenSources(
    { list: () => new Promise<readonly SystemSource[]>(resolve => listings.push(resolve)) },
    show,
  );
  const game = { id: 'window:1', name: 'Game', thumbnail: '' };

  const first = sources.request();
  sources.cancel();
  // The list arrives after the cancellation, when the request is no longer the pending one, so it
  // isn't shown.
  listings[0]?.([game]);
  expect(await first).toBeNull();
  expect(show).not.toHaveBeenCalled();

  const second = sources.request();
  // The first request went on to ask for thumbnails, which added a listing, so the second
  // request's listing is the last one.
  listings.at(-1)?.([game]);
  await vi.waitFor(() => expect(show).toHaveBeenCalledTimes(1));
  sources.pick('window:1');
  expect(await second).toBe(game);
});
