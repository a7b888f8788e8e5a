// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { wait } from '../async.ts';
import { fetchAnswer } from './fetchAnswer.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Simulates a server that needs `seconds` for a response, or whose usual connection has died. Returns the signals of all
 * requests that were sent.
 */
function respondAfter(seconds: number | 'dead') {
  const signals: AbortSignal[] = [];
  vi.stubGlobal('fetch', async (_url: string, { signal, credentials }: RequestInit) => {
    if (!signal) throw new Error('The request has no time limit.');
    signals.push(signal);
    const waitForAbort = () =>
      new Promise<never>((_, reject) => {
        signal.addEventListener('abort', () => reject(signal.reason));
      });
    if (seconds === 'dead') await (credentials === 'omit' || waitForAbort());
    else await Promise.race([wait(seconds * 1_000), waitForAbort()]);
    return Response.json({ credentials });
  });
  return signals;
}

test.each<[seconds: number | 'dead', mayRepeat: boolean, answeredAfter: number | 'never', sent: number]>([
  [1, true, 1, 1],
  [7, true, 7, 2],
  ['dead', true, 3, 2],
  [7, false, 7, 1],
  ['dead', false, 'never', 1],
])('with a response after %s s and `mayRepeat` %s, resolves after %s s and sends %i', async (...row) => {
  const [seconds, mayRepeat, answeredAfter, sent] = row;
  const signals = respondAfter(seconds);
  const startedAt = Date.now();
  const outcome = fetchAnswer('/', {}, mayRepeat).then(
    () => (Date.now() - startedAt) / 1_000,
    () => 'never',
  );
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await outcome).toBe(answeredAfter);
  expect(signals.map(({ aborted }) => aborted)).toEqual(Array.from({ length: sent }, () => true));
});

test('fails if the body of a response never ends', async () => {
  vi.stubGlobal('fetch', async (_url: string, { signal }: RequestInit) => {
    const body = new ReadableStream({
      start: stream => signal?.addEventListener('abort', () => stream.error(signal.reason)),
    });
    return new Response(body);
  });
  const outcome = expect(fetchAnswer('/', {}, true)).rejects.toThrow();
  await vi.advanceTimersByTimeAsync(30_000);
  await outcome;
});
