// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest';
import { getEmbedColor } from '#chat/embeds/BotEmbedCard.tsx';
import { emitMissed } from '../hub/missed.ts';
import { api } from '../requests/api.ts';
import { Failure } from '../requests/failure.ts';
import { renderHook } from '../testing/renderHook.ts';
import { clearLinkPreviewCache, fetchLinkPreview, safeHttpUrl, useLinkPreview } from './linkPreviews.ts';

const unfurl = vi.spyOn(api, 'unfurl');
beforeEach(() => {
  clearLinkPreviewCache();
  unfurl.mockReset();
});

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

it('requests a page again on reconnect if there was no response', async () => {
  const links = ['https://lost.example', 'https://refused.example'];
  unfurl.mockImplementation(async link => {
    throw new Failure(link.includes('lost') ? 'unknown' : 'refused', 'No.');
  });
  const views = [...links, ...links].map(link => renderHook(() => useLinkPreview(link)));
  await vi.waitFor(() => expect(views.map(view => view.current())).toEqual([null, null, null, null]));

  unfurl.mockReset().mockResolvedValue({ title: 'Soup' });
  emitMissed('return');
  emitMissed('sleep');
  const soup = { title: 'Soup' };
  await vi.waitFor(() => expect(views.map(view => view.current())).toEqual([soup, null, soup, null]));
  expect(unfurl.mock.calls).toEqual([['https://lost.example']]);
  for (const view of views) view.unmount();
});

it('allows only http and https links', () => {
  const given = ['HTTPS://a.example', 'javascript:alert(1)', ' https://a.example', '/api/me', null];
  expect(given.map(safeHttpUrl)).toEqual(['HTTPS://a.example', undefined, undefined, undefined, undefined]);
});

it.each([
  ['#aB1', '#aB1'],
  ['#12345', '#f2a900'],
  ['red; position: fixed', '#f2a900'],
  [undefined, '#f2a900'],
])('a card whose colour is %s is drawn in %s', (color, drawn) => {
  expect(getEmbedColor(color)).toBe(drawn);
});
