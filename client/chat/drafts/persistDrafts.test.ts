// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest';
import type { User } from '#contract/people/session.ts';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import { showToast, useToastMessage } from '#core/notifications/toastMessage.ts';
import { wouldLoseData } from '#core/platform/reloadApp.ts';
import { Failure, UNREACHABLE_TEXT } from '#core/requests/failure.ts';
import { uploadFile } from '#core/requests/upload.ts';
import { useAuth } from '#core/session/auth.ts';
import { changeDraft, getDraft, openDraft, useDrafts } from './drafts.ts';
import { addToDraft, removeFromDraft } from './field.ts';
import { addToOutbox, moveToOutbox, removeFromOutbox, returnMessage, returnText } from './outbox.ts';
import { persistDrafts } from './persistDrafts.ts';
import { sendDraft, sendRecording } from './sendDraft.ts';
import { createPendingFile } from './tray.ts';
import { markDraftVisible, showUnsentNotice } from './unsentNotice.ts';

vi.mock('#core/requests/upload.ts');

test('reads drafts that an older version has saved', () => {
  const rest = { text: 'And', replyTo: null, edit: null, otherEdits: [], corrections: [] };
  const soup = {
    text: 'Soup?',
    replyTo: null,
    attachment: null,
    sendAt: null,
    after: 7,
    notIn: [],
    error: '',
  };
  const words = ['sending', 'refused', 'gone'].map(place => ({ ...soup, id: place, place }));
  const drafts = [{ draftId: 'menu', ...rest, words, chat: { kind: 'channel', id: '1' } }];
  useAuth.setState({ user: { id: 'maya' } as User });
  sessionStorage.setItem('quorvel:drafts', JSON.stringify({ userId: 'maya', drafts }));
  const end = persistDrafts();
  const states = getDraft('menu').outbox.map(({ text, state }) => [text, state].join(' '));
  expect(states).toEqual(['Soup? unknown', 'Soup? refused', 'Soup? deleting']);
  expect(getDraft('menu').text).toBe('And');
  end();
});

test('the notice about an unsent reply in a thread opens the thread, even after a reload, until it is dismissed', () => {
  useAuth.setState({ user: { id: 'maya' } as User });
  const root = { id: 7, authorId: 'sam' };
  const thread = 'thread 7';
  openDraft({ kind: 'channel', id: 'menu' }, thread);
  returnText(thread, { text: 'Soup?', replyTo: root }, 'No.');
  showUnsentNotice(thread);
  const reload = () => {
    persistDrafts()();
    useDrafts.setState({}, true);
    showToast(null);
    persistDrafts();
    return useToastMessage.getState().message?.target;
  };
  expect(reload()).toMatchObject({ type: 'channel', channelId: 'menu', thread: root });
  showToast(null);
  expect(reload()).toBeUndefined();
});

test('keeps an unsent text in the desktop app, whose session storage is lost when it closes', () => {
  useAuth.setState({ user: { id: 'maya' } as User });
  globalThis.quorvel = { app: {} } as typeof globalThis.quorvel;
  onTestFinished(() => {
    globalThis.quorvel = undefined;
  });
  persistDrafts();
  changeDraft('soup', draft => ({ ...draft, text: 'Half a sen' }));
  // Restarts the app twice. Before the second restart, nothing has changed.
  for (let starts = 0; starts < 2; starts += 1) {
    const left = localStorage.getItem('quorvel:drafts') ?? '';
    useDrafts.setState({}, true);
    sessionStorage.clear();
    localStorage.setItem('quorvel:drafts', left);
    persistDrafts();
    expect(getDraft('soup').text).toBe('Half a sen');
  }
});

test('keeps an unsent text for a reload, but not for a new window, because it may have been sent since', () => {
  useAuth.setState({ user: { id: 'maya' } as User });
  useDrafts.setState({}, true);
  const openNextPage = (isNewWindow: boolean) => {
    window.dispatchEvent(new Event('pagehide'));
    useDrafts.setState({}, true);
    if (isNewWindow) sessionStorage.clear();
    onTestFinished(persistDrafts());
    return getDraft('soup').text;
  };
  openNextPage(true);
  changeDraft('soup', draft => ({ ...draft, text: 'Half a sen' }));
  expect([openNextPage(false), openNextPage(true)]).toEqual(['Half a sen', '']);
});

