// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest';
import { goneNews, tellNews, useNews } from '#core/notifications/news.ts';
import { getDraft, openDraft } from './drafts.ts';
import { writeDraft } from './field.ts';
import { addToOutbox, returnMessage } from './outbox.ts';
import { sendField } from './sendDraft.ts';
import { markDraftVisible, showUnsentNotice } from './unsentNotice.ts';

test('what was not sent in several conversations is told of one after the other', () => {
  for (const id of ['maya', 'kofi', 'noor']) {
    openDraft({ kind: 'direct', id });
    writeDraft(id, 'At seven?');
    showUnsentNotice(id);
  }
  const target = () => useNews.getState().news?.target;
  expect(target()).toEqual({ type: 'dm', conversationId: 'noor' });
  // As its button does.
  tellNews(null);
  markDraftVisible('noor')();
  expect(target()).toEqual({ type: 'dm', conversationId: 'maya' });
  // Sent meanwhile, from another window.
  writeDraft('kofi', '');
  markDraftVisible('maya')();
  expect(target()).toBeUndefined();
});

test('what waits behind a text that may have arrived is told of, too', async () => {
  tellNews(null);
  openDraft({ kind: 'direct', id: 'theo' });
  addToOutbox('theo', { text: 'Soup?', state: 'unknown' });
  writeDraft('theo', 'At seven?');
  const nobodyKnows = async () => undefined;
  const to = { draftId: 'theo', loadNewestId: async () => 0, send: nobodyKnows, findArrivals: nobodyKnows };
  await sendField({ ...to, getError: () => 'Cannot reach the server.' });
  expect(getDraft('theo').text).toBe('At seven?');
  expect(useNews.getState().news?.target).toEqual({ type: 'dm', conversationId: 'theo' });
});

test.each([
  ['at once is told of it', 300, 'Your message was not sent'],
  ['later has read it there', 5_000, undefined],
])('whoever sees a message fail and leaves %s', (_, after, title) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  tellNews(null);
  openDraft({ kind: 'direct', id: 'ines' });
  const leave = markDraftVisible('ines');
  returnMessage('ines', addToOutbox('ines', { text: 'At seven?' }), {
    state: 'unsent',
    error: 'Cannot reach the server.',
  });
  expect(useNews.getState().news).toBeNull();
  vi.advanceTimersByTime(after);
  leave();
  expect(useNews.getState().news?.title).toBe(title);
});

test('words for a channel that is gone stay on offer when they fail after it', () => {
  const news = { ...goneNews('channel', '#attic'), chatId: 'attic' };
  tellNews(news);
  onTestFinished(() => tellNews(null));
  openDraft({ kind: 'channel', id: 'attic' });
  returnMessage('attic', addToOutbox('attic', { text: 'Soup?' }), {
    state: 'refused',
    error: 'No such channel.',
  });
  expect(useNews.getState().news).toBe(news);
});
