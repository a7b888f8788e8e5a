// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type ChatHub, emitHubUp, getHub } from '../hub/chatHub.ts';
import { startAwayTracker } from './awayTracker.ts';

const MINUTE = 60_000;

let invoke: ReturnType<typeof vi.spyOn>;
let state: ChatHub['state'];
let uninstall: () => void;

beforeEach(() => {
  vi.useFakeTimers();
  state = 'Connected';
  vi.spyOn(getHub(), 'state', 'get').mockImplementation(() => state);
  invoke = vi.spyOn(getHub(), 'invoke').mockResolvedValue(undefined);
  uninstall = startAwayTracker();
});
afterEach(() => {
  window.dispatchEvent(new Event('focus'));
  uninstall();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const happens = (type: string) => window.dispatchEvent(new Event(type));
/** What the server was told since the last look. */
function told(): unknown[] {
  const calls = invoke.mock.calls.map(([, away]: unknown[]) => away);
  invoke.mockClear();
  return calls;
}

test('five minutes without a touch make the user away, until the next one', () => {
  vi.advanceTimersByTime(4 * MINUTE);
  happens('keydown');
  vi.advanceTimersByTime(5 * MINUTE - 1);
  expect(told()).toEqual([]);
  vi.advanceTimersByTime(1);
  expect(told()).toEqual([true]);
  vi.advanceTimersByTime(20 * MINUTE);
  happens('mousemove');
  happens('mousemove');
  expect(told()).toEqual([false]);
});

test('going to another program makes the user away at once', () => {
  happens('blur');
  happens('focus');
  expect(told()).toEqual([true, false]);
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  document.dispatchEvent(new Event('visibilitychange'));
  hidden.mockReturnValue(false);
  document.dispatchEvent(new Event('visibilitychange'));
  expect(told()).toEqual([true, false]);
});

test('a new connection is told again that the user is away', () => {
  state = 'Reconnecting';
  happens('blur');
  expect(told()).toEqual([]);
  state = 'Connected';
  emitHubUp();
  expect(told()).toEqual([true]);
  happens('focus');
  emitHubUp();
  expect(told()).toEqual([false]);
});

test('after the end nothing is told', () => {
  happens('blur');
  happens('focus');
  expect(told()).toEqual([true, false]);
  uninstall();
  happens('blur');
  vi.advanceTimersByTime(10 * MINUTE);
  expect(told()).toEqual([]);
});
