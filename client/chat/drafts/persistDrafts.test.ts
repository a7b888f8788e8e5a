// @vitest-environment happy-dom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import type { User } from '#contract/people/session.ts';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import { useChat } from '#core/messages/chat.ts';
import { wouldLoseData } from '#core/platform/reloadApp.ts';
import { useAuth } from '#core/session/auth.ts';
import { getDraft, useDrafts } from './drafts.ts';
import { addToDraft, removeFromDraft, replyInDraft, writeDraft } from './field.ts';
import { persistDrafts } from './persistDrafts.ts';
import { sendDraft } from './sendDraft.ts';
import { createPendingFile } from './tray.ts';

beforeEach(() => {
  useAuth.setState({ user: { id: 'maya' } as User });
  useDrafts.setState({}, true);
  sessionStorage.clear();
});

const start = () => onTestFinished(persistDrafts());

test('keeps an unsent text for a reload, but not for a new window, because it may have been sent since', () => {
  const openNextPage = (isNewWindow: boolean) => {
    window.dispatchEvent(new Event('pagehide'));
    useDrafts.setState({}, true);
    if (isNewWindow) sessionStorage.clear();
    start();
    return getDraft('soup').text;
  };
  openNextPage(true);
  writeDraft('soup', 'Half a sen');
  expect([openNextPage(false), openNextPage(true)]).toEqual(['Half a sen', '']);
});

test('keeps an unsent text in the desktop app, whose session storage is lost when it closes', () => {
  globalThis.quorvel = { app: {} } as typeof globalThis.quorvel;
  onTestFinished(() => {
    globalThis.quorvel = undefined;
  });
  start();
  writeDraft('soup', 'Half a sen');
  // Restarts the app twice. Before the second restart, nothing has changed.
  for (let starts = 0; starts < 2; starts += 1) {
    const left = localStorage.getItem('quorvel:drafts') ?? '';
    useDrafts.setState({}, true);
    localStorage.setItem('quorvel:drafts', left);
    start();
    expect(getDraft('soup').text).toBe('Half a sen');
  }
});

const ONE = { id: 8, content: 'One', authorId: 'maya' };

test.each([
  ['returns to the field', 'did not arrive', [], 'One\nTwo\nThree', 'One'],
  ['does not return', 'has arrived', [ONE], 'Two\nThree', 'One'],
  ['leaves the next one its reply', 'has arrived', [ONE], 'Two\nThree', 'Two'],
])(
  'a message that was being sent when a phone closed the page %s if it %s',
  async (menu, _what, posted, text, reply) => {
    const list = [{ id: 7, content: 'One', authorId: 'maya' }, ...posted] as unknown as ChannelMessage[];
    useChat.setState({
      connected: true,
      historyComplete: { [menu]: true },
      messages: { [menu]: list.slice(0, 1) },
      send: () => new Promise(() => undefined),
      since: async (_, isOlder) => list.filter(message => !isOlder(message)),
    });
    start();
    const root = { id: 7, authorId: 'sam' };
    for (const written of ['One', 'Two']) {
      writeDraft(menu, written);
      replyInDraft(menu, written === reply ? root : null);
      void sendDraft(getChannelConversation(menu));
    }
    await vi.waitFor(() => expect(getDraft(menu).outbox[0]?.after).toBe(7));
    writeDraft(menu, 'Three');
    const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
    onTestFinished(() => hidden.mockRestore());
    document.dispatchEvent(new Event('visibilitychange'));
    const left = sessionStorage.getItem('quorvel:drafts') ?? '';

    vi.resetModules();
    sessionStorage.setItem('quorvel:drafts', left);
    const next = await import('./persistDrafts.ts');
    const { useAuth: auth } = await import('#core/session/auth.ts');
    const { useChat: chat } = await import('#core/messages/chat.ts');
    const drafts = await import('./drafts.ts');
    auth.setState({ user: { id: 'maya' } as User });
    chat.setState({ connected: true, since: useChat.getState().since });
    onTestFinished(next.persistDrafts());
    await vi.waitFor(() =>
      expect(drafts.getDraft(menu)).toMatchObject({
        text,
        replyTo: text.includes(reply) ? root : null,
        outbox: [],
      }),
    );
  },
);

test('when the user signs out in another window, deletes the drafts that a hidden window has saved', () => {
  const end = persistDrafts();
  writeDraft('menu', 'Soup?');
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  document.dispatchEvent(new Event('visibilitychange'));
  const kept = () => sessionStorage.getItem('quorvel:drafts');
  expect(kept()).toContain('Soup?');
  useAuth.setState({ user: null, error: null });
  end();
  expect(kept()).toBeNull();
  hidden.mockRestore();
});

test('asks before closing the page with an unsent file', () => {
  start();
  writeDraft('menu', 'Soup?');
  expect(wouldLoseData()).toBe(false);
  const file = createPendingFile(new File(['la'], 'voice.webm'));
  addToDraft('menu', file);
  expect(wouldLoseData()).toBe(true);
  removeFromDraft('menu', file.id);
  expect(wouldLoseData()).toBe(false);
});
