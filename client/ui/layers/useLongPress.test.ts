// @vitest-environment happy-dom
import type { PointerEvent } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { renderHook } from '#core/testing/renderHook.ts';
import { useLongPress } from './useLongPress.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * The handlers read only these three fields. `clientY` stays at 5, so the distance moved is
 * exactly the horizontal drift.
 */
const at = (clientX: number, pointerType = 'touch') => ({ clientX, clientY: 5, pointerType }) as PointerEvent;

// Only a distance above 10 cancels the press, so 10 still counts and 11 doesn't.
it.each([
  ['held long enough', 500, 0, 'touch', true],
  ['let go early', 450, 0, 'touch', false],
  ['drifting', 500, 11, 'touch', false],
  ['trembling', 500, 10, 'touch', true],
  ['of the mouse', 500, 0, 'mouse', false],
])('a press %s (%i ms, moved %i px, %s) is a long press: %s', (_, ms, drift, pointerType, expected) => {
  const onPress = vi.fn();
  const press = renderHook(() => useLongPress(onPress)).current();
  press.handlers?.onPointerDown(at(20, pointerType));
  press.handlers?.onPointerMove(at(20 + drift, pointerType));
  vi.advanceTimersByTime(ms);
  press.handlers?.onPointerUp();
  // If lifting the finger hadn't cleared the timer, a press of 450 ms would fire here, 50 ms
  // later.
  vi.advanceTimersByTime(1_000);

  expect(onPress).toHaveBeenCalledTimes(expected ? 1 : 0);
  // The callback gets the point where the press began: after a drift of 10, x is still 20.
  if (expected) expect(onPress.mock.calls[0]?.slice(0, 2)).toEqual([20, 5]);
  // `fired` returns true only once, because only the click after the long press must be ignored.
  expect([press.fired(), press.fired()]).toEqual([expected, false]);
});
