// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest';
import type { User } from '#contract/people/session.ts';
import { wait } from '#core/async.ts';
import { addOtherPerson, delayRequests, intercept } from '#core/testing/page.ts';
import { click, getScreenText, openPageForEach, render, waitForText } from '#core/testing/screen.ts';

/**
 * Holds a function, not the server itself. A test calls server() when it needs to add another
 * person.
 */
const server = openPageForEach('maya');

// Three situations follow each other on one page: text left in a channel that is now a table, a
// file without text in the same channel, and text left for someone who has been blocked. The order
// matters, because each Discard clears the notice before the next part fills a draft again.
test('unsent text and files can be copied after a channel became a table or the other person was blocked', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { blocks } = await import('#core/people/blocks.ts');
  const { getDirectConversation } = await import('#core/messages/directConversation.ts');
  const { ConversationContext } = await import('../conversationContext.ts');
  const { getChannelAppearance } = await import('../ChannelChat.tsx');
  const { ChannelView } = await import('../channelTable/ChannelView.tsx');
  const drafts = await import('../drafts/drafts.ts');
  const { addToDraft, writeDraft } = await import('../drafts/field.ts');
  const { createPendingFile } = await import('../drafts/tray.ts');
  const { addToOutbox, moveToOutbox } = await import('../drafts/outbox.ts');
  const { DmComposer } = await import('./DmComposer.tsx');
  // Replaces the real clipboard and records the calls of all three parts. toHaveBeenCalledWith
  // accepts a match among any earlier calls, so each part has to copy a different text for its
  // assertion to prove something.
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  const currentUser: User = await api.me();
  const channel = await api.createChannel((await api.createServer('Attic', '#ff8552')).id, 'menu', 'Text');
  // Spreading the current settings keeps the fields that aren't overridden here. The channel is
  // already a table before the view is rendered below.
  await api.configureChannelTable(channel.id, {
    ...(await api.channelTable(channel.id)),
    enabled: true,
    columns: [{ id: 'dish', name: 'Dish', type: 'text', options: [] }],
  });
  drafts.openDraft({ kind: 'channel', id: channel.id });
  // Puts a refused message straight into the outbox, without a request. Together with the draft
  // below it makes 'Who cooks?\nI do': the refused message first, then the text of the field,
  // joined by a line break.
  addToOutbox(channel.id, { text: 'Who cooks?', state: 'refused', error: 'No.' });
  writeDraft(channel.id, 'I do');
  // The picture in a thread is still being uploaded.
  drafts.openDraft({ kind: 'channel', id: channel.id }, 'thread 7');
  const picture = createPendingFile(new File(['soup'], 'soup.png'));
  addToDraft('thread 7', picture);
  // The file now waits in the outbox of 'thread 7', a draft with a key of its own, although it was
  // opened for the same channel.
  moveToOutbox('thread 7', [picture]);
  render(() => <ChannelView channel={channel} currentUser={currentUser} usersById={new Map()} />);
  await waitForText('Who cooks?\nI do');
  await click('Copy what you wrote');
  expect(writeText).toHaveBeenCalledWith('Who cooks?\nI do');
  await click('Discard');
  // The screen changes some time after the click, so the assertion is repeated until it stops
  // throwing.
  await vi.waitFor(() => expect(getScreenText()).not.toContain('Who cooks?'));
  // Discard has to empty both sources, the outbox entry and the text in the field.
  expect(drafts.getUnsentText(drafts.getDraft(channel.id))).toBe('');
  // Discarding in the channel must not reach into its threads, so the one pending picture is still
  // there.
  expect(drafts.getUnsentFiles(drafts.getDraft('thread 7'))).toHaveLength(1);

  // A GIF has no text, and is copied as a link.
  const attachment = { url: 'https://gifs.example/soup.gif', name: 'Soup', type: 'image/gif', size: 0 };
  addToOutbox(channel.id, { attachment, state: 'refused' });
  // Waits for the new notice to show the picture, so that the next click lands on its button.
  await vi.waitFor(() => expect(document.querySelector('img[alt="Soup"]')).not.toBeNull());
  await click('Copy what you wrote');
  expect(writeText).toHaveBeenCalledWith(attachment.url);
  await click('Discard');
  await vi.waitFor(() => expect(getScreenText()).not.toContain('This was never sent'));

  const { id, user } = await api.openDm((await addOtherPerson(server(), 'sam')).id);
  const conversation = getDirectConversation(id);
  drafts.openDraft(conversation);
  writeDraft(id, 'Sorry');
  // Writes the blocked person directly into the store, so no request to block is made.
  blocks.store.setState({ data: [user] });
  // The context needs an appearance as well as a conversation. One made for channels is enough
  // here, since the assertions only look at the notice and the copied text.
  const open = { conversation, appearance: getChannelAppearance({ name: '', backgroundUrl: null }) };
  const people = new Map([[user.id, user]]);
  render(() => (
    <ConversationContext value={open}>
      <DmComposer ref={null} people={people} onSend={() => undefined} />
    </ConversationContext>
  ));
  await waitForText('You blocked sam');
  await click('Copy what you wrote');
  expect(writeText).toHaveBeenCalledWith('Sorry');
});

