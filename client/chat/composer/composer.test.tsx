// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import type { UploadResult } from '#contract/chat/media.ts';
import type { ChannelMessage, OutgoingAttachment } from '#contract/chat/messages.ts';
import type { User } from '#contract/people/session.ts';
import { emitMissed } from '#core/hub/missed.ts';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import { useChat } from '#core/messages/chat.ts';
import { Failure, UNREACHABLE_TEXT, UnreadableFile } from '#core/requests/failure.ts';
import { uploadFile } from '#core/requests/upload.ts';
import { useAuth } from '#core/session/auth.ts';
import { renderHook } from '#core/testing/renderHook.ts';
import { useTalkKeys } from '#voice/controls/useTalkKeys.ts';
import { useCall } from '#voice/stores/call.ts';
import { getChannelAppearance } from '../ChannelChat.tsx';
import { ConversationContext } from '../conversationContext.ts';
import { watchArrivals } from '../drafts/arrivals.ts';
import { getDraft, getUnsentText, openDraft, useDrafts } from '../drafts/drafts.ts';
import { replyInDraft, writeDraft } from '../drafts/field.ts';
import { saveEdit, setEdit, startEdit, watchEdits } from '../drafts/openEdits.ts';
import { addToOutbox, discardDrafts } from '../drafts/outbox.ts';
import { sendRecording } from '../drafts/sendDraft.ts';
import { acceptFiles, MAX_UPLOAD_BYTES } from '../drafts/tray.ts';
import { Composer } from './Composer.tsx';

vi.mock('#core/requests/upload.ts');
vi.mock('../picker/MediaPicker.tsx', () => ({
  default: ({ onMedia }: { onMedia(media: OutgoingAttachment): void }) => (
    <button type="button" onClick={() => onMedia({ url: '', name: 'soup.gif', type: 'image/gif', size: 0 })}>
      Soup
    </button>
  ),
}));

/** The server's responses to sent messages. Each test decides when they come. */
let answers: { readonly resolve: () => void; readonly reject: (reason: Error) => void }[];
/** The sent messages, as "text + file". */
let sent: string[];
let root: Root;

beforeEach(async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  answers = [];
  sent = [];
  useDrafts.setState({}, true);
  useChat.setState({
    connected: true,
    messages: {},
    historyComplete: { sofa: true },
    isCurrent: () => true,
    since: async () => useChat.getState().messages.sofa ?? [],
    notifyTyping: async () => undefined,
    send: (_, text, file) => {
      sent.push([text, file?.name].filter(Boolean).join(' + '));
      return new Promise((resolve, reject) => void answers.push({ resolve, reject }));
    },
  });
  vi.mocked(uploadFile).mockImplementation(
    async ({ name }) => ({ name, url: name, type: '' }) as UploadResult,
  );
  await open();
});
afterEach(() => act(() => root.unmount()));

async function open() {
  root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(() =>
    root.render(
      <ConversationContext
        value={{
          conversation: getChannelConversation('sofa'),
          appearance: getChannelAppearance({ name: 'the-sofa', backgroundUrl: null }),
        }}
      >
        <Composer ref={null} people={new Map()} onSend={() => undefined} />
      </ConversationContext>,
    ),
  );
}

const field = () => document.querySelector('textarea') as HTMLTextAreaElement;
const alert = () => document.querySelector('[role=alert]')?.textContent;
const tray = () =>
  [...document.querySelectorAll('.attachment')].map(item => item.textContent?.match(/\w+\.txt/)?.[0]);

const type = (text: string) =>
  act(() => {
    // Use the prototype's setter, because React replaces the field's own setter and would not notice the change.
    Object.getOwnPropertyDescriptor(HTMLTextAreaElement.prototype, 'value')?.set?.call(field(), text);
    field().dispatchEvent(new Event('input', { bubbles: true }));
  });
const press = (key: string, more = {}) =>
  act(async () => {
    field().dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...more }));
  });
const click = (name: string) =>
  act(async () => [...document.querySelectorAll('button')].find(one => one.textContent === name)?.click());
/** The messages above the field. */
const above = () => [...document.querySelectorAll('li:not(.attachment)')].map(row => row.textContent);
const createMessage = (id: number, content: string) =>
  ({ id, content, authorId: 'sam', replyToId: null, attachmentUrl: null }) as ChannelMessage;
