// @vitest-environment happy-dom
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import type { User } from '#contract/people/session.ts';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import { useChat } from '#core/messages/chat.ts';
import { wouldLoseData } from '#core/platform/reloadApp.ts';
import { useAuth } from '#core/session/auth.ts';
import { getDraft, useDrafts } from './drafts.ts';
import { addToDraft, removeFromDraft, writeDraft } from './field.ts';
import { persistDrafts } from './persistDrafts.ts';
import { sendDraft } from './sendDraft.ts';
import { createPendingFile } from './tray.ts';

/**
 * Checks which texts `persistDrafts` carries over to the next page, for whom, and when closing the
 * page would lose data. `reload` imitates a page change: `pagehide` makes the running instance
 * save, the store is emptied, and a new instance restores from storage. `KEY` has to equal the one
 * in `persistDrafts.ts`, because `reload` reads the entry directly.
 */
const KEY = 'quorvel:drafts';

beforeEach(() => {
  useAuth.setState({ user: { id: 'maya' } as User, error: null });
  // `true` replaces the state. Merging an empty object would keep the drafts of the previous test.
  useDrafts.setState({}, true);
  sessionStorage.clear();
});

const start = () => onTestFinished(persistDrafts());

/** Simulates a reload: only stored drafts remain. */
function reload(storage = sessionStorage): void {
  window.dispatchEvent(new Event('pagehide'));
  const stored = storage.getItem(KEY) ?? '';
  useDrafts.setState({}, true);
  storage.setItem(KEY, stored);
  start();
}

test('after a reload, the field contains the texts that were still being sent, and the unsent one', () => {
  useChat.setState({
    connected: true,
    historyComplete: { soup: true },
    // Never settles, so 'One' stays in the outbox and 'Two' waits behind it.
    send: () => new Promise(() => undefined),
  });
  start();
  for (const text of ['One', 'Two']) {
    writeDraft('soup', text);
    // Not awaited, as it would never finish. The text has already moved from the field to the
    // outbox when the call returns.
    void sendDraft(getChannelConversation('soup'));
  }
  writeDraft('soup', 'Half a sen');
  // Before the second reload, nothing has changed.
  for (let reloads = 0; reloads < 2; reloads += 1) {
    reload();
    expect(getDraft('soup')).toMatchObject({ text: 'One\nTwo\nHalf a sen', outbox: [] });
  }
});

test('keeps an unsent text in the desktop app, whose session storage is lost when it closes', () => {
  globalThis.quorvel = { app: {} } as typeof globalThis.quorvel;
  onTestFinished(() => {
    globalThis.quorvel = undefined;
  });
  start();
  writeDraft('soup', 'Half a sen');
  sessionStorage.clear();
  reload(localStorage);
  expect(getDraft('soup').text).toBe('Half a sen');
});

test.each([
  ['deletes the stored drafts when the user signs out', null, ''],
  ['keeps them for a user who has to sign in again', 'Your session has expired.', 'Soup?'],
  ['does not show them to another user', 'Your session has expired.', '', 'sam'],
])('%s', (_what, error, text, nextUser = 'maya') => {
  const end = persistDrafts();
  writeDraft('menu', 'Soup?');
  useAuth.setState({ user: null, error });
  // Decides by the auth state of this moment: without an error the entry is deleted, with one it
  // is saved under maya's id. No instance is left to save again at the `pagehide` in `reload`.
  end();
  useAuth.setState({ user: { id: nextUser } as User });
  reload();
  expect(getDraft('menu').text).toBe(text);
});

test('asks before closing the page with an unsent file', () => {
  start();
  writeDraft('menu', 'Soup?');
  // Text is stored for the next page, but a `File` is not, so only the file counts as a loss.
  expect(wouldLoseData()).toBe(false);
  const file = createPendingFile(new File(['la'], 'voice.webm'));
  addToDraft('menu', file);
  expect(wouldLoseData()).toBe(true);
  removeFromDraft('menu', file.id);
  expect(wouldLoseData()).toBe(false);
});
