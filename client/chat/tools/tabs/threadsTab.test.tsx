// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import { channelConversation } from '#core/messages/channelConversation.ts';
import { useChat } from '#core/messages/chat.ts';
import { ThreadsTab } from './ThreadsTab.tsx';

it('offers another try where the messages could not be loaded, as the chat beside it does', async () => {
  vi.useFakeTimers();
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  const loadHistory = vi.fn(async () => false);
  useChat.setState({ messages: {}, loadHistory, join: async () => undefined });
  const page = document.body.appendChild(document.createElement('div'));
  const root = createRoot(page);
  await act(() =>
    root.render(
      <ThreadsTab
        conversation={channelConversation('sofa')}
        name="the-sofa"
        people={new Map()}
        onOpen={vi.fn()}
      />,
    ),
  );
  expect(page.textContent).toBe('Loading…');
  await act(() => vi.runAllTimersAsync());
  expect(page.textContent).toBe('Could not load the messages.Retry');

  loadHistory.mockImplementation(async () => {
    const root = {
      id: 1,
      authorId: 'maya',
      content: 'Who has the ladder?',
      createdAt: '2026-12-30T18:00:00Z',
      replyCount: 2,
    };
    useChat.setState({ messages: { sofa: [root as unknown as ChannelMessage] } });
    return true;
  });
  await act(async () => page.querySelector('button')?.click());
  expect(page.textContent).toContain('Who has the ladder?');
  await act(() => root.unmount());
});
