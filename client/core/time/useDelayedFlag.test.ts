// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { renderHook } from '#core/testing/renderHook.ts';
import { useDelayedFlag } from './useDelayedFlag.ts';

afterEach(() => {
  vi.useRealTimers();
});

test('ignores an interruption that is shorter than the delay', () => {
  vi.useFakeTimers();
  // The hook's callback reads this variable at each render, so a change takes effect with the next
  // `rerender`.
  let reconnecting = true;
  const notice = renderHook(() => useDelayedFlag(reconnecting, 2500));
  const pass = (ms: number) => act(() => vi.advanceTimersByTime(ms));
  pass(2000);
  reconnecting = false;
  notice.rerender();
  // 3000 ms have now passed since the start. A timer that wasn't cleared would have fired at 2500.
  pass(1000);
  expect(notice.current()).toBe(false);

  reconnecting = true;
  notice.rerender();
  // The wait starts again from zero, so this is 1 ms short.
  pass(2499);
  expect(notice.current()).toBe(false);
  pass(1);
  expect(notice.current()).toBe(true);
  reconnecting = false;
  notice.rerender();
  expect(notice.current()).toBe(false);
});
