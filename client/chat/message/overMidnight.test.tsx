// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished, test, vi } from 'vitest';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import type { Message } from '#core/messages/conversation.ts';
import { getChannelAppearance } from '../ChannelChat.tsx';
import { ConversationContext } from '../conversationContext.ts';
import { CallMessage } from '../direct/CallMessage.tsx';
import { JoinMessage } from './JoinMessage.tsx';

// Tells React that `act` is supported here. Without this flag, React logs warnings.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

const SOFA = {
  conversation: getChannelConversation('sofa'),
  appearance: getChannelAppearance({ name: 'the-sofa', backgroundUrl: null }),
};

test('updates the day of calls and joins on a page that stays open overnight', async () => {
  // Built from local parts, so this is 22:00 on 1 January in whatever time zone the test runs.
  const evening = new Date(2027, 0, 1, 22);
  // The clock must be set before the first render, which is expected to show `Today`.
  vi.useFakeTimers({ now: evening });
  onTestFinished(() => void vi.useRealTimers());
  const page = document.body.appendChild(document.createElement('div'));
  const root = createRoot(page);
  onTestFinished(() => act(() => root.unmount()));
  const message = { id: 1, content: 'Noor', createdAt: evening.toISOString() } as Message;
  await act(async () =>
    root.render(
      <ConversationContext value={SOFA}>
        <CallMessage message={message} />
        <JoinMessage message={message} />
      </ConversationContext>,
    ),
  );
  // Keeps only the first word of each time, which is the day.
  const days = () => [...page.querySelectorAll('time')].map(time => time.textContent.split(' ')[0]);
  expect(days()).toEqual(['Today', 'Today']);
  // Only ten hours pass, but the calendar day changes. Setting the clock fires no timers, so the
  // event below has to prompt the update.
  vi.setSystemTime(new Date(2027, 0, 2, 8));
  act(() => void document.dispatchEvent(new Event('visibilitychange')));
  expect(days()).toEqual(['Yesterday', 'Yesterday']);
});
