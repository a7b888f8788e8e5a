// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { channelConversation } from '#core/messages/channelConversation.ts';
import { useNews } from '#core/notifications/news.ts';
import { Failure } from '#core/requests/failure.ts';
import { renderHook } from '#core/testing/renderHook.ts';
import { changeLastingly, useChatNotice } from './lastingChange.ts';

// The conversation counts as not connected throughout, so each press first shows the waiting
// notice.
test('a vote on a cut line says that it waits, and then why it was refused, also to somebody who has left', async () => {
  // Fake timers keep the notice from hiding by itself until `runAllTimers`, so both texts can be
  // read first.
  vi.useFakeTimers();
  const { current: notice, unmount: leave } = renderHook(() => useChatNotice('sofa'));
  // Each call of `run` replaces this, so it rejects the latest attempt.
  let refuse: () => void = () => undefined;
  const run = vi.fn(
    () =>
      new Promise<void>((_, reject) => {
        refuse = () => reject(new Failure('refused', 'That poll is over.'));
      }),
  );
  const vote = { key: 'vote', done: 'counted', otherwise: 'It failed.', run };
  const press = () => act(() => void changeLastingly(channelConversation('sofa'), vote));
  press();
  // The first change is still pending under the same key, so this press is dropped and `run`
  // counts 1 below.
  press();
  expect(notice()).toBe('It will be counted once you are connected again.');
  await act(async () => refuse());
  expect([notice(), run.mock.calls.length]).toEqual(['That poll is over.', 1]);
  act(() => void vi.runAllTimers());
  expect([notice(), useNews.getState().news]).toEqual([undefined, null]);

  press();
  // Unmounting removes the view from `shown`, so the refusal becomes news instead of a notice.
  leave();
  await act(async () => refuse());
  expect(useNews.getState().news).toMatchObject({
    title: 'Changing a message failed',
    text: 'That poll is over.',
  });
  vi.useRealTimers();
});
