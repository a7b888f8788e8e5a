// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest';
import { getEmbedColor } from '#chat/embeds/BotEmbedCard.tsx';
import { api } from '../requests/api.ts';
import { clearLinkPreviewCache, fetchLinkPreview, safeHttpUrl } from './linkPreviews.ts';

const unfurl = vi.spyOn(api, 'unfurl');
// Both resets are needed: a cached preview would skip the request, and calls or queued answers
// left from one test would distort the next.
beforeEach(() => {
  clearLinkPreviewCache();
  unfurl.mockReset();
});

// The two simultaneous calls for the first page share one running request. The failed page is
// cached as null, so asking again sends nothing, which makes two requests in total.
it('requests a page once, even if it cannot be read, until the cache is cleared', async () => {
  unfurl.mockResolvedValueOnce({ title: 'Soup' }).mockRejectedValueOnce(new Error('Away.'));
  const both = [fetchLinkPreview('https://a.example'), fetchLinkPreview('https://a.example')];
  expect(await Promise.all(both)).toEqual([{ title: 'Soup' }, { title: 'Soup' }]);
  expect(await fetchLinkPreview('https://b.example')).toBeNull();
  await fetchLinkPreview('https://b.example');
  expect(unfurl).toHaveBeenCalledTimes(2);

  clearLinkPreviewCache();
  unfurl.mockResolvedValueOnce({ title: 'Fresh soup' });
  expect(await fetchLinkPreview('https://a.example')).toEqual({ title: 'Fresh soup' });
});

// The scheme must be at the very start, so a leading space or a relative path is refused. Accepted
// links keep their capitals.
it('allows only http and https links', () => {
  const given = ['HTTPS://a.example', 'javascript:alert(1)', ' https://a.example', '/api/me', null];
  expect(given.map(safeHttpUrl)).toEqual(['HTTPS://a.example', undefined, undefined, undefined, undefined]);
});

// Five hex digits aren't a colour, so the default is drawn.
it.each([
  ['#aB1', '#aB1'],
  ['#12345', '#f2a900'],
  ['red; position: fixed', '#f2a900'],
  [undefined, '#f2a900'],
])('a card whose colour is %s is drawn in %s', (color, drawn) => {
  expect(getEmbedColor(color)).toBe(drawn);
});
