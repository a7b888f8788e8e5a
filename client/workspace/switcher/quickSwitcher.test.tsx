// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { DirectConversation } from '#contract/chat/direct.ts';
import { useGameDetails } from '#core/games/gameDetails.ts';
import { conversations } from '#core/messages/conversations.ts';
import { useSocial } from '#core/messages/social.ts';
import { registerScreens } from '#core/navigation/screens.ts';
import { useWatchTarget } from '#core/navigation/watchTarget.ts';
import { render, unmount, waitForText } from '#core/testing/screen.ts';
import { QuickSwitcher } from './QuickSwitcher.tsx';

// Sam is at the top when the switcher opens. The new data would put Theo first, with 3 unread
// messages and the first place in the list. Enter must still open Sam, because the counts are read
// once and the order is held.
test('the Enter key opens the highlighted conversation, even if messages arrive in the meantime', async () => {
  registerScreens({ home: () => null } as unknown as Parameters<typeof registerScreens>[0]);
  const selectConvo = vi.fn(async () => undefined);
  // The names double as ids, so the unread counts and the expected call can use them. Only the
  // fields that the switcher reads are filled in.
  const [sam, noor, theo] = ['Sam', 'Noor', 'Theo'].map(
    name => ({ id: name, user: { id: name, displayName: name } }) as unknown as DirectConversation,
  ) as [DirectConversation, DirectConversation, DirectConversation];
  useSocial.setState({ selectConvo });
  conversations.replace([sam, noor]);
  render(() => <QuickSwitcher onClose={unmount} />);
  await waitForText('Noor');

  // Set after the first render, when the switcher has already taken its counts.
  useSocial.setState({ unread: { Theo: 3, Noor: 1 } });
  conversations.replace([theo, noor, sam]);
  await waitForText('Theo');
  useGameDetails.getState().open('Soup Simulator');
  useWatchTarget.getState().open({ type: 'list', token: 'soup' });
  // The event has to bubble, because React listens at the root of the tree and not at the input.
  document
    .querySelector('input')
    ?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }));
  expect(selectConvo).toHaveBeenCalledExactlyOnceWith('Sam');
  // The game and the collection have closed, so that nothing covers the conversation.
  expect([useGameDetails.getState().game, useWatchTarget.getState().target]).toEqual([null, null]);
});
