// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createBackoff } from './backoff.ts';

// `lengthOf` reads `Date.now()` and moves timers by hand, so both the clock and the timers have to
// be fake.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Returns how long a pause lasts if `happens` is called after one second. */
async function lengthOf(pause: Promise<void>, happens: () => void = () => undefined): Promise<number> {
  const startedAt = Date.now();
  // The end time is read in `then`, at the moment the pause ends. Read after the last advance, it
  // would be 21 s for every pause.
  const ended = pause.then(() => Date.now() - startedAt);
  await vi.advanceTimersByTimeAsync(1_000);
  happens();
  await vi.advanceTimersByTimeAsync(20_000);
  return ended;
}

test('each pause is longer than the last, up to 15 s, until a try has worked', async () => {
  const tries = createBackoff(4_000);
  const lengths = [];
  // Each pause is 1.5 times the last: 9,000 gives 13,500, which would give 20,250 but is cut to
  // 15,000.
  for (let pause = 0; pause < 6; pause += 1) lengths.push(await lengthOf(tries.pause()));
  expect(lengths).toEqual([4_000, 6_000, 9_000, 13_500, 15_000, 15_000]);
  tries.reset();
  expect(await lengthOf(tries.pause())).toBe(4_000);
});

test.each([
  ['a click', () => document.body.click()],
  ['a key', () => document.body.dispatchEvent(new KeyboardEvent('keydown', { bubbles: true }))],
  ['the return of the network', () => window.dispatchEvent(new Event('online'))],
  ['waking', () => window.dispatchEvent(new Event('quorvel:native-wake'))],
])('%s ends a pause early, but there are at least 3 s between two tries', async (_, happens) => {
  // The click comes after 1 s, and no try has ended a pause yet, so the gap counts from the
  // pause's start: 3,000 - 1,000 leaves 2,000 ms.
  expect(await lengthOf(createBackoff(15_000).pause(), happens)).toBe(3_000);
});

test('after a slow try, a click starts the next one immediately', async () => {
  const tries = createBackoff(10_000);
  // This pause ends at 10 s, but the clock stops at 21 s. The click at 22 s is then 12 s after the
  // last try, so no gap is left to wait for.
  await lengthOf(tries.pause());
  // `lengthOf` has moved the clock on after the first pause, as if the try took that long.
  expect(await lengthOf(tries.pause(), () => document.body.click())).toBe(1_000);
});
