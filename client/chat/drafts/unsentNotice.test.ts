// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest';
import { getRemovedToast, showToast, useToastMessage } from '#core/notifications/toastMessage.ts';
import { getDraft, openDraft } from './drafts.ts';
import { writeDraft } from './field.ts';
import { addToOutbox, returnMessage } from './outbox.ts';
import { sendField } from './sendDraft.ts';
import { markDraftVisible, showUnsentNotice } from './unsentNotice.ts';

// Checks when an unsent message brings up a toast, and which conversation it leads to. The drafts,
// the queue of unseen notices and the toast are shared by the whole module and not reset between
// tests, so the tests use different conversation ids, and some clear the toast first.
test('shows notices about unsent messages in several conversations one after the other', () => {
  for (const id of ['maya', 'kofi', 'noor']) {
    openDraft({ kind: 'direct', id });
    writeDraft(id, 'At seven?');
    showUnsentNotice(id);
  }
  const target = () => useToastMessage.getState().message?.target;
  expect(target()).toEqual({ type: 'dm', conversationId: 'noor' });
  // Pressing the notice's button dismisses the notice and opens the conversation.
  showToast(null);
  // Opening noor's field drops its notice and shows the oldest remaining one whose draft is still
  // unsent, maya's. The second pair of parentheses closes the field again.
  markDraftVisible('noor')();
  expect(target()).toEqual({ type: 'dm', conversationId: 'maya' });
  // Another window has sent this draft.
  writeDraft('kofi', '');
  // kofi's notice is still queued, but its draft is empty now, so it is skipped and no toast
  // remains.
  markDraftVisible('maya')();
  expect(target()).toBeUndefined();
});

test('shows a notice for a message that has to wait until it is known whether an earlier one arrived', async () => {
  showToast(null);
  openDraft({ kind: 'direct', id: 'theo' });
  addToOutbox('theo', { text: 'Soup?', state: 'unknown' });
  writeDraft('theo', 'At seven?');
  const doNothing = async () => undefined;
  const to = { draftId: 'theo', loadNewestId: async () => 0, send: doNothing, findArrivals: doNothing };
  await sendField({ ...to, getError: () => 'Cannot reach the server.' });
  expect(getDraft('theo').text).toBe('At seven?');
  expect(useToastMessage.getState().message?.target).toEqual({ type: 'dm', conversationId: 'theo' });
});

test.each([
  ['a notice if they leave immediately', 300, 'Your message was not sent'],
  ['no notice if they leave later', 5_000, undefined],
])('a user who sees a message fail gets %s', (_, after, title) => {
  // Also replaces `Date`, so that advancing the timers ages the failure.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  showToast(null);
  openDraft({ kind: 'direct', id: 'ines' });
  const leave = markDraftVisible('ines');
  returnMessage('ines', addToOutbox('ines', { text: 'At seven?' }), {
    state: 'unsent',
    error: 'Cannot reach the server.',
  });
  expect(useToastMessage.getState().message).toBeNull();
  vi.advanceTimersByTime(after);
  // While the field was visible, the failure was only noted with its time. Leaving after 300 ms is
  // within the 2,000 ms of reading time, so the notice appears now; after 5,000 ms it does not.
  leave();
  expect(useToastMessage.getState().message?.title).toBe(title);
});

test('after a channel is deleted, a message that fails there does not replace the notice that offers the unsent text', () => {
  // `chatId` equals the id of the draft's conversation, which makes `showUnsentNotice` return
  // before it replaces the toast.
  const news = { ...getRemovedToast('channel', '#attic'), chatId: 'attic' };
  showToast(news);
  onTestFinished(() => showToast(null));
  openDraft({ kind: 'channel', id: 'attic' });
  returnMessage('attic', addToOutbox('attic', { text: 'Soup?' }), {
    state: 'refused',
    error: 'No such channel.',
  });
  expect(useToastMessage.getState().message).toBe(news);
});
