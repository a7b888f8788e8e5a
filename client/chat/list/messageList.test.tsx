// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import type { ChannelMessage } from '#contract/talk/messages.ts';
import { channelConversation } from '#core/messages/channelConversation.ts';
import { useChat } from '#core/messages/chat.ts';
import { lookOfChannel } from '../ChannelChat.tsx';
import { ConversationContext } from '../conversationContext.ts';
import { MessageBody } from '../message/MessageBody.tsx';
import { MessageList } from './MessageList.tsx';

vi.mock('../message/MessageBody.tsx', { spy: true });

const said = (id: number) =>
  ({
    id,
    channelId: 'sofa',
    authorId: 'maya',
    authorDisplayName: 'Maya',
    content: `Line ${id}`,
    createdAt: '2026-12-30T18:00:00Z',
    replyToId: null,
    forwardedFromName: null,
    reactions: [],
  }) as unknown as ChannelMessage;

it('renders one row for a new message, and a quiet line for one that cannot be drawn', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  const first = Array.from({ length: 50 }, (_, index) => said(index + 1)).with(2, {
    ...said(3),
    createdAt: 'never',
  });
  useChat.setState({
    messages: { sofa: first },
    loadHistory: async () => true,
    join: async () => undefined,
  });
  const nextFrame = () => act(() => new Promise(requestAnimationFrame));

  const root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(() =>
    root.render(
      <ConversationContext
        value={{
          conversation: channelConversation('sofa'),
          look: lookOfChannel({ name: 'the-sofa', backgroundUrl: null }),
        }}
      >
        <MessageList
          ref={null}
          people={new Map()}
          reader={{ id: 'sam', userName: 'sam', displayName: 'Sam' }}
          editingId={null}
          actions={{ reply: vi.fn(), edit: vi.fn(), jumpTo: vi.fn(), remove: vi.fn() }}
          onFollow={vi.fn()}
        />
      </ConversationContext>,
    ),
  );
  await nextFrame();
  expect(document.querySelectorAll('article')).toHaveLength(50);

  expect(document.querySelector('[data-mid="3"]')?.textContent).toBe('This message cannot be shown.');

  vi.mocked(MessageBody).mockClear();
  useChat.setState({ messages: { sofa: [...first, said(51)] } });
  await nextFrame();
  expect(document.querySelectorAll('article')).toHaveLength(51);
  expect(MessageBody).toHaveBeenCalledTimes(1);
  act(() => root.unmount());
});
