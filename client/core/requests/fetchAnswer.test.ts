import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fetchAnswer } from './fetchAnswer.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const hangs = (signal?: AbortSignal | null) =>
  new Promise<never>((_, reject) => {
    signal?.addEventListener('abort', () => reject(signal.reason));
  });

/** A browser whose first connections have died in silence. Tells how many are in use. */
function keepDeadConnections(count: number) {
  const busy = new Set<unknown>();
  let dead = count;
  vi.stubGlobal('fetch', async (_url: string, { signal }: RequestInit) => {
    if (dead === 0) return new Response('here');
    dead -= 1;
    busy.add(signal);
    return hangs(signal).finally(() => busy.delete(signal));
  });
  return busy;
}

test.each([
  [0, 6],
  [1, 6],
  [6, 6],
  // A network that is away takes the new ones too.
  [8, 18],
])('a reading request gets past %i dead connections within %i seconds', async (dead, seconds) => {
  const busy = keepDeadConnections(dead);
  const answer = fetchAnswer('/', {}, { againAfterMs: 3_000 });
  await vi.advanceTimersByTimeAsync(seconds * 1_000);
  expect(await answer).toMatchObject({ ok: true, body: 'here' });
  expect(busy.size).toBe(0);
});

test('a request that changes something is made once, and fails when no answer comes', async () => {
  const busy = keepDeadConnections(1);
  const answer = fetchAnswer('/', { method: 'POST' });
  const outcome = expect(answer).rejects.toThrow('Failed to fetch');
  await vi.advanceTimersByTimeAsync(29_000);
  expect(busy.size).toBe(1);
  await vi.advanceTimersByTimeAsync(1_000);
  await outcome;
  expect(busy.size).toBe(0);
});

test('an answer whose body never ends fails as well; one that is only slow is not asked for again', async () => {
  const asked = vi.fn(async (_url: string, { signal }: RequestInit) => {
    const body = new ReadableStream({
      start: stream => signal?.addEventListener('abort', () => stream.error(signal.reason)),
    });
    return new Response(body);
  });
  vi.stubGlobal('fetch', asked);
  const outcome = expect(fetchAnswer('/', {}, { againAfterMs: 3_000 })).rejects.toThrow('Failed to fetch');
  await vi.advanceTimersByTimeAsync(30_000);
  await outcome;
  expect(asked).toHaveBeenCalledTimes(1);
});

test('a slow server is asked only once for each thing', async () => {
  const asked = vi.fn(async () => {
    await new Promise(answered => setTimeout(answered, 5_000));
    return new Response('late');
  });
  vi.stubGlobal('fetch', asked);
  const ask = () => fetchAnswer('/', {}, { againAfterMs: 3_000 });
  const start = Promise.all(Array.from({ length: 12 }, ask));
  await vi.advanceTimersByTimeAsync(5_000);
  await start;
  const one = ask();
  await vi.advanceTimersByTimeAsync(5_000);
  await one;
  expect(asked).toHaveBeenCalledTimes(13);
});
