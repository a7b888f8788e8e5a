// @vitest-environment happy-dom
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import { getScreenText, openPageForEach, render, waitForText } from '#core/testing/screen.ts';

openPageForEach('maya');

test('a thread that cannot be loaded does not show the replies of another one', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { default: ThreadPanel } = await import('./ThreadPanel.tsx');
  const reply = { id: 2, replyToId: 1, content: 'Soup is ready', createdAt: '2026-12-30T18:00:00Z' };
  // Only the first thread can be loaded. Each request after it fails.
  vi.spyOn(api, 'thread')
    .mockResolvedValueOnce([reply as ChannelMessage])
    .mockRejectedValue(new Error());
  // Replaced during rendering by the state setter, so that the test can change the root of a panel
  // that stays mounted. A newly mounted panel would have no earlier replies to show by mistake.
  let open: (id: number) => void = () => undefined;
  render(() => {
    const [id, setId] = useState(1);
    open = setId;
    return <ThreadPanel channelId="sofa" root={{ id, authorId: 'sam' }} onClose={() => undefined} />;
  });
  await waitForText('Soup is ready');
  // Thread 5 fails to load while the reply of thread 1 is still on the screen.
  open(5);
  await waitForText('Could not load the thread.');
  expect(getScreenText()).not.toContain('Soup is ready');
});