const CLOSED = 'The connection was closed.';
const AWAY = "Cannot send data if the connection is not in the 'Connected' State.";
const failureOf = (words: string) => {
  if (words === CLOSED) return new Failure('unknown', UNREACHABLE_TEXT);
  return words === AWAY ? new Failure('unsent', UNREACHABLE_TEXT) : new Failure('refused', words);
};
const answer = (index: number, error?: string) =>
  act(async () => {
    if (error !== undefined) answers[index]?.reject(failureOf(error));
    else answers[index]?.resolve();
  });
const paste = (files: readonly File[], types: readonly string[]) =>
  act(() => {
    const clipboardData = { files, types };
    field().dispatchEvent(Object.assign(new Event('paste', { bubbles: true }), { clipboardData }));
  });
const choose = (...names: string[]) =>
  paste(
    names.map(name => new File(['text'], name)),
    ['Files'],
  );

it('does not attach the picture that spreadsheets add to a copied text', async () => {
  const picture = new File(['cells'], 'image.png', { type: 'image/png' });
  await paste([picture], ['text/plain', 'text/html', 'Files']);
  expect(document.querySelector('.attachment')).toBeNull();
  await paste([picture], ['text/html', 'Files']);
  expect(document.querySelector('.attachment')).not.toBeNull();
});

it('keeps the focus after sending, even in browsers where clearing the undo history blurs the field', async () => {
  Object.assign(field().parentElement ?? {}, { moveBefore: () => field().blur() });
  field().focus();
  await type('Soup?');
  await press('Enter');
  expect([field().value, document.activeElement]).toEqual(['', field()]);
});

it('sends with Enter, and does not send blank text', async () => {
  await press('Enter');
  await type('  ');
  await press('Enter');
  await type(' Good evening ');
  await press('Enter', { shiftKey: true });
  expect(sent).toEqual([]);
  await press('Enter');
  expect(sent).toEqual(['Good evening']);
  expect(field().value).toBe('');
});

it('posts a GIF without the unfinished text', async () => {
  await type('Half a word');
  await act(async () => document.querySelector<HTMLElement>('[aria-label^=Emoji]')?.click());
  await vi.waitFor(() => act(async () => expect(document.body.textContent).toContain('Soup')));
  await click('Soup');
  expect([sent, field().value]).toEqual([['soup.gif'], 'Half a word']);
});

it('a refused text stays above the field until it is sent again or discarded, and does not replace the text being typed', async () => {
  for (const text of ['first', 'second']) {
    await type(text);
    await press('Enter');
  }
  await type('third');
  for (const index of [0, 1]) await answer(index, 'Slowmode is on.');
  const row = (text: string) => `${text}Slowmode is on.Send againDiscard`;
  expect([field().value, alert(), above()]).toEqual([
    'third',
    'Slowmode is on.',
    [row('first'), row('second')],
  ]);
  await press('Enter');
  await click('Discard');
  await click('Send again');
  expect(sent).toEqual(['first', 'second', 'third', 'second']);
  expect([field().value, above()]).toEqual(['', ['secondSending…']]);
});

it('keeps refused texts, unfinished ones and files while another channel is open', async () => {
  await type('left behind');
  await press('Enter');
  await act(() => root.unmount());
  await answer(0, 'The server is away.');
  await open();
  expect([field().value, alert()]).toEqual(['left behind', 'The server is away.']);

  await type('half a thou');
  await choose('notes.txt');
  await act(() => root.unmount());
  await open();
  expect([field().value, tray(), alert()]).toEqual(['half a thou', ['notes.txt'], undefined]);
});

it('after a reconnect, shows the messages that had not arrived as unsent, and Enter sends them in order', async () => {
  onTestFinished(watchArrivals());
  useAuth.setState({ user: { id: 'sam' } as User });
  for (const line of ['one', 'two', 'two', 'three']) {
    await type(line);
    await press('Enter');
  }
  await answer(0);
  useChat.setState({ connected: false });
  for (const index of [1, 2, 3]) await answer(index, CLOSED);
  expect([field().value, alert()]).toEqual(['', undefined]);
  await vi.waitFor(() => expect(above()).toContain('twoSending…'));

  const messages = { sofa: [createMessage(1, 'one'), createMessage(2, 'two')] };
  await act(async () => {
    useChat.setState({ connected: true, messages });
    emitMissed('return');
  });
  const reason = 'Could not send the message. Please try again.';
  expect([field().value, alert(), above()]).toEqual(['three', reason, [`two${reason}Send againDiscard`]]);
  await press('Enter');
  expect(sent).toEqual(['one', 'two', 'two', 'three', 'two', 'three']);
});