/** Simulates a phone, which may close the page in the background. */
function openOnPhone() {
  useAuth.setState({ user: { id: 'maya' } as User });
  useDrafts.setState({}, true);
  showToast(null);
  const hidden = vi.spyOn(document, 'hidden', 'get');
  onTestFinished(() => hidden.mockRestore());
  const hide = (isHidden: boolean) => {
    hidden.mockReturnValue(isHidden);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  return {
    leave: () => hide(true),
    comeBack: () => hide(false),
    /** Closes the page and opens the next one, which only has what was saved before. Views are not unmounted. */
    drop() {
      const left = sessionStorage.getItem('quorvel:drafts') ?? '';
      useDrafts.setState({}, true);
      sessionStorage.setItem('quorvel:drafts', left);
      hidden.mockReturnValue(false);
      persistDrafts();
    },
  };
}

test('shows one notice about files that were lost when a phone closed the page, and none for files that were sent', () => {
  const { leave, drop } = openOnPhone();
  const file = createPendingFile(new File(['x'], 'soup.jpg'));
  persistDrafts();
  for (const id of ['porch', 'menu', 'sofa']) {
    openDraft({ kind: 'channel', id });
    addToDraft(id, file);
  }
  const [arriving] = moveToOutbox('porch', [file]);
  moveToOutbox('menu', [file]);
  leave();
  // This file is uploaded and posted before the page ends.
  removeFromOutbox('porch', arriving);
  drop();
  const errors = () => ['porch', 'menu', 'sofa'].map(id => getDraft(id).error);
  const lost = 'Your files were not sent. Please choose them again.';
  expect(errors()).toEqual(['', lost, lost]);
  const { message } = useToastMessage.getState();
  expect(message).toMatchObject({ text: 'Please choose them again.', target: { channelId: 'menu' } });

  // A text that was being sent turns out not to have arrived.
  returnText('menu', { text: 'Soup?' }, 'No.');
  expect(getDraft('menu').text).toBe('Soup?');
  addToDraft('sofa', file);
  expect(errors()).toEqual(['', lost, '']);
  removeFromDraft('sofa', file.id);
  leave();
  drop();
  expect(errors()).toEqual(['', '', '']);
});

test.each([
  {
    what: 'A photo',
    title: 'Your files were not sent',
    async fail(draftId: string) {
      vi.mocked(uploadFile).mockRejectedValueOnce(new Failure('unknown', UNREACHABLE_TEXT));
      addToDraft(draftId, createPendingFile(new File(['x'], 'soup.jpg')));
      await sendDraft(getChannelConversation(draftId));
    },
  },
  {
    what: 'A text',
    title: 'Your message was not sent',
    async fail(draftId: string) {
      returnMessage(draftId, addToOutbox(draftId, { text: 'Soup?' }), {
        state: 'unsent',
        error: UNREACHABLE_TEXT,
      });
    },
  },
])(
  '$what that could not be sent while the page was hidden is reported by the next page, unless the user saw the error',
  async one => {
    const { leave, comeBack, drop } = openOnPhone();
    persistDrafts();
    for (const isSeen of [false, true]) {
      showToast(null);
      openDraft({ kind: 'channel', id: 'attic' });
      const close = markDraftVisible('attic');
      leave();
      await one.fail('attic');
      if (isSeen) {
        comeBack();
        leave();
      }
      close();
      drop();
      expect(useToastMessage.getState().message?.title).toBe(isSeen ? undefined : one.title);
    }
  },
);

test('when the user signs out in another window, deletes the drafts that a hidden window has saved', () => {
  useAuth.setState({ user: { id: 'maya' } as User });
  const end = persistDrafts();
  changeDraft('menu', draft => ({ ...draft, text: 'Soup?' }));
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  document.dispatchEvent(new Event('visibilitychange'));
  const kept = () => sessionStorage.getItem('quorvel:drafts');
  expect(kept()).toContain('Soup?');
  useAuth.setState({ user: null, error: null });
  end();
  expect(kept()).toBeNull();
  hidden.mockRestore();
});

test('asks before closing the page while a voice message is being uploaded', async () => {
  useAuth.setState({ user: { id: 'maya' } as User });
  useDrafts.setState({}, true);
  const end = persistDrafts();
  expect(wouldLoseData()).toBe(false);
  vi.mocked(uploadFile).mockReturnValue(new Promise(() => undefined));
  void sendRecording(getChannelConversation('sofa'), new File(['la'], 'voice.webm'));
  expect(wouldLoseData()).toBe(true);
  end();
});

test.each(['has failed', 'is still uploading'])(
  'does not send a comment without its photo if the photo %s when a phone closes the page',
  async what => {
    const { leave, drop } = openOnPhone();
    persistDrafts();
    const porch = getChannelConversation('porch');
    openDraft(porch);
    let fail: (reason: Error) => void = () => undefined;
    vi.mocked(uploadFile).mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
    addToDraft('porch', createPendingFile(new File(['x'], 'soup.jpg')));
    changeDraft('porch', draft => ({ ...draft, text: 'Look' }));
    const sending = sendDraft(porch);
    // The user replies to something else in the meantime.
    changeDraft('porch', draft => ({ ...draft, text: 'Yes', replyTo: { id: 2, authorId: 'sam' } }));
    if (what === 'has failed') {
      fail(new Failure('unknown', UNREACHABLE_TEXT));
      await sending;
    }
    leave();
    drop();
    expect(getDraft('porch')).toMatchObject({ text: 'Yes', outbox: [{ text: 'Look', state: 'refused' }] });
  },
);
