// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { wait } from '#core/async.ts';
import { delayEvents } from '#core/testing/hubEvents.ts';
import { addOtherPerson, changeTimeouts, delayRequests, intercept } from '#core/testing/page.ts';
import { fill, openPageForEach, render, unmount, waitForText } from '#core/testing/screen.ts';

const server = openPageForEach('maya');

/** Makes lists taller than their visible part, so that they can scroll to the end. */
function addListHeight(): void {
  // The test DOM does no layout, so without these values the sizes would be 0 and the list would
  // have nothing to scroll.
  vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(600);
  vi.spyOn(HTMLElement.prototype, 'scrollHeight', 'get').mockReturnValue(4_000);
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(function (this: HTMLElement) {
    // Puts the messages far above the top edge of the list, as if it were scrolled down.
    return new DOMRect(0, this.matches('[data-mid]') ? -2_000 : 0);
  });
}

/** Prepares a channel with an old message from Sam that Maya has already read. */
async function prepareChannel() {
  const sam = await addOtherPerson(server(), 'sam');
  const { api } = await import('#core/requests/api.ts');
  const { useChat } = await import('#core/messages/chat.ts');
  const { ChannelChat } = await import('./ChannelChat.tsx');
  const currentUser = await api.me();
  const [place] = await api.servers();
  const channel = (await api.serverChannels(place?.id ?? '')).find(({ type }) => type === 'Text');
  if (!channel) throw new Error('There is no channel.');
  const { id } = channel;
  // Goes through Sam's own connection, so it still works while the events of the page's connection
  // are held back.
  const sendMessage = (text: string) => sam.hub.invoke('SendMessage', id, text, null, null);
  async function sendMessages() {
    for (let number = 1; number <= 30; number += 1) await sendMessage(`Line ${number}.`);
  }
  await sendMessage('Read long ago.');
  // Marks everything up to the newest message as read. Whatever a test sends after this is unread.
  await api.markChannelRead(id, (await api.history(id)).at(-1)?.id ?? 0);
  addListHeight();
  return {
    id,
    sendMessage,
    chat: useChat.getState,
    sendMessages,
    /** Sends messages while the connection is dead, which the page hasn't noticed yet. */
    async missMessages() {
      const { getHub } = await import('#core/hub/chatHub.ts');
      // Must come before the messages are sent, or the page would receive them at once.
      delayEvents(getHub());
      await sendMessages();
    },
    wake() {
      // The clock has to jump before the focus event, so that the page finds a minute gone when it
      // reacts.
      vi.setSystemTime(Date.now() + 60_000);
      window.dispatchEvent(new Event('focus'));
    },
    open() {
      useChat.getState().setActiveChannel(id);
      render(() => <ChannelChat channel={channel} currentUser={currentUser} usersById={new Map()} />);
    },
    /**
     * Waits until the page has loaded. Otherwise its first request would contain some of the next messages, and
     * they would count as read.
     */
    async settle() {
      await vi.waitFor(() => expect(useChat.getState().ready).toBe(true));
      await useChat.getState().join(id);
      await vi.waitFor(() => expect(useChat.getState().isCurrent(id)).toBe(true));
    },
    async expectUnread(count = 30) {
      await waitForText('NEW');
      const rows = [...document.querySelectorAll('[data-mid]')].map(({ textContent }) => textContent);
      expect(rows.find(text => text.startsWith('NEW'))).toContain('Line 1.');
      // Leaves time for the page to mark messages as read by mistake, which the counts below would
      // reveal.
      await wait(100);
      // The page and the server must agree, since a wrong read mark could show in either.
      expect([useChat.getState().unread[id], (await api.getUnread()).channels[id]]).toEqual([count, count]);
    },
  };
}

test('a new page does not mark messages as read until it knows which are unread, and opens at the first unread one', async () => {
  const { chat, sendMessages, open, expectUnread } = await prepareChannel();
  await sendMessages();

  // Set up before the chat starts, so that its first request for the unread counts is held back.
  const counts = delayRequests('/api/me/unread');
  chat().start();
  open();
  await waitForText('Line 30.');
  // Proves that the page has asked for the counts and is still without them while the list opens.
  await vi.waitFor(() => expect(counts.sent).toHaveBeenCalled());
  // Long enough for the list to open.
  await wait(100);
  counts.release();
  await expectUnread();
});

test('a channel that loads late opens at the first unread message, even if someone has written in the meantime', async () => {
  const { id, chat, sendMessage, sendMessages, open, expectUnread } = await prepareChannel();
  // These are sent before the chat starts, so the page can get them only by loading the history.
  await sendMessages();
  chat().start();
  await vi.waitFor(() => expect(chat().isCounted).toBe(true));
  let isLost = true;
  // The flag is read again on each request: the history fails with status 502 until `isLost` is
  // cleared, then loads normally.
  intercept(`/api/channels/${id}/messages`, async send =>
    isLost ? new Response('', { status: 502 }) : send(),
  );
  const { MISSED_AFTER_MS } = await import('./list/MessageList.tsx');
  // Shortens this one timeout to 200 ms and leaves the others as they are.
  changeTimeouts(ms => (ms === MISSED_AFTER_MS ? 200 : ms));
  open();
  await wait(100);
  // The history is still failing, so this message reaches the page before the 30 older unread
  // ones.
  await sendMessage('Who is there?');
  await waitForText('Who is there?');
  // Longer than the shortened timeout of 200 ms, so it runs out before the history can load.
  await wait(300);
  isLost = false;
  window.dispatchEvent(new Event('online'));
  // The 30 lines and `Who is there?` make 31.
  await expectUnread(31);
});