it('sends no message until it is known whether the previous one has arrived', async () => {
  let respond: (messages: readonly ChannelMessage[]) => void = () => undefined;
  useChat.setState({
    since: () =>
      new Promise(resolve => {
        respond = resolve;
      }),
  });
  await type('one');
  await press('Enter');
  await answer(0, CLOSED);
  await type('two');
  await press('Enter');
  expect([sent, field().value]).toEqual([['one'], '']);
  await act(async () => respond([]));
  expect(sent).toEqual(['one', 'one', 'two']);
});

it.each([
  ['the server has confirmed', [undefined, CLOSED]],
  // A new page doesn't know the older messages yet.
  ['was there before', [AWAY]],
])('does not mistake an older message that %s for a new one with the same text', async (_, outcomes) => {
  onTestFinished(watchArrivals());
  const messages = { sofa: [createMessage(1, 'ok')] };
  useChat.setState({
    since: async () => {
      useChat.setState({ messages });
      return messages.sofa;
    },
  });
  useAuth.setState({ user: { id: 'sam' } as User });
  for (const error of outcomes) {
    await type('ok');
    await press('Enter');
    useChat.setState({ connected: !error });
    await answer(answers.length - 1, error);
  }
  await act(async () => {
    useChat.setState({ connected: true, messages });
    emitMissed('return');
  });
  expect([field().value, getDraft('sofa').outbox]).toEqual(['ok', []]);
});

it('does not send a text while the conversation cannot be loaded, since an older message may have the same text', async () => {
  const { join, loadHistory } = useChat.getState();
  onTestFinished(() => useChat.setState({ join, loadHistory }));
  useChat.setState({ historyComplete: {}, join: async () => undefined, loadHistory: async () => false });
  await type('ok');
  await press('Enter');
  expect([sent, field().value, alert()]).toEqual([[], 'ok', UNREACHABLE_TEXT]);
});

it.each([
  ['a message', 1],
  ['the first message', 3],
])('keeps the unsaved edit when %s is deleted', async (_, otherId) => {
  onTestFinished(watchEdits());
  const message = { id: 2, content: 'tea' } as ChannelMessage;
  const other = { id: otherId, content: 'cake' } as ChannelMessage;
  useChat.setState({ isCurrent: () => true, messages: { sofa: [message, other] } });
  openDraft({ kind: 'channel', id: 'sofa' });
  setEdit('sofa', { messageId: 2, original: 'tea', text: 'tea at five' });
  await act(async () => useChat.setState({ messages: { sofa: [other] } }));
  expect([field().value, alert()]).toEqual(['tea at five', 'The message you were editing was deleted.']);
  expect(getDraft('sofa').edit).toBeNull();
});

it('an edit without text does not appear above the field when its message is deleted', async () => {
  onTestFinished(watchEdits());
  openDraft({ kind: 'channel', id: 'sofa' });
  setEdit('sofa', { messageId: 2, original: 'tea', text: '' });
  writeDraft('sofa', 'cake');
  await act(async () => useChat.setState({ messages: { sofa: [] } }));
  expect([field().value, above()]).toEqual(['cake', []]);
});

it('returns the text of an edit to the field if its message was deleted and is older than the loaded list', async () => {
  const { find } = useChat.getState();
  onTestFinished(() => useChat.setState({ find }));
  const edit = () => Promise.reject(failureOf('That message was deleted.'));
  useChat.setState({ edit, find: async () => null });
  openDraft({ kind: 'channel', id: 'sofa' });
  setEdit('sofa', { messageId: 2, original: 'tea', text: 'tea at five' });
  await act(() => saveEdit(getChannelConversation('sofa')));
  expect([field().value, alert()]).toEqual(['tea at five', 'The message you were editing was deleted.']);
});

