// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import type { WatchEntry } from '#contract/library/watch.ts';
import { subscribeWindowEvent } from '#core/page/windowEvents.ts';
import { watchApi } from './watchApi.ts';

// Puts the real `fetch` back, so that one test's stub doesn't leak into the next.
afterEach(() => {
  vi.unstubAllGlobals();
});

test('reloads open watch screens after requests that may have changed something, but not after read or refused requests', async () => {
  const requests: string[] = [];
  // The stub reads this at each request, so assigning a new value changes the answers that follow.
  let status = 200;
  vi.stubGlobal('fetch', async (url: string, { method }: RequestInit) => {
    requests.push(`${method} ${new URL(url).pathname}`);
    return Response.json({ error: 'That link was withdrawn.' }, { status });
  });
  const reload = vi.fn();
  const stop = subscribeWindowEvent('watch-library-changed', reload);

  await watchApi.configured();
  expect(reload).not.toHaveBeenCalled();
  // The slash in this id must be encoded. Otherwise the URL would resolve `..` and the request
  // would reach a different path.
  await watchApi.bookmark('../me');
  expect(reload).toHaveBeenCalledTimes(1);
  status = 404;
  await expect(watchApi.bookmark('gone')).rejects.toThrow('That link was withdrawn.');
  // A 404 means that the request was refused and nothing changed, so the count stays at 1.
  expect(reload).toHaveBeenCalledTimes(1);
  status = 500;
  await expect(watchApi.bookmark('broken')).rejects.toThrow();
  // After a 500 the server may have changed something before it failed, so the screens reload and
  // the count rises to 2.
  expect(reload).toHaveBeenCalledTimes(2);
  // Index 1 is the first bookmark request, because `configured` made the one at index 0.
  expect(requests[1]).toBe('PUT /api/watch/bookmarks/..%2Fme');
  stop();
});

test('returns the whole collection after a change, even if the server answers only with the title', async () => {
  const entry = { id: 7, kind: 'movie', tmdbId: null, title: 'Fog' } as WatchEntry;
  // Only a GET returns the collection. Changes answer with the bare title, so the expected name
  // can come only from the list request that follows each change.
  vi.stubGlobal('fetch', async (_url: string, { method = 'GET' }: RequestInit) =>
    Response.json(method === 'GET' ? { id: 1, name: 'Rainy days', entries: [entry] } : entry),
  );
  const answers = [
    await watchApi.add(1, 'movie', null, 'Fog'),
    await watchApi.progress(1, entry),
    await watchApi.refreshGenres(1),
  ];
  for (const { name, entries } of answers) expect([name, entries]).toMatchObject(['Rainy days', [entry]]);
});
