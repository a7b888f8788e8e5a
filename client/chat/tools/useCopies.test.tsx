// @vitest-environment happy-dom
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import { wait } from '#core/async.ts';
import { changeTimeouts, intercept } from '#core/testing/page.ts';
import {
  click,
  fill,
  getScreenText,
  openPageForEach,
  render,
  unmount,
  waitForText,
} from '#core/testing/screen.ts';

openPageForEach('maya');

test('sends one request at a time for a list that cannot be loaded, however often the user retries, and none after the list is closed', async () => {
  const { startHub } = await import('#core/hub/chatHub.ts');
  const { SavedTab } = await import('./tabs/SavedTab.tsx');
  await startHub();
  // Each request for the saved messages fails, so the list never stops having a reason to try
  // again.
  const asked = intercept('/api/me/saved', async () => new Response('{}', { status: 500 }));
  // Shortens timeouts from 1,000 to 10,000 ms to 200 ms and leaves the others alone: 5,000 becomes
  // 200, while 600 and 15,000 stay. It has to happen before rendering, so that the list's own
  // timers are covered.
  changeTimeouts(ms => (ms < 1_000 || ms > 10_000 ? ms : 200));
  render(() => <SavedTab channelNames={new Map()} people={new Map()} onJump={() => undefined} />);
  await waitForText('Could not load your saved messages.');
  for (let presses = 0; presses < 5; presses += 1) await click('Retry');
  // Counts the requests that are sent within the given time, leaving out those from before.
  const triesIn = async (ms: number) => {
    const before = asked.mock.calls.length;
    await wait(ms);
    return asked.mock.calls.length - before;
  };
  // With pauses of 200 ms, a single series of tries makes about three requests in 600 ms. Five
  // series side by side, one for each press, would make about fifteen.
  expect(await triesIn(600)).toBeLessThan(5);
  unmount();
  // Lets anything already under way at the moment of closing run out, so that it is not counted
  // below.
  await triesIn(50);
  // Three times the shortened pause, long enough for a leftover timer to show itself.
  expect(await triesIn(600)).toBe(0);
});

test('a failed search keeps the earlier results below its error', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { startHub } = await import('#core/hub/chatHub.ts');
  const { MessageSearchTab } = await import('./tabs/MessageSearchTab.tsx');
  await startHub();
  const soup = { id: 1, content: 'Soup is ready', createdAt: '2026-12-30T18:00:00Z' } as ChannelMessage;
  // One good answer, then failures only, so the second press of the button meets an error with a
  // result already shown.
  vi.spyOn(api, 'searchMessages').mockResolvedValueOnce([soup]).mockRejectedValue(new Error());
  const props = { serverId: 'porch', channelNames: new Map(), people: new Map(), onJump: () => undefined };
  render(() => <MessageSearchTab {...props} />);
  await fill('Search text', 'soup');
  await click('Search');
  await waitForText('1 result');
  await click('Search');
  await waitForText('Search failed. Please try again.');
  await waitForText('Soup is ready');
  // Only screen readers read this text.
  expect(getScreenText()).not.toContain('1 message found');
});

test('a thread that cannot be loaded does not show the replies of another one', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { startHub } = await import('#core/hub/chatHub.ts');
  const { default: ThreadPanel } = await import('./ThreadPanel.tsx');
  await startHub();
  const reply = { id: 2, replyToId: 1, content: 'Soup is ready', createdAt: '2026-12-30T18:00:00Z' };
  // The first thread loads and any later request fails.
  vi.spyOn(api, 'thread')
    .mockResolvedValueOnce([reply as ChannelMessage])
    .mockRejectedValue(new Error());
  // Receives the state setter while rendering. Calling it gives the same panel another root,
  // without mounting it anew.
  let open: (id: number) => void = () => undefined;
  render(() => {
    const [id, setId] = useState(1);
    open = setId;
    return <ThreadPanel channelId="sofa" root={{ id, authorId: 'sam' }} onClose={() => undefined} />;
  });
  await waitForText('Soup is ready');
  // The panel has to replace the reply with the error, although it showed that reply a moment ago.
  open(5);
  await waitForText('Could not load the thread.');
  expect(getScreenText()).not.toContain('Soup is ready');
});
