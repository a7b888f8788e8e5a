// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { getDraft, openDraft } from '#chat/drafts/drafts.ts';
import { writeDraft } from '#chat/drafts/field.ts';
import { getRemovedToast, showToast, useToastMessage } from '#core/notifications/toastMessage.ts';
import { click, render, unmount, waitForText } from '#core/testing/screen.ts';
import { MessageToast } from './MessageToast.tsx';

afterEach(() => {
  // Unmounting clears the toast's timer, so it comes first, while the faked clearTimeout that
  // belongs to the faked setTimeout is still in place.
  unmount();
  vi.useRealTimers();
});

test('offers to copy the draft of a deleted channel until that is done, and keeps it in its field', async () => {
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  openDraft({ kind: 'channel', id: 'attic' });
  writeDraft('attic', 'Soup is ready');
  const news = { ...getRemovedToast('channel', '#attic'), chatId: 'attic' };
  showToast(news);
  // Only these two functions are faked, and before rendering, so that the toast sets its countdown
  // on the clock that the test controls.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  render(() => <MessageToast news={news} />);
  await waitForText('#attic is no longer available');
  vi.advanceTimersByTime(60_000);
  expect(useToastMessage.getState().message).toBe(news);

  await click('Copy what you wrote');
  await waitForText('Copied!');
  expect(writeText).toHaveBeenCalledWith('Soup is ready');
  await vi.waitFor(() => {
    // Each attempt moves the clock 13 seconds, just past the 12 seconds that MessageToast lasts.
    vi.advanceTimersByTime(13_000);
    expect(useToastMessage.getState().message).toBeNull();
  });
  // The draft has its own store, which clearing the message doesn't touch.
  expect(getDraft('attic').text).toBe('Soup is ready');
});
