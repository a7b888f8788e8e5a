/*
 * Tests the timing helpers of `async.ts`: which response counts, which calls share a run, in what
 * order steps run and when a timeout rejects. A fake clock replaces the timers before each test,
 * so whatever depends on `wait` stays pending until the test advances the time. Such tests
 * therefore start their promises, move the clock, and await the results last.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createLatestCheck, createQueue, debounce, singleFlight, wait, withTimeout } from './async.ts';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

const soon = async (value: string) => {
  await wait(10);
  return value;
};

test('accepts only the newest of several responses', () => {
  const start = createLatestCheck();
  const [first, second] = [start(), start()];
  expect([first(), second()]).toEqual([false, true]);
});

test('calls share a running attempt, and the next call after a failure tries again', async () => {
  const run = vi
    .fn()
    .mockRejectedValueOnce(new Error('no'))
    .mockImplementation(() => soon('yes'));
  const ask = singleFlight(run);
  expect(await Promise.allSettled([ask(), ask()])).toMatchObject([
    { status: 'rejected' },
    { status: 'rejected' },
  ]);
  const both = Promise.all([ask(), ask()]);
  await vi.advanceTimersByTimeAsync(10);
  expect(await both).toEqual(['yes', 'yes']);
  // Four calls, two runs: one for the pair that failed, one for the pair that succeeded.
  expect(run).toHaveBeenCalledTimes(2);
});

test('queued steps never overlap, and a failed step does not stop the next', async () => {
  const log: string[] = [];
  const enqueue = createQueue();
  const step = (name: string) => async () => {
    log.push(`${name} begins`);
    await wait(10);
    log.push(`${name} ends`);
    if (name === 'a') throw new Error('no');
  };
  // Collected before the clock moves, so that the rejection of `a` is already handled when it
  // happens. Two steps of 10 ms in a row need the 20 ms below.
  const steps = Promise.allSettled([enqueue(step('a')), enqueue(step('b'))]);
  await vi.advanceTimersByTimeAsync(20);
  expect((await steps).map(({ status }) => status)).toEqual(['rejected', 'fulfilled']);
  expect(log).toEqual(['a begins', 'a ends', 'b begins', 'b ends']);
});

test('a debounced call runs once, with the last arguments, unless it is cancelled', () => {
  const run = vi.fn();
  const call = debounce(run, 100);
  call('a');
  vi.advanceTimersByTime(99);
  // Restarts the pause at 99 ms, so the run comes at 199 ms.
  call('b');
  vi.advanceTimersByTime(100);
  call('c');
  call.cancel();
  vi.advanceTimersByTime(100);
  expect(run.mock.calls).toEqual([['b']]);
});

test('rejects if a response takes too long', async () => {
  const outcomes = Promise.allSettled([withTimeout(20, soon('in time')), withTimeout(5, soon('late'))]);
  await vi.advanceTimersByTimeAsync(20);
  expect(await outcomes).toMatchObject([{ value: 'in time' }, { status: 'rejected' }]);
});

test('accepts a response that arrived while the page was busy', async () => {
  vi.useRealTimers();
  const { port1, port2 } = new MessageChannel();
  const reported = new Promise<unknown>(resolve => {
    port1.onmessage = ({ data }) => resolve(data);
  });
  const outcome = withTimeout(20, reported);
  port2.postMessage('here');
  // Blocks the thread for 200 ms. The timer due at 20 ms then runs about 180 ms late, beyond
  // `CATCH_UP_MS`, so `startTimeout` waits another 100 ms, in which the message is handled.
  for (const busyUntil = performance.now() + 200; performance.now() < busyUntil; );
  expect(await outcome).toBe('here');
  port1.close();
});
