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
/** Returns what was sent to the server since the last call. */
function takeSent(): unknown[] {
  const calls = invoke.mock.calls.map(([, away]: unknown[]) => away);
  invoke.mockClear();
  return calls;
}

test('marks the user as away after five minutes without input, until the next input', () => {
  vi.advanceTimersByTime(4 * MINUTE);
  happens('keydown');
  vi.advanceTimersByTime(5 * MINUTE - 1);
  expect(takeSent()).toEqual([]);
  vi.advanceTimersByTime(1);
  expect(takeSent()).toEqual([true]);
  vi.advanceTimersByTime(20 * MINUTE);
  happens('mousemove');
  happens('mousemove');
  expect(takeSent()).toEqual([false]);
});

test('marks the user as away immediately when they switch to another program', () => {
  happens('blur');
  happens('focus');
  expect(takeSent()).toEqual([true, false]);
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  document.dispatchEvent(new Event('visibilitychange'));
  hidden.mockReturnValue(false);
  document.dispatchEvent(new Event('visibilitychange'));
  expect(takeSent()).toEqual([true, false]);
});

test('on reconnect, reports a user who is away, but not one who is active', () => {
  state = 'Reconnecting';
  happens('blur');
  expect(takeSent()).toEqual([]);
  state = 'Connected';
  emitHubUp();
  expect(takeSent()).toEqual([true]);
  happens('focus');
  emitHubUp();
  expect(takeSent()).toEqual([false]);
});

test('sends nothing after being stopped', () => {
  happens('blur');
  happens('focus');
  expect(takeSent()).toEqual([true, false]);
  uninstall();
  happens('blur');
  vi.advanceTimersByTime(10 * MINUTE);
  expect(takeSent()).toEqual([]);
});
