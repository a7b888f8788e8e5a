// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { channelConversation } from '#core/messages/channelConversation.ts';
import { Failure } from '#core/requests/failure.ts';
import { changeLastingly, useChatNotice } from './lastingChange.ts';

test('a vote on a cut line says that it waits, and then why it was refused', async () => {
  vi.useFakeTimers();
  const notice = () => useChatNotice.getState().sofa;
  const refuse = vi.fn(async () => {
    expect(notice()).toBe('It will be counted once you are connected again.');
    throw new Failure('refused', 'That poll is over.');
  });
  const vote = { key: 'vote', done: 'counted', otherwise: 'It failed.', run: refuse };
  const presses = [1, 2].map(() => changeLastingly(channelConversation('sofa'), vote));
  await Promise.all(presses);
  expect([notice(), refuse.mock.calls.length]).toEqual(['That poll is over.', 1]);
  vi.runAllTimers();
  expect(notice()).toBeUndefined();
  vi.useRealTimers();
});
