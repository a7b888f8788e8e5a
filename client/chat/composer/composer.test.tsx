// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import type { UploadResult } from '#contract/chat/media.ts';
import type { ChannelMessage, OutgoingAttachment } from '#contract/chat/messages.ts';
import type { User } from '#contract/people/session.ts';
import type { Channel } from '#contract/places/servers.ts';
import { emitHubUp } from '#core/hub/chatHub.ts';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import { useChat } from '#core/messages/chat.ts';
import { useToastMessage } from '#core/notifications/toastMessage.ts';
import { createId } from '#core/records/createId.ts';
import { Failure, UNREACHABLE_TEXT, UnreadableFile } from '#core/requests/failure.ts';
import { uploadFile } from '#core/requests/upload.ts';
import { useServerLists } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';
import { getChannelAppearance } from '../ChannelChat.tsx';
import { ConversationContext } from '../conversationContext.ts';
import { sendRecording, sendSeparately } from '../drafts/sendDraft.ts';
import { acceptFiles, MAX_UPLOAD_BYTES } from '../drafts/tray.ts';
import { Composer } from './Composer.tsx';

// The module is mocked as a whole; `beforeEach` or the test itself decides how `uploadFile` ends.
vi.mock('#core/requests/upload.ts');
vi.mock('../picker/MediaPicker.tsx', () => ({
  default: ({ onMedia }: { onMedia(media: OutgoingAttachment): void }) => (
    <button type="button" onClick={() => onMedia({ url: '', name: 'soup.gif', type: 'image/gif', size: 0 })}>
      Soup
    </button>
  ),
}));

/** Each test has a channel of its own, because unanswered messages hold up the next ones. */
let sofa = 'sofa';
/** The server's responses to sent messages. Each test decides when they come. */
let answers: { readonly resolve: () => void; readonly reject: (reason: Error) => void }[];
/** The sent messages, as "text + file". */
let sent: string[];
let root: Root;

// Fills the stores anew, then opens the composer, which needs the channel and the mocks from its
// first render. `answers` and `sent` grow together with each call of `send`, so `answer(1)`
// settles the message at `sent[1]`.
beforeEach(async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  sofa = createId();
  answers = [];
  sent = [];
  useServerLists.setState({ byServer: { porch: { channels: [{ id: sofa, name: 'the-sofa' } as Channel] } } });
  useChat.setState({
    connected: true,
    messages: {},
    historyComplete: { [sofa]: true },
    // Gives the messages in the store with a greater id. If only message 1 is there, asking for
    // those after 1 yields an empty list.
    since: async (id, messageId) => (useChat.getState().messages[id] ?? []).filter(one => one.id > messageId),
    notifyTyping: async () => undefined,
    send: (_, text, file) => {
      sent.push([text, file?.name].filter(Boolean).join(' + '));
      return new Promise((resolve, reject) => void answers.push({ resolve, reject }));
    },
  });
  // Uploads succeed at once, with the file's name as URL. Tests that need a slow or failing upload
  // override this, and the next `beforeEach` sets it again.
  vi.mocked(uploadFile).mockImplementation(
    async ({ name }) => ({ name, url: name, type: '' }) as UploadResult,
  );
  await open();
});
// The helpers search the whole document and would otherwise find the field of an earlier test.
afterEach(() => act(() => root.unmount()));

/**
 * A test may call this again after `root.unmount()`, which is like coming back to the channel: the
 * stores and `sofa` stay, and only the state of the components is new.
 */
