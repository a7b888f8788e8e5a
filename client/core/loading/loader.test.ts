/*
 * Checks the loader's request numbering by settling promises by hand, out of order. `waiting`
 * holds them in the order of the calls, so index 0 belongs to request 1.
 */
import { expect, test } from 'vitest';
import { createLoader, type LoadState } from './loader.ts';

test('shows the newest response when responses overtake each other, and keeps it when a later request fails', async () => {
  const waiting: { resolve(answer: string): void; reject(failure: Error): void }[] = [];
  let shown: LoadState<string> = { data: undefined, error: '' };
  const list = createLoader(
    { load: () => new Promise<string>((resolve, reject) => waiting.push({ resolve, reject })) },
    next => {
      shown = next(shown);
    },
  );
  const [first, second, third] = [list.reload(), list.reload(), list.reload()];
  waiting[2]?.reject(new Error('offline'));
  await third;
  waiting[1]?.resolve('new');
  await second;
  // Request 3 failed and 2 is shown, so newer data may exist: outdated.
  expect([shown, list.isOutdated()]).toEqual([{ data: 'new', error: '' }, true]);
  waiting[0]?.resolve('old');
  await first;
  expect(shown.data).toBe('new');

  const before = list.reload();
  // Request 4 is still running, so this also starts another request, which stays unanswered here.
  list.replace('changed');
  waiting[3]?.resolve('from before the change');
  await before;
  expect([shown.data, list.isOutdated()]).toEqual(['changed', false]);
});