it('keeps a separate unsaved edit for each message, until the text of the message changes', async () => {
  onTestFinished(watchEdits());
  const say = (tea: string, cake = 'cake') =>
    act(async () => {
      const messages = [createMessage(2, tea), createMessage(3, cake)];
      useChat.setState({ messages: { sofa: messages } });
    });
  const edited = () => getDraft('sofa').edit?.text;
  const write = (text: string) => {
    const { edit } = getDraft('sofa');
    if (edit) setEdit('sofa', { ...edit, text });
  };
  openDraft({ kind: 'channel', id: 'sofa' });
  await say('tea');
  startEdit('sofa', { id: 2, content: 'tea' });
  await say('tea at five');
  expect(edited()).toBe('tea at five');
  write('tea at six');
  startEdit('sofa', { id: 3, content: 'cake' });
  write('cake, too');
  startEdit('sofa', { id: 2, content: 'tea at five' });
  expect(edited()).toBe('tea at six');

  await say('tea at four', 'no cake');
  const reason =
    "You changed this message somewhere else, so this version wasn't saved. Sending it posts a new message.";
  expect([edited(), above(), field().value]).toEqual([
    'tea at six',
    [`cake, too${reason}Send againDiscard`],
    '',
  ]);
  startEdit('sofa', { id: 3, content: 'no cake' });
  expect(edited()).toBe('no cake');
});

it.each([
  ['closes on reconnect', '', null],
  ['stays open with text added since', ' sharp', 'tea at five sharp'],
])('a saved edit whose response was lost %s', async (_, more, left) => {
  onTestFinished(watchEdits());
  const messages = { sofa: [createMessage(2, 'tea')] };
  useChat.setState({ messages, edit: () => Promise.reject(failureOf(CLOSED)) });
  openDraft({ kind: 'channel', id: 'sofa' });
  const write = (text: string) =>
    setEdit('sofa', { messageId: 2, original: 'tea', ...getDraft('sofa').edit, text, isActive: true });
  write('tea at five');
  await saveEdit(getChannelConversation('sofa'));
  expect(getDraft('sofa').edit).toMatchObject({ text: 'tea at five', error: UNREACHABLE_TEXT });
  if (more) write(`tea at five${more}`);
  await act(async () => useChat.setState({ messages: { sofa: [createMessage(2, 'tea at five')] } }));
  expect([getDraft('sofa').edit?.text ?? null, getDraft('sofa').outbox]).toEqual([left, []]);
});

it.each([
  ['Slowmode is on.', 'Slowmode is on.'],
  [AWAY, 'Not saved. Please try again.'],
])('after a reconnect, an edit that failed with "%s" shows "%s"', async (failure, reason) => {
  onTestFinished(watchArrivals());
  useChat.setState({ edit: () => Promise.reject(failureOf(failure)) });
  openDraft({ kind: 'channel', id: 'sofa' });
  setEdit('sofa', { messageId: 2, original: 'tea', text: 'tea at five' });
  await saveEdit(getChannelConversation('sofa'));
  await act(async () => emitMissed('return'));
  expect(getDraft('sofa').edit?.error).toBe(reason);
});

it('does not keep a copy of an edit if another window changes the message while the edit is being saved', async () => {
  onTestFinished(watchEdits());
  const saves: (() => void)[] = [];
  const edit = () => new Promise<void>(resolve => void saves.push(resolve));
  const receive = (text: string) =>
    act(async () => useChat.setState({ messages: { sofa: [createMessage(2, text)] } }));
  useChat.setState({ edit });
  await receive('tea');
  openDraft({ kind: 'channel', id: 'sofa' });
  startEdit('sofa', { id: 2, content: 'tea' });
  setEdit('sofa', { messageId: 2, original: 'tea', text: 'tea at five' });
  const saved = saveEdit(getChannelConversation('sofa'));
  await receive('tea at four');
  await receive('tea at five');
  saves[0]?.();
  await saved;
  expect([getDraft('sofa').edit, getDraft('sofa').outbox]).toEqual([null, []]);
});