/** A new channel, with functions to open it and to send a message. */
async function addMenu() {
  const { api } = await import('#core/requests/api.ts');
  const { useChat } = await import('#core/messages/chat.ts');
  const { getChannelConversation } = await import('#core/messages/channelConversation.ts');
  const { ChannelView } = await import('../channelTable/ChannelView.tsx');
  const { writeDraft } = await import('../drafts/field.ts');
  const { sendDraft } = await import('../drafts/sendDraft.ts');
  // What start() returns is registered as the cleanup, so the chat store started here is stopped
  // when the test ends.
  onTestFinished(useChat.getState().start());
  const currentUser: User = await api.me();
  const channel = await api.createChannel((await api.createServer('Attic', '#ff8552')).id, 'menu', 'Text');
  return {
    api,
    id: channel.id,
    async open() {
      render(() => <ChannelView channel={channel} currentUser={currentUser} usersById={new Map()} />);
      // Both callers hold back the answer about the channel's type before they open it, so this
      // text has to appear without that answer.
      await waitForText('This is the start of #menu.');
    },
    sendMessage(text: string) {
      // The text has to be in the draft first, because sendDraft is only told which conversation
      // to send from. Its promise is returned, so that a test can act while the message is still
      // on its way.
      writeDraft(channel.id, text);
      return sendDraft(getChannelConversation(channel.id));
    },
  };
}

test('returns a message to the user if the channel turns out to be a table', async () => {
  const { api, id, open, sendMessage } = await addMenu();
  const columns = [{ id: 'dish', name: 'Dish', type: 'text', options: [] }] as const;
  await api.configureChannelTable(id, { ...(await api.channelTable(id)), enabled: true, columns });
  // Set up after the table has been configured, so that the requests of the setup itself aren't
  // held back.
  const answer = delayRequests(`/api/channels/${id}/table/`);
  await open();
  // Not awaited yet, because the answer that decides what becomes of the message is only released
  // on the next line.
  const sent = sendMessage('Who cooks?');
  answer.release();
  await sent;
  await waitForText('Who cooks?This was never sent.');
  // The message was given back before it reached the server's history, not sent and then removed.
  expect(await api.history(id)).toEqual([]);
});

test('messages arrive in order even if a later response about the type of the channel overtakes the first', async () => {
  const { getDraft } = await import('../drafts/drafts.ts');
  const { api, id, open, sendMessage } = await addMenu();
  const path = `/api/channels/${id}/table/`;
  const { release } = delayRequests(path);
  // Only the first request for the type is a second late. Later ones use the default and go
  // straight through, so the second answer can overtake the first.
  intercept(path, send => send()).mockImplementationOnce(send => wait(1_000).then(send));
  await open();
  const one = sendMessage('One');
  // Makes sure that 'One' is already under way while the type is unknown. Without this, the answer
  // could come first and the test would no longer cover the overtaking.
  await vi.waitFor(() => expect(getDraft(id).outbox[0]?.state).toBe('sending'));
  release();
  // This event makes the page request the channel's type again.
  window.dispatchEvent(new Event('focus'));
  await vi.waitFor(() => expect(getScreenText()).not.toContain('Loading channel...'));
  // 'Two' is sent when the type is known, while 'One' may still depend on the late answer. Both
  // must be finished before the history is read.
  await Promise.all([one, sendMessage('Two')]);
  expect((await api.history(id)).map(({ content }) => content)).toEqual(['One', 'Two']);
});
