// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { useChat } from '#core/messages/chat.ts';
import { renderHook } from '#core/testing/renderHook.ts';
import { useIsConnectionLost } from './useIsConnectionLost.ts';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('a connection lost while the page was hidden is only shown if it stays lost once the page is visible', () => {
  vi.useFakeTimers();
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  const notice = renderHook(useIsConnectionLost);
  const pass = (ms: number) => act(() => vi.advanceTimersByTime(ms));
  // Counts as lost because ready is already true; before the first connection, the hook would stay
  // false.
  act(() => useChat.setState({ ready: true, connected: false }));
  pass(60_000);

  hidden.mockReturnValue(false);
  // The changed mock alone goes unnoticed: the hook reads document.hidden again when this event
  // arrives.
  act(() => void document.dispatchEvent(new Event('visibilitychange')));
  // The delay of 2.5 seconds starts when the page becomes visible, so 2 seconds are too short and
  // 3 are enough.
  pass(2_000);
  expect(notice.current()).toBe(false);
  pass(1_000);
  expect(notice.current()).toBe(true);
  notice.unmount();
});
