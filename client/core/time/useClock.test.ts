// @vitest-environment happy-dom
import { act } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { renderHook } from '#core/testing/renderHook.ts';
import { useClock, useToday } from './useClock.ts';

test('shows the current time when the user returns in the morning', () => {
  vi.useFakeTimers({ now: new Date(2027, 0, 1, 22) });
  onTestFinished(() => void vi.useRealTimers());
  const page = renderHook(() => [useToday(), useClock().getTime()]);
  const morning = new Date(2027, 0, 2, 8);
  vi.setSystemTime(morning);
  // Setting the system time runs no timers, so only this event can bring the update. `act` makes
  // React apply it before the values are read.
  act(() => void document.dispatchEvent(new Event('visibilitychange')));
  // `useToday` gives the midnight before, `useClock` the exact time.
  expect(page.current()).toEqual([new Date(2027, 0, 2).getTime(), morning.getTime()]);
  page.unmount();
});