it('keeps an edit when an older version of the message is loaded on reconnect', async () => {
  onTestFinished(watchEdits());
  openDraft({ kind: 'channel', id: 'sofa' });
  const messages = { sofa: [createMessage(2, 'tea')] };
  useChat.setState({ messages, isCurrent: () => false, find: async () => createMessage(2, 'tea at five') });
  setEdit('sofa', { messageId: 2, original: 'tea', text: 'tea at five', isActive: true });
  await act(async () => emitMissed('return'));
  await act(async () => useChat.setState({ messages: { ...messages } }));
  expect(getDraft('sofa').edit?.text).toBe('tea at five');
});

it('sends files one by one, and does not change what is typed and added in the meantime', async () => {
  await choose('one.txt', 'two.txt');
  await type('Look');
  await press('Enter');
  await type('Next');
  await press('Enter');
  await type('Half');
  await choose('three.txt');
  expect(sent).toEqual(['Look + one.txt', 'Next']);

  await answer(0);
  expect(tray()).toEqual(['three.txt']);
  await answer(2);
  expect(sent).toEqual(['Look + one.txt', 'Next', 'two.txt']);
  expect([tray(), field().value]).toEqual([['three.txt'], 'Half']);
});

it('keeps the files that could not be sent, and the text with the first of them', async () => {
  await choose('one.txt', 'two.txt');
  await type('Look');
  await press('Enter');
  await answer(0, '');
  expect([tray(), field().value, alert()]).toEqual([['one.txt', 'two.txt'], 'Look', 'Upload failed.']);

  await press('Enter');
  await answer(1);
  await answer(2, 'Too large.');
  expect([tray(), field().value, alert()]).toEqual([['two.txt'], '', 'Too large.']);

  await act(() => sendRecording(getChannelConversation('sofa'), new File(['la'], 'voice.webm')));
  expect([sent.at(-1), tray(), alert()]).toEqual(['Voice message', ['two.txt'], 'Too large.']);
});

it('sends the text and the other files if one file can no longer be read', async () => {
  vi.mocked(uploadFile).mockImplementation(async file => {
    if (file.name === 'gone.txt') throw new UnreadableFile();
    return { name: file.name, url: file.name, type: '' } as UploadResult;
  });
  await choose('gone.txt', 'here.txt');
  await type('Look');
  await press('Enter');
  await answer(0);
  expect(sent).toEqual(['Look + here.txt']);
  const reason = 'This is a folder, or a file that was moved or changed. Please choose a file again.';
  expect([tray(), field().value, alert()]).toEqual([['gone.txt'], '', reason]);

  await type('Once more');
  await press('Enter');
  expect([sent.length, tray(), field().value, alert()]).toEqual([1, ['gone.txt'], 'Once more', reason]);
});

it('puts the comment of a failed file before the text being typed, and keeps the selection', async () => {
  let fail: (reason: Error) => void = () => undefined;
  vi.mocked(uploadFile).mockReturnValue(new Promise((_, reject) => (fail = reject)));
  await choose('photo.txt');
  await type('Look');
  await press('Enter');
  await type('Who is that?');
  field().focus();
  field().setSelectionRange(4, 6);
  // If the field changed while a character is being composed, the character would appear twice.
  const compose = (step: string) =>
    act(async () => field().dispatchEvent(new Event(`composition${step}`, { bubbles: true })));
  await compose('start');
  await act(async () => fail(failureOf(CLOSED)));
  expect(field().value).toBe('Who is that?');
  await compose('end');
  const { value, selectionStart, selectionEnd } = field();
  expect([value, selectionStart, selectionEnd]).toEqual(['Look\nWho is that?', 9, 11]);
});

/** Sends two files as a reply to one message. Their upload fails while the user is writing a reply to another message. */
async function failWhileReplying(reason: string) {
  let fail: (reason: Error) => void = () => undefined;
  vi.mocked(uploadFile).mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
  const replyToMessage = (id: number) => act(async () => replyInDraft('sofa', { id, authorId: 'maya' }));
  await replyToMessage(1);
  await choose('one.txt', 'two.txt');
  await type('Look');
  await press('Enter');
  await replyToMessage(2);
  await type('Yes');
  await act(async () => fail(failureOf(reason)));
  const row = (text: string) => `${text}${failureOf(reason).message}Send againDiscard`;
  expect([tray(), above(), field().value]).toEqual([[], [row('Look\none.txt'), row('two.txt')], 'Yes']);
  await press('Enter');
}