async function open() {
  root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(() =>
    root.render(
      <ConversationContext
        value={{
          conversation: getChannelConversation(sofa),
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
/**
 * Reads the names from the captions. A file that doesn't end in `.txt` gives undefined in its
 * place.
 */
const tray = () =>
  [...document.querySelectorAll('.attachment')].map(item => item.textContent?.match(/\w+\.txt/)?.[0]);

const type = (text: string) =>
  act(() => {
    // Use the prototype's setter, because React replaces the field's own setter and would not notice the change.
    Object.getOwnPropertyDescriptor(HTMLTextAreaElement.prototype, 'value')?.set?.call(field(), text);
    // The event has to bubble, because React listens at the root container and not at the field.
    field().dispatchEvent(new Event('input', { bubbles: true }));
  });
const press = (key: string, more = {}) =>
  act(async () => {
    // `cancelable` lets a handler's `preventDefault` take effect, as with a real key.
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
/**
 * Sorts an error text into three kinds of failure: `CLOSED` leaves open whether the message
 * arrived, `AWAY` means that it never left, and anything else is a refusal in the server's words.
 */
const failureOf = (words: string) => {
  if (words === CLOSED) return new Failure('unknown', UNREACHABLE_TEXT);
  return words === AWAY ? new Failure('unsent', UNREACHABLE_TEXT) : new Failure('refused', words);
};
const answer = (index: number, error?: string) =>
  act(async () => {
    // Compared with undefined and not by truth, because an empty text is a refusal without words
    // and has to reject too.
    if (error !== undefined) answers[index]?.reject(failureOf(error));
    else answers[index]?.resolve();
  });
const paste = (files: readonly File[], types: readonly string[]) =>
  act(() => {
    const clipboardData = { files, types };
    field().dispatchEvent(Object.assign(new Event('paste', { bubbles: true }), { clipboardData }));
  });
/**
 * Adds files by pasting them, with 'Files' as the only type, so that nothing looks like copied
 * text.
 */
const choose = (...names: string[]) =>
  paste(
    names.map(name => new File(['text'], name)),
    ['Files'],
  );

it('does not attach the picture that spreadsheets add to a copied text', async () => {
  const picture = new File(['cells'], 'image.png', { type: 'image/png' });
  await paste([picture], ['text/plain', 'text/html', 'Files']);
  expect(document.querySelector('.attachment')).toBeNull();
  // Only 'text/plain' is gone compared with the first paste, so it is the plain text, not the
  // HTML, that keeps the picture out.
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
  // Shift+Enter must not send, so `sent` is still empty here. The plain Enter after it sends the
  // text without its outer spaces.
  await press('Enter', { shiftKey: true });
  expect(sent).toEqual([]);
  await press('Enter');
  expect(sent).toEqual(['Good evening']);
  expect(field().value).toBe('');
});

it('posts a GIF while a file is being uploaded, and without the unfinished text', async () => {
  // This upload never ends, so the file is under way for the whole test and the GIF has to get
  // past it.
  vi.mocked(uploadFile).mockReturnValue(new Promise(() => undefined));
  await choose('photo.txt');
  await press('Enter');
  await type('Half a word');
  await act(async () => document.querySelector<HTMLElement>('[aria-label^=Emoji]')?.click());
  // The picker may not be there right after the click, so this polls until its button appears.
  // `act` lets React render in between.
  await vi.waitFor(() => act(async () => expect(document.body.textContent).toContain('Soup')));
  await click('Soup');
  expect([sent, field().value]).toEqual([['soup.gif'], 'Half a word']);
});

it('a refused text returns to the field with those after it, before the text being typed', async () => {
  for (const text of ['first', 'second']) {
    await type(text);
    await press('Enter');
  }
  await type('third');
  await answer(0, 'Slowmode is on.');
  // Only 'first' reached `send`, as 'second' was waiting for its answer. The refusal brings both
  // back in the order they were written, each on a line of its own.
  expect([sent, field().value, alert()]).toEqual([['first'], 'first\nsecond\nthird', 'Slowmode is on.']);
  await type('all at once');
  expect(alert()).toBeUndefined();
  await press('Enter');
  expect(sent).toEqual(['first', 'all at once']);
});

it('keeps refused texts, unfinished ones and files while another channel is open', async () => {
  await type('left behind');
  await press('Enter');
  // The refusal arrives while no composer is mounted, so a toast has to report it, and text and
  // error have to outlast the component.
  await act(() => root.unmount());
  await answer(0, 'The server is away.');
  expect(useToastMessage.getState().message?.title).toBe('Could not send your message to #the-sofa.');
  await open();
  expect([field().value, alert()]).toEqual(['left behind', 'The server is away.']);
  // A message that doesn't come from the field clears the old error too. Its answer has index 1,
  // after 'left behind' at 0.
  await act(async () => void sendSeparately(getChannelConversation(sofa), { text: '👋' }));
  expect(alert()).toBeUndefined();
  await answer(1);

  await type('half a thou');
  await choose('notes.txt');
  await act(() => root.unmount());
  await open();
  expect([field().value, tray(), alert()]).toEqual(['half a thou', ['notes.txt'], undefined]);
});

it('messages written while offline are shown above the field, and sent in order after the reconnect', async () => {
  for (const text of ['one', 'two']) {
    await type(text);
    await press('Enter');
  }
  await answer(0, AWAY);
  // Slow texts appear only after 1.5 seconds, so the check may take up to 3 seconds of real time.
  await vi.waitFor(() => expect(above()).toEqual(['oneSending…', 'twoSending…']), 3_000);
  await act(async () => emitHubUp());
  // The failed try had index 0, so the second try of 'one' is 1 and 'two' is 2. That is why `sent`
  // lists 'one' twice.
  await answer(1);
  await answer(2);
  expect([sent, above(), field().value]).toEqual([['one', 'one', 'two'], [], '']);
});

it('after a lost response, sends the next message only once it is known whether the first has arrived', async () => {
  useAuth.setState({ user: { id: 'sam' } as User });
  let respond: (messages: readonly ChannelMessage[]) => void = () => undefined;
  // The request for newer messages stays open until `respond` is called, which gives the test time
  // to see that 'two' is held back.
  useChat.setState({ since: () => new Promise(resolve => (respond = resolve)) });
  for (const text of ['one', 'two']) {
    await type(text);
    await press('Enter');
  }
  await answer(0, CLOSED);
  expect(sent).toEqual(['one']);
  // Finding 'one' among the newer messages settles the first send without another try, and 'two'
  // may go.
  await act(async () => respond([createMessage(1, 'one')]));
  expect(sent).toEqual(['one', 'two']);
});

it('does not mistake an older message for a new one with the same text', async () => {
  useAuth.setState({ user: { id: 'sam' } as User });
  // This 'ok' is there before the new one is sent. Nothing newer is found after the lost response,
  // so the new text counts as not arrived and returns to the field.
  useChat.setState({ messages: { [sofa]: [createMessage(1, 'ok')] } });
  await type('ok');
  await press('Enter');
  await answer(0, CLOSED);
  expect(field().value).toBe('ok');
});

it('sends files one by one, and does not change what is typed and added in the meantime', async () => {
  await choose('one.txt', 'two.txt');
  await type('Look');
  await press('Enter');
  await type('Next');
  await press('Enter');
  await type('Half');
  await choose('three.txt');
  // Two files and a text make two messages, with the text on the first. 'Next' has to wait for
  // both.
  expect(sent).toEqual(['Look + one.txt']);
  await answer(0);
  // 'one.txt' leaves the tray with its answer, and 'two.txt' stays until it has its own.
  // 'three.txt' belongs to the draft still being written.
  expect([sent.at(-1), tray()]).toEqual(['two.txt', ['two.txt', 'three.txt']]);
  await answer(1);
  expect([sent.at(-1), tray(), field().value]).toEqual(['Next', ['three.txt'], 'Half']);
});

it('keeps the files that could not be sent, and the text with the first of them', async () => {
  await choose('one.txt', 'two.txt');
  await type('Look');
  await press('Enter');
  // The refusal has no words, so the alert shows 'Upload failed.' instead.
  await answer(0, '');
  expect([tray(), field().value, alert()]).toEqual([['one.txt', 'two.txt'], 'Look', 'Upload failed.']);

  await press('Enter');
  // Index 0 was the failed try. Now 'Look' arrives with 'one.txt' at index 1, so the refusal at
  // index 2 brings back 'two.txt' alone, and the field stays empty.
  await answer(1);
  await answer(2, 'Too large.');
  expect([tray(), field().value, alert()]).toEqual([['two.txt'], '', 'Too large.']);
});

it('keeps the text and all files if one file can no longer be read', async () => {
  vi.mocked(uploadFile).mockRejectedValue(new UnreadableFile());
  await choose('gone.txt', 'here.txt');
  await type('Look');
  await press('Enter');
  const reason = 'This is a folder, or a file that was moved or changed. Please choose a file again.';
  expect([sent, tray(), field().value, alert()]).toEqual([[], ['gone.txt', 'here.txt'], 'Look', reason]);
});

it('puts the comment of a failed file before the text being typed, and keeps the selection', async () => {
  let fail: (reason: Error) => void = () => undefined;
  vi.mocked(uploadFile).mockReturnValue(new Promise((_, reject) => (fail = reject)));
  await choose('photo.txt');
  await type('Look');
  await press('Enter');
  await type('Who is that?');
  field().focus();
  // 'Look' and a line break will put five characters before this selection, so 4 to 6 has to
  // become 9 to 11.
  field().setSelectionRange(4, 6);
  // If the field changed while a character is being composed, the character would appear twice.
  const compose = (step: string) =>
    act(async () => field().dispatchEvent(new Event(`composition${step}`, { bubbles: true })));
  await compose('start');
  // The upload fails in the middle of a composition. The field keeps its value until the
  // composition ends, and only then gets the comment.
  await act(async () => fail(failureOf(CLOSED)));
  expect(field().value).toBe('Who is that?');
  await compose('end');
  const { value, selectionStart, selectionEnd } = field();
  expect([value, selectionStart, selectionEnd]).toEqual(['Look\nWho is that?', 9, 11]);
});

it('completes a mention in the right place after text was inserted before it', async () => {
  let fail: (reason: Error) => void = () => undefined;
  vi.mocked(uploadFile).mockReturnValue(new Promise((_, reject) => (fail = reject)));
  // Replaces the selection with the inserted text, as the browser's own command does. It goes
  // through `type` so that React notices the change.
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

it('a voice message that could not be sent stays in the tray', async () => {
  await act(async () => void sendRecording(getChannelConversation(sofa), new File(['la'], 'voice.webm')));
  await answer(0, 'Slowmode is on.');
  // The alert has its own words here instead of the server's, and the caption says 'Voice message'
  // although the file is called 'voice.webm'.
  expect(alert()).toBe('Could not send the voice message');
  expect(document.querySelector('.attachment')?.textContent).toContain('Voice message');
});

// A file of exactly the limit is accepted, and one byte more is not. An empty file passes in a
// channel but not in strict mode, which adds a second sentence to the error.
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

// As a dialog, the body contains the composer, while the `aside` stands next to it. Only in the
// first case may the field take the focus.
it.each([
  ['around it, as in a 3D room', 'body', 'dialog', true],
  ['over it, such as a call that rings', 'aside', 'dialog', false],
  ['over it that asks something', 'aside', 'alertdialog', false],
])(
  'the composer takes the focus when it opens inside a dialog, but not behind one: a dialog %s',
  async (_where, dialog, role, takes) => {
    // The composer from `beforeEach` has to be unmounted before its container is thrown away with
    // the rest of the body.
    await act(() => root.unmount());
    document.body.innerHTML = '<aside tabindex="-1"></aside>';
    document.querySelector(dialog)?.setAttribute('role', role);
    // The focus is on the `aside` before the composer opens, so the outcome shows whether the
    // field took it away.
    document.querySelector('aside')?.focus();
    await open();
    expect(document.activeElement === field()).toBe(takes);
    // The body outlives the test, and later tests would otherwise run inside a dialog.
    document.body.removeAttribute('role');
  },
);

it('letters typed on a focused message go to the text field', () => {
  document.body.dataset.conversation = '';
  const message = document.body.appendChild(document.createElement('article'));
  // Runs even if the expectation fails, so neither the attribute nor the message is left for later
  // tests.
  onTestFinished(() => {
    delete document.body.dataset.conversation;
    message.remove();
  });
  // An `article` can take the focus only with a tab index; -1 keeps it out of the tab order.
  message.tabIndex = -1;
  message.focus();
  message.dispatchEvent(new KeyboardEvent('keydown', { key: 'm', bubbles: true, cancelable: true }));
  expect(document.activeElement).toBe(field());
});
