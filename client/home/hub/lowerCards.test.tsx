// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { DirectConversation } from '#contract/chat/direct.ts';
import { openPageForEach, render, waitForText } from '#core/testing/screen.ts';

openPageForEach('maya');

// Checks that the passing of time alone refreshes the text: nothing in the conversation changes
// between the two expectations.
test('updates how long ago the last message was sent while Home stays open', async () => {
  const { conversations } = await import('#core/messages/conversations.ts');
  const { default: LowerCards } = await import('./LowerCards.tsx');
  const user = { id: 'sam', userName: 'sam', displayName: 'Sam' } as DirectConversation['user'];
  const soup = { id: '1', user, lastMessage: 'Soup?', lastAt: new Date().toISOString(), backgroundUrl: null };
  conversations.store.setState({ data: [soup] });
  // Fakes just these two, so `setTimeout` and promises keep running for the waiting helpers.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval'] });
  const news = { data: undefined, error: '', reload: async () => undefined };
  render(() => <LowerCards news={news as never} stats={undefined} streak={1} />);
  await waitForText('Soup?now');
  // The component may start its timer a moment after the text has appeared.
  await vi.waitFor(() => expect(vi.getTimerCount()).toBeGreaterThan(0));
  // Moving the clock by 8 × 3,600,000 ms, which is 8 hours, fires no timers by itself. The next
  // line does that, letting an interval of up to 30 seconds tick and read the new time.
  vi.setSystemTime(Date.now() + 8 * 3_600_000);
  vi.advanceTimersByTime(30_000);
  await waitForText('Soup?8h');
});