it('keeps failed files with their comment, and does not send them with a reply to another message', async () => {
  await failWhileReplying('Too large.');
  vi.mocked(uploadFile).mockRejectedValueOnce(failureOf('Still too large.'));
  await click('Send again');
  expect([tray(), above()[0]]).toEqual([[], 'Look\none.txtStill too large.Send againDiscard']);
  await click('Send again');
  expect(sent).toEqual(['Yes', 'Look + one.txt']);
  const answers = getDraft('sofa').outbox.map(({ text, replyTo }) => [text, replyTo?.id]);
  expect(answers.sort()).toEqual([
    ['', undefined],
    ['Look', 1],
    ['Yes', 2],
  ]);
});

it('after the next message, also sends the files that failed while offline, in their order', async () => {
  vi.mocked(uploadFile).mockImplementation(async ({ name }) => {
    await new Promise(resolve => setTimeout(resolve, name === 'one.txt' ? 20 : 0));
    return { name, url: name, type: '' } as UploadResult;
  });
  await failWhileReplying(AWAY);
  await act(() => vi.waitFor(() => expect(sent).toHaveLength(3)));
  expect(sent).toEqual(['Yes', 'Look + one.txt', 'two.txt']);
});

it('completes a mention in the right place after text was inserted before it', async () => {
  let fail: (reason: Error) => void = () => undefined;
  vi.mocked(uploadFile).mockReturnValue(new Promise((_, reject) => (fail = reject)));
  const execCommand = (_name: string, _hasView: boolean, insert: string) => {
    const { value, selectionStart, selectionEnd } = field();
    void type(value.slice(0, selectionStart) + insert + value.slice(selectionEnd));
    return true;
  };
  Object.assign(document, { execCommand });
  await choose('photo.txt');
  await type('Look');
  await press('Enter');
  await type('Who is in, @ev');
  field().focus();
  await act(async () => fail(failureOf(CLOSED)));
  await press('Enter');
  expect(field().value).toBe('Look\nWho is in, @everyone ');
});

it('keeps a photo and its text together if the connection drops while the user is typing the next message', async () => {
  await choose('photo.txt');
  await type('first');
  await press('Enter');
  await type('second');
  await answer(0, CLOSED);
  expect([tray(), field().value, above()]).toEqual([[], 'second', [expect.stringContaining('first')]]);
  await press('Enter');
  expect(sent).toEqual(['first + photo.txt', 'first + photo.txt', 'second']);
});

it('sends the next photo while it is unknown whether another message has arrived', async () => {
  await choose('one.txt', 'two.txt');
  await press('Enter');
  addToOutbox('sofa', { text: 'Look', state: 'unknown' });
  useChat.setState({ since: () => new Promise(() => undefined) });
  await answer(0);
  expect(sent).toEqual(['one.txt', 'two.txt']);
});

it('if the first of two photos is refused, does not send the other one with the next text', async () => {
  await choose('one.txt', 'two.txt');
  await type('Look');
  await press('Enter');
  await type('Yes');
  await answer(0, 'Slowmode is on.');
  await press('Enter');
  expect(sent).toEqual(['Look + one.txt', 'Yes']);
});

it.each([
  ['Slowmode is on.', 'Slowmode is on.'],
  [AWAY, 'Could not send the message. Please try again.'],
])(
  'after a reconnect, a text that failed with "%s" shows "%s" until the user types',
  async (failure, reason) => {
    onTestFinished(watchArrivals());
    await type('first');
    await press('Enter');
    await answer(0, failure);
    expect([field().value, alert()]).toEqual(['first', expect.any(String)]);
    await act(async () => emitMissed('return'));
    expect([field().value, alert()]).toEqual(['first', reason]);
    await type('first of all');
    expect(alert()).toBeUndefined();
  },
);

it.each([
  ['nothing else', []],
  ['another file', ['slow.txt']],
])(
  'does not make a failed text the comment of a photo that was chosen later, while %s uploads',
  async (_, slow) => {
    vi.mocked(uploadFile).mockReturnValue(new Promise(() => undefined));
    await choose(...slow);
    await press('Enter');
    await type('first');
    await press('Enter');
    await choose('photo.txt');
    await answer(0, 'Slowmode is on.');
    expect([tray(), field().value, above()]).toEqual([
      [...slow, 'photo.txt'],
      '',
      [expect.stringContaining('first')],
    ]);
  },
);

