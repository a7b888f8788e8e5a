// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import { useToastMessage } from '#core/notifications/toastMessage.ts';
import { Failure } from '#core/requests/failure.ts';
import { renderHook } from '#core/testing/renderHook.ts';
import { runMessageAction, useChatNotice } from './chatNotices.ts';

// Fails the same action three times: with a text of its own, with an empty text, where `errorText`
// takes its place, and after the view has unmounted, where the failure becomes a toast.
test('shows why a vote failed, even after the user has left', async () => {
  vi.useFakeTimers();
  const { current: notice, unmount: leave } = renderHook(() => useChatNotice('sofa'));
  let fail: (failure: Failure) => void = () => undefined;
  const run = vi.fn(
    () =>
      new Promise<void>((_, reject) => {
        fail = reject;
      }),
  );
  // Looks up `fail` when called, because each run replaces it with the reject function of its own
  // promise.
  const refuse = () => fail(new Failure('refused', 'That poll is over.'));
  const vote = { key: 'vote', errorText: 'Could not save your vote.', run };
  const press = () => act(() => void runMessageAction(getChannelConversation('sofa'), vote));
  press();
  // The first run is still pending, so this press is ignored and the count below stays at 1.
  press();
  await act(async () => refuse());
  expect([notice(), run.mock.calls.length]).toEqual(['That poll is over.', 1]);
  // Runs the delayed hiding, which empties the notices.
  act(() => void vi.runAllTimers());
  expect([notice(), useToastMessage.getState().message]).toEqual([undefined, null]);

  press();
  await act(async () => fail(new Failure('unknown', '')));
  expect(notice()).toBe('Could not save your vote.');
  act(() => void vi.runAllTimers());

  press();
  leave();
  await act(async () => refuse());
  expect(useToastMessage.getState().message).toMatchObject({
    title: 'Could not save your vote.',
    text: 'That poll is over.',
  });
  vi.useRealTimers();
});
