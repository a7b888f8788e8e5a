// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fetchAnswer } from './fetchAnswer.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Settles only when the signal aborts, and then rejects with its reason, as the real `fetch` does.
 */
const waitForAbort = (signal: AbortSignal | null | undefined) =>
  new Promise<never>((_, reject) => {
    signal?.addEventListener('abort', () => reject(signal.reason));
  });

test('fails if there is no response in time', async () => {
  const fetch = vi.fn((_url: string, { signal }: RequestInit) => waitForAbort(signal));
  vi.stubGlobal('fetch', fetch);
  // The expectation is attached before the clock moves. Otherwise the promise would reject during
  // the advance with nobody handling it.
  const outcome = expect(fetchAnswer('/', {})).rejects.toThrow();
  await vi.advanceTimersByTimeAsync(15_000);
  await outcome;
  expect(fetch).toHaveBeenCalledOnce();
});

test('fails if the body of a response never ends', async () => {
  vi.stubGlobal('fetch', async (_url: string, { signal }: RequestInit) => {
    // The response itself arrives at once, so only `response.text()` is left waiting. The abort
    // therefore has to reach the body, which needs the timeout to keep running after `fetch` has
    // resolved.
    const body = new ReadableStream({
      start: stream => signal?.addEventListener('abort', () => stream.error(signal.reason)),
    });
    return new Response(body);
  });
  const outcome = expect(fetchAnswer('/', {})).rejects.toThrow();
  await vi.advanceTimersByTimeAsync(15_000);
  await outcome;
});