test.each([
  ['a channel that is opened', true],
  ['a channel that stayed open', false],
])(
  'after the device wakes up, %s shows the first missed message, even if the dead connection was not noticed yet',
  async (_what, isLeft) => {
    const { chat, open, expectUnread, settle, missMessages, wake } = await prepareChannel();
    chat().start();
    open();
    await waitForText('Read long ago.');
    await settle();
    // In this case the channel is neither shown nor active while the messages are missed. It is
    // opened again only after the wake-up.
    if (isLeft) {
      unmount();
      chat().setActiveChannel(null);
    }

    await missMessages();
    wake();
    if (isLeft) open();
    await expectUnread();
  },
);

test('messages read on another device while this one slept are not marked as new', async () => {
  const { id, chat, open, settle, missMessages, wake } = await prepareChannel();
  const { api } = await import('#core/requests/api.ts');
  chat().start();
  open();
  await waitForText('Read long ago.');
  await settle();
  await missMessages();
  // Stands for the other device: the request goes straight to the server while the page's events
  // are held back.
  await api.markChannelRead(id, (await api.history(id)).at(-1)?.id ?? 0);
  wake();
  await waitForText('Line 30.');
  // The missing marker proves something only once the counts are known and the page has had time
  // to draw it.
  await vi.waitFor(() => expect(chat().isCounted).toBe(true));
  await wait(100);
  expect(document.body.textContent).not.toContain('NEW');
});

test('after the device wakes up, a message read on the phone is no longer new, but later ones are', async () => {
  const { id, chat, sendMessage, open, expectUnread, settle, missMessages, wake } = await prepareChannel();
  const { api } = await import('#core/requests/api.ts');
  chat().start();
  open();
  await waitForText('Read long ago.');
  await settle();
  // The list stays on the page, but without an active channel the next message is not read on
  // arrival, so the marker appears.
  chat().setActiveChannel(null);
  await sendMessage('Read before the night.');
  await waitForText('NEW');
  await api.markChannelRead(id, (await api.history(id)).at(-1)?.id ?? 0);
  await missMessages();
  wake();
  chat().setActiveChannel(id);
  await waitForText('Line 30.');
  await expectUnread();
});

test('messages missed while the device slept stay unread after it sleeps again', async () => {
  const { id, chat, sendMessage, open, expectUnread, settle, missMessages, wake } = await prepareChannel();
  chat().start();
  open();
  await waitForText('Read long ago.');
  await settle();
  const { getHub, PING_TIMEOUT_MS } = await import('#core/hub/chatHub.ts');
  await missMessages();
  // Keeps the missed messages from loading until after the second wake-up.
  const history = delayRequests(`/api/channels/${id}/messages`);
  // Detects the dead connection sooner.
  changeTimeouts(ms => (ms === PING_TIMEOUT_MS ? 200 : ms));
  // Remembered in order to recognise the connection that replaces it.
  const dead = getHub().connectionId;
  wake();
  // The id must be neither the old one nor null, which it is while there is no connection.
  await vi.waitFor(() => {
    expect([dead, null]).not.toContain(getHub().connectionId);
    expect([chat().connected, chat().isCounted]).toEqual([true, true]);
  });
  // Arrives over the new connection while the 30 missed messages are still absent from the page.
  await sendMessage('Who is there?');
  await waitForText('Who is there?');
  // The second sleep ends before the history has arrived. This must not turn the missed messages
  // into read ones.
  wake();
  history.release();
  await expectUnread(31);
});

test('missed messages do not push away a message that the user has started to edit', async () => {
  const { id, chat, open, settle, missMessages, wake } = await prepareChannel();
  const { startEdit } = await import('./drafts/openEdits.ts');
  chat().start();
  open();
  await settle();
  await chat().send(id, 'My own words.');
  await waitForText('My own words.');
  await missMessages();
  const history = delayRequests(`/api/channels/${id}/messages`);
  wake();
  // The history is held back, so the user's own message is still the last one that the page knows.
  const own = chat().messages[id]?.at(-1);
  if (own) startEdit(id, own);
  const list = document.querySelector('[aria-label^="Messages in"]');
  await wait(50);
  // Measured once the editor has had time to open, but before the missed messages are added.
  const before = list?.scrollTop;
  history.release();
  await waitForText('Line 30.');
  await vi.waitFor(() => expect(chat().isCounted).toBe(true));
  await wait(100);
  // The editor must still be open, and the 30 added messages must not have scrolled the list.
  expect([document.querySelector('[data-mid] textarea') !== null, list?.scrollTop]).toEqual([true, before]);
});

test('when a message is deleted elsewhere while the user edits it, their text moves to the composer', async () => {
  const { id, chat, open, settle } = await prepareChannel();
  const { startEdit } = await import('./drafts/openEdits.ts');
  chat().start();
  open();
  await settle();
  await chat().send(id, 'Soup?');
  await waitForText('Soup?');
  const own = chat().messages[id]?.at(-1);
  if (!own) throw new Error('There is no message.');
  startEdit(id, own);
  // The change is typed but not saved, so it exists only in the editor when the message goes.
  await fill('Edit message', 'Soup and bread?');
  await chat().remove(id, own.id);
  await waitForText('The message you were editing was deleted.');
  // Expects the unsaved words, not the `Soup?` that was sent. With the editor gone, the first
  // `textarea` is the composer.
  expect(document.querySelector('textarea')?.value).toBe('Soup and bread?');
});
