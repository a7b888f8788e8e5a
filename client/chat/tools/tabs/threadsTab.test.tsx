// @vitest-environment happy-dom
import { it, vi } from 'vitest';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import { useChat } from '#core/messages/chat.ts';
import { click, render, unmount, waitForText } from '#core/testing/screen.ts';
import { ThreadsTab } from './ThreadsTab.tsx';

/**
 * Has replies, so the tab counts it as a thread. The second test sets the count to 0 to get an
 * ordinary message.
 */
const ladder = {
  id: 1,
  authorId: 'maya',
  content: 'Who has the ladder?',
  createdAt: '2026-12-30T18:00:00Z',
  replyCount: 2,
} as unknown as ChannelMessage;

const showThreads = () => {
  const conversation = getChannelConversation('sofa');
  render(() => (
    <ThreadsTab conversation={conversation} name="the-sofa" people={new Map()} onOpen={() => undefined} />
  ));
};

it('offers a retry if the messages could not be loaded, as the chat beside it does', async () => {
  // Answering false, not rejecting, is how the history reports that it could not be loaded.
  const loadHistory = vi.fn(async () => false);
  // Without an entry for the channel there are no messages to show, so the tab starts with its
  // loader.
  useChat.setState({ messages: {}, loadHistory, join: async () => undefined });
  showThreads();
  await waitForText('Could not load the messages.');

  // The message is put into the store before the answer, because the tab reads messages from there
  // and not from the result of loading.
  loadHistory.mockImplementation(async () => {
    useChat.setState({ messages: { sofa: [ladder] } });
    return true;
  });
  await click('Retry');
  await waitForText('Who has the ladder?');
  unmount();
});

it('does not claim that a channel has no threads while older messages are not loaded', async () => {
  // One message is loaded and it has no replies. The list of threads is empty, but the hint must
  // name the one message it looked at.
  useChat.setState({ messages: { sofa: [{ ...ladder, replyCount: 0 }] } });
  showThreads();
  await waitForText('No threads in the newest 1 message of #the-sofa yet. Open a message’s ⋯ menu');
  unmount();
});
