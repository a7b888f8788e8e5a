// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { getDraft, openDraft } from '#chat/drafts/drafts.ts';
import { writeDraft } from '#chat/drafts/field.ts';
import { goneNews, tellNews, useNews } from '#core/notifications/news.ts';
import { leave, press, see, show } from '#core/testing/screen.ts';
import { NewsToast } from './NewsToast.tsx';

afterEach(() => {
  leave();
  vi.useRealTimers();
});

test('offers the draft of a deleted channel until it is copied, and keeps it in its field', async () => {
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  openDraft({ kind: 'channel', id: 'attic' });
  writeDraft('attic', 'Soup is ready');
  // The chatId leads NewsToast to the draft written above. Without it, the toast would find
  // nothing to save and start its countdown.
  const news = { ...goneNews('channel', '#attic'), chatId: 'attic' };
  tellNews(news);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  show(() => <NewsToast news={news} />);
  await see('#attic is no longer available');
  // A minute is five times the 12 seconds of an ordinary toast, so a running countdown would have
  // cleared the news by now.
  vi.advanceTimersByTime(60_000);
  expect(useNews.getState().news).toBe(news);

  await press('Copy what you wrote');
  await see('Copied!');
  expect(writeText).toHaveBeenCalledWith('Soup is ready');
  await vi.waitFor(() => {
    vi.advanceTimersByTime(13_000);
    expect(useNews.getState().news).toBeNull();
  });
  // Within NewsToast, only dismiss discards drafts, and this test never presses that button.
  expect(getDraft('attic').text).toBe('Soup is ready');
});
