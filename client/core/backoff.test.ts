// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createBackoff } from './backoff.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** How long a pause lasts, with what happens in its first second. */
async function lengthOf(pause: Promise<void>, happens: () => void = () => undefined): Promise<number> {
  const beganAt = Date.now();
  const ended = pause.then(() => Date.now() - beganAt);
  await vi.advanceTimersByTimeAsync(1_000);
  happens();
  await vi.advanceTimersByTimeAsync(20_000);
  return ended;
}

test('each pause is longer than the last, up to 15 s, until something has worked', async () => {
  const tries = createBackoff(4_000);
  const lengths = [];
  for (let pause = 0; pause < 6; pause += 1) lengths.push(await lengthOf(tries.pause()));
  expect(lengths).toEqual([4_000, 6_000, 9_000, 13_500, 15_000, 15_000]);
  tries.reset();
  expect(await lengthOf(tries.pause())).toBe(4_000);
});

test.each([
  ['a press', () => document.body.click()],
  ['the return of the network', () => window.dispatchEvent(new Event('online'))],
  ['waking', () => window.dispatchEvent(new Event('quorvel:native-wake'))],
])('%s ends a pause early, yet nothing is tried twice within 3 s', async (_, happens) => {
  expect(await lengthOf(createBackoff(15_000).pause(), happens)).toBe(3_000);
});

test('after a try that took long, hope is followed at once', async () => {
  const tries = createBackoff(10_000);
  await lengthOf(tries.pause());
  // The try hangs for as long as the clock has gone on since.
  expect(await lengthOf(tries.pause(), () => document.body.click())).toBe(1_000);
});
