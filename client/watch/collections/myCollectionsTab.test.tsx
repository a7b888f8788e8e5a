// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { closePage, openPageOf } from '#core/testing/page.ts';
import { click, fill, getScreenText, render, unmount, waitForText } from '#core/testing/screen.ts';

test('a collection that is saved late does not open if the user has moved on', async () => {
  const server = await openPageOf('maya');
  const { watchApi } = await import('../watchApi.ts');
  const { useWatchLibrary } = await import('../library/useWatchLibrary.ts');
  const { MyCollectionsTab } = await import('./MyCollectionsTab.tsx');
  const { id } = await watchApi.create('Horror', '');
  await watchApi.add(id, 'movie', null, 'The Fog', []);
  render(() => <MyCollectionsTab library={useWatchLibrary()} onDiscover={() => undefined} />);
  await waitForText('Horror');

  // Calling answer releases the held request, which lets the test choose when the save ends.
  let answer: () => void = () => undefined;
  const answered = new Promise<void>(resolve => {
    answer = resolve;
  });
  // Kept before the stub takes its place, so that the stub can pass requests on.
  const { fetch } = globalThis;
  // Holds back only POST requests. Reads go through, so the other collection can open in the
  // meantime.
  vi.stubGlobal('fetch', async (url: string, options?: RequestInit) => {
    if (options?.method === 'POST') await answered;
    return fetch(url, options);
  });
  await click('New collection');
  await fill('Name', 'Comedy');
  await click('Save collection');
  await waitForText('Saving...');
  // Leaves the form while the save is pending, then opens the existing collection.
  await click('Close Watch');
  [...document.querySelectorAll('button')]
    .find(({ textContent }) => textContent?.includes('Explore'))
    ?.click();
  await waitForText('The Fog');
  answer();
  // Two lists, Horror and Comedy, prove that the late save did arrive.
  await vi.waitFor(async () => expect(await watchApi.lists()).toHaveLength(2));
  // Something that must not happen can't be waited for, so a late switch gets a moment to show
  // itself.
  await new Promise(resolve => setTimeout(resolve, 100));
  expect(getScreenText()).toContain('The Fog');

  unmount();
  await closePage(server);
});
