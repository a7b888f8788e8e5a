// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import type { Channel } from '#contract/places/servers.ts';
import { intercept } from '#core/testing/page.ts';
import {
  choose,
  click,
  fill,
  getScreenText,
  openPageForEach,
  render,
  unmount,
  waitForText,
} from '#core/testing/screen.ts';
import { createColumn } from './tableRules.ts';

openPageForEach('maya');

let channel: Channel;
// Gives each test a new channel on a new server, so a table set up in one test doesn't show up in
// the next.
beforeEach(async () => {
  const { api } = await import('#core/requests/api.ts');
  channel = await api.createChannel((await api.createServer('Porch', '#3f8f6a')).id, 'books', 'Text');
});

/**
 * Turns the channel into an empty table with room for nine entries, hence the text `0 / 9 entries`
 * in the tests. Reads the revision first, because the configuration is sent together with the
 * revision it is based on.
 */
async function becomeTable(): Promise<void> {
  const { api } = await import('#core/requests/api.ts');
  const { revision } = await api.channelTable(channel.id);
  const columns = [createColumn('Author')];
  await api.configureChannelTable(channel.id, { enabled: true, revision, maxRows: 9, columns });
}

test('a chat shows no error while its type cannot be loaded, and becomes a table once the type has loaded', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { startHub } = await import('#core/hub/chatHub.ts');
  const { useChat } = await import('#core/messages/chat.ts');
  const { ChannelView } = await import('./ChannelView.tsx');
  const currentUser = await api.me();
  await startHub();
  await useChat.getState().send(channel.id, 'Any good books?');
  // Fails only the request for the table, so the messages still load.
  const line = intercept(`/api/channels/${channel.id}/table/`, async () => new Response('', { status: 500 }));
  render(() => <ChannelView channel={channel} currentUser={currentUser} usersById={new Map()} />);
  await waitForText('Any good books?');
  // Wait until the request has failed.
  await vi.waitFor(() => expect(getScreenText()).not.toContain('Loading channel'));
  // The channel has a message, so it is probably a chat and the error stays hidden. An empty
  // channel would show it here.
  expect(getScreenText()).not.toContain('Retry');

  // Lets the requests through again. The test clicks nothing after this, so the view has to notice
  // the table by itself.
  line.mockImplementation(send => send());
  await becomeTable();
  await waitForText('0 / 9 entries');
});

test('a channel that turns out to be a table is marked as read, even after a jump to a message in it', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { useChat } = await import('#core/messages/chat.ts');
  const { ChannelView } = await import('./ChannelView.tsx');
  const currentUser = await api.me();
  await becomeTable();
  const { setActiveChannel, setJumpTarget } = useChat.getState();
  useChat.setState({ unread: { [channel.id]: 1 } });
  // The jump target is set before the view appears, so it is already pending when the channel
  // becomes active and its type is still loading.
  setJumpTarget({ channelId: channel.id, messageId: 1 });
  render(() => <ChannelView channel={channel} currentUser={currentUser} usersById={new Map()} />);
  setActiveChannel(channel.id);
  await waitForText('0 / 9 entries');
  await vi.waitFor(() => expect(useChat.getState().unread[channel.id]).toBe(0));
});

test('the name of a new column is selected, so that typing replaces it', async () => {
  const { default: ChannelTypeDialog } = await import('./type/ChannelTypeDialog.tsx');
  render(() => <ChannelTypeDialog channel={channel} onClose={unmount} />);
  await choose('Channel type', 'Table');
  // The leading space is part of the button's text, which follows an icon.
  await click(' Add column');
  // A new column's name field takes the focus when it appears, so the active element is that
  // input. A selection from 0 to the full length means that the next key replaces the whole name.
  const { value, selectionStart, selectionEnd } = document.activeElement as HTMLInputElement;
  expect([value, selectionStart, selectionEnd]).toEqual(['New column', 0, value.length]);
});

test('scrolls to a new entry only once, even if a search hides and shows it again', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { ChannelView } = await import('./ChannelView.tsx');
  const currentUser = await api.me();
  await becomeTable();
  // Spies on the prototype, because the element of the new entry doesn't exist yet.
  const scroll = vi.spyOn(Element.prototype, 'scrollIntoView');
  render(() => <ChannelView channel={channel} currentUser={currentUser} usersById={new Map()} />);
  await click(' Add entry');
  await fill('Author', 'Ursula');
  await click('Save entry');
  await vi.waitFor(() => expect(scroll).toHaveBeenCalledOnce());
  // No entry contains this name, so the new row disappears, and clearing the search brings it
  // back. If scrolling depended only on the row appearing, the last check would count two calls.
  await fill('Search entries', 'Octavia');
  await waitForText('No matching entries.');
  await fill('Search entries', '');
  await waitForText('Ursula');
  expect(scroll).toHaveBeenCalledOnce();
});
