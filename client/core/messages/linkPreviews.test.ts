import { beforeEach, expect, it, vi } from 'vitest';
import { embedColor } from '#chat/embeds/BotEmbedCard.tsx';
import { api } from '../requests/api.ts';
import { clearLinkPreviewCache, fetchLinkPreview, safeHttpUrl } from './linkPreviews.ts';

const unfurl = vi.spyOn(api, 'unfurl');
beforeEach(() => {
  clearLinkPreviewCache();
  unfurl.mockReset();
});

it('asks for a page once, even when it cannot be read, until the previews are forgotten', async () => {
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

it('lets nothing but pages and pictures through', () => {
  const given = ['HTTPS://a.example', 'javascript:alert(1)', ' https://a.example', '/api/me', null];
  expect(given.map(safeHttpUrl)).toEqual(['HTTPS://a.example', undefined, undefined, undefined, undefined]);
});

it.each([
  ['#aB1', '#aB1'],
  ['#12345', '#f2a900'],
  ['red; position: fixed', '#f2a900'],
  [undefined, '#f2a900'],
])('draws a card of the colour %s in %s', (color, drawn) => {
  expect(embedColor(color)).toBe(drawn);
});
