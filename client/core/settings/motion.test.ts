// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  installBackgroundPause,
  isBackgroundPaused,
  isReducedMotion,
  setMotionPreference,
} from './motion.ts';

/**
 * `motion.ts` calls `matchMedia` while it loads and keeps the result. The stub must therefore
 * exist before the imports run, which `vi.hoisted` ensures. A real `EventTarget` lets the tests
 * send `change` to the listener added there.
 */
const system = vi.hoisted(() => {
  const query = Object.assign(new EventTarget(), { matches: false });
  vi.stubGlobal('matchMedia', () => query);
  return query;
});

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

// The third state is true although the system no longer asks for less motion, because the user's
// own choice wins.
test('reduces motion if the user or the system has chosen that, and follows changes', () => {
  const states: boolean[] = [];
  const systemAsks = (matches: boolean) => {
    system.matches = matches;
    system.dispatchEvent(new Event('change'));
    states.push(isReducedMotion());
  };
  systemAsks(true);
  systemAsks(false);
  setMotionPreference('reduce');
  systemAsks(false);
  expect(document.documentElement.dataset.motion).toBe('reduce');
  setMotionPreference('system');
  expect(document.documentElement.dataset.motion).toBeUndefined();
  expect(states).toEqual([true, false, true]);
});

// Two stretches of 9 seconds don't add up to a pause, since the focus in between clears the timer.
// After a full 10 seconds, only the endless running animation is paused. The one that was already
// paused isn't in the list, so the return of the focus must not start it.
test('pauses only endless animations, after ten seconds in the background', () => {
  const animation = (iterations: number, playState = 'running') => ({
    playState,
    effect: { getComputedTiming: () => ({ iterations }) },
    pause: vi.fn(),
    play: vi.fn(),
  });
  const [endless, single, stopped] = [animation(Infinity), animation(1), animation(Infinity, 'paused')];
  Object.assign(document, { getAnimations: () => [endless, single, stopped] });
  installBackgroundPause();

  window.dispatchEvent(new Event('blur'));
  vi.advanceTimersByTime(9000);
  window.dispatchEvent(new Event('focus'));
  vi.advanceTimersByTime(9000);
  expect(isBackgroundPaused()).toBe(false);

  window.dispatchEvent(new Event('blur'));
  vi.advanceTimersByTime(10_000);
  expect(isBackgroundPaused()).toBe(true);
  window.dispatchEvent(new Event('focus'));
  expect(isBackgroundPaused()).toBe(false);
  expect(
    [endless, single, stopped].map(({ pause, play }) => [pause, play].map(f => f.mock.calls.length)),
  ).toEqual([
    [1, 1],
    [0, 0],
    [0, 0],
  ]);
});