it('a file cannot be removed while it uploads, and is not sent if its draft is discarded in the meantime', async () => {
  const uploads: (() => void)[] = [];
  vi.mocked(uploadFile).mockImplementation(async ({ name }) => {
    await new Promise<void>(resolve => void uploads.push(resolve));
    return { name, url: name, type: '' } as UploadResult;
  });
  await choose('one.txt');
  await type('Look');
  await press('Enter');
  const recorded = sendRecording(getChannelConversation('sofa'), new File(['la'], 'voice.webm'));
  await act(async () => uploads[1]?.());
  await answer(0);
  await act(() => recorded);
  expect(document.querySelector('[aria-label=Remove]')).toBeNull();
  // The text can still be copied before it is discarded.
  expect(getUnsentText(getDraft('sofa'))).toBe('Look');

  await act(async () => {
    discardDrafts('sofa');
    uploads[0]?.();
  });
  expect(sent).toEqual(['Voice message']);
  expect([tray(), field().value, alert()]).toEqual([[], '', undefined]);
});

it('shows a voice message that takes long to upload', async () => {
  vi.mocked(uploadFile).mockReturnValue(new Promise(() => undefined));
  act(() => void sendRecording(getChannelConversation('sofa'), new File(['la'], 'voice.webm')));
  await vi.waitFor(() => expect(above()).toEqual(['Voice messageSending…']));
});

it.each([
  [AWAY, 'Could not send the voice message'],
  ['Slowmode is on.', 'Slowmode is on.'],
])('a voice message that failed with "%s" shows: %s', async (failure, reason) => {
  vi.mocked(uploadFile).mockResolvedValue({ name: 'voice', url: 'voice', type: '' } as UploadResult);
  await act(() => sendRecording(getChannelConversation('sofa'), new File(['la'], 'voice.webm')));
  await answer(0, failure);
  expect(alert()).toBe(reason);
});

it.each([
  ['a channel', false, [0, MAX_UPLOAD_BYTES], '1 file(s) exceed the 1 GB limit.'],
  [
    'a direct conversation',
    true,
    [MAX_UPLOAD_BYTES],
    "1 file(s) exceed the 1 GB limit. Empty files can't be sent here.",
  ],
])('shows which files cannot be sent in %s', (_, isStrict, accepted, error) => {
  const files = [0, MAX_UPLOAD_BYTES, MAX_UPLOAD_BYTES + 1].map(size => ({ size }));
  expect(acceptFiles(files, isStrict)).toEqual({ accepted: accepted.map(size => ({ size })), error });
});

it.each([
  ['around it, as in a 3D room', 'body', 'dialog', true],
  ['over it, such as a call that rings', 'aside', 'dialog', false],
  ['over it that asks something', 'aside', 'alertdialog', false],
])(
  'the composer takes the focus when it opens inside a dialog, but not behind one: a dialog %s',
  async (_where, dialog, role, takes) => {
    await act(() => root.unmount());
    document.body.innerHTML = '<aside tabindex="-1"></aside>';
    document.querySelector(dialog)?.setAttribute('role', role);
    document.querySelector('aside')?.focus();
    await open();
    expect(document.activeElement === field()).toBe(takes);
    document.body.removeAttribute('role');
  },
);

it('letters typed on a focused message go to the text field, except the shortcuts of a call', () => {
  const toggleMute = vi.fn();
  useCall.setState({ toggleMute });
  onTestFinished(renderHook(() => useTalkKeys('direct')).unmount);
  document.body.dataset.conversation = '';
  const message = document.body.appendChild(document.createElement('article'));
  onTestFinished(() => {
    delete document.body.dataset.conversation;
    message.remove();
  });
  message.tabIndex = -1;
  message.focus();
  const typeOn = (key: string) => {
    message.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }));
    return document.activeElement === field();
  };
  expect([typeOn('m'), toggleMute.mock.calls.length, typeOn('y')]).toEqual([false, 1, true]);
});
