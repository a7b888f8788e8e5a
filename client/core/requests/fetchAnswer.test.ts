// @vitest-environment happy-dom
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { wait } from '../async.ts';
import { fetchAnswer } from './fetchAnswer.ts';

beforeAll(() => void vi.useFakeTimers());
afterAll(() => void vi.useRealTimers());
beforeEach(async () => {
  browser({});
  const answer = fetchAnswer(ADDRESS, {});
  await vi.advanceTimersByTimeAsync(1);
  await answer;
});
afterEach(() => void vi.unstubAllGlobals());

const ADDRESS = 'http://localhost/asked';
const KEPT_CONNECTIONS = 6;

type Network = {
  /** Number of idle connections that have silently died. */
  readonly dead?: number;
  /** Number of dead connections over which the page is still loading a file. */
  readonly taken?: number;
  /** How long the network is down. New connections are dead until then, too. */
  readonly awayForMs?: number;
  /**
   * `needsMs` is how long the server needs for the test's own requests. `alwaysNeedsMs` is added for every
   * request, including probes.
   */
  readonly needsMs?: number;
  readonly alwaysNeedsMs?: number;
  /** The page has another origin, so no request has cookies. */
  readonly isForeign?: boolean;
};

/** Simulates a browser's connections to one server. Counts what the server receives. */
function browser(network: Network) {
  const { dead = 0, taken = 0, awayForMs = 0, needsMs = 0, alwaysNeedsMs = 0, isForeign = false } = network;
  const backAt = Date.now() + awayForMs;
  const connections = (died: number, inUse: number) => ({
    idle: Array.from({ length: died }, () => 'dead'),
    inUse,
    queue: [] as (() => void)[],
  });
  const usual = connections(dead, taken);
  const withoutCookies = isForeign ? usual : connections(0, 0);
  const counts = { asked: 0, probes: 0, inUse: () => usual.inUse + withoutCookies.inUse };

  vi.stubGlobal('fetch', async (url: string, { signal, credentials }: RequestInit) => {
    const kept = credentials === 'omit' ? withoutCookies : usual;
    const aborted = new Promise<never>((_, reject) => {
      signal?.addEventListener('abort', () => reject(signal.reason));
    });
    aborted.catch(() => undefined);
    if (kept.inUse === KEPT_CONNECTIONS) {
      let next: () => void = () => undefined;
      const turn = new Promise<void>(resolve => {
        next = resolve;
      });
      kept.queue.push(next);
      await Promise.race([turn, aborted.catch(() => undefined)]);
      // A request that is cancelled in the queue has taken no connection.
      const place = kept.queue.indexOf(next);
      if (place >= 0) kept.queue.splice(place, 1);
      if (place >= 0) throw signal?.reason;
    } else kept.inUse += 1;
    try {
      signal?.throwIfAborted();
      const connection = kept.idle.pop() ?? (Date.now() < backAt ? 'dead' : 'living');
      if (connection === 'dead') await aborted;
      counts[url === ADDRESS ? 'asked' : 'probes'] += 1;
      await Promise.race([wait(url === ADDRESS ? needsMs + alwaysNeedsMs : alwaysNeedsMs), aborted]);
      kept.idle.push(connection);
      return Response.json({ enabled: false });
    } finally {
      const next = kept.queue.shift();
      if (next) next();
      else kept.inUse -= 1;
    }
  });
  return counts;
}

/** Sends this many GET requests together, and returns how many seconds it took until all were answered. */
async function secondsFor(requests: number): Promise<number> {
  const start = Date.now();
  const answers = Array.from({ length: requests }, () => fetchAnswer(ADDRESS, {}, { againAfterMs: 3_000 }));
  const all = Promise.all(answers).then(() => (Date.now() - start) / 1_000);
  await vi.advanceTimersByTimeAsync(30_000);
  return all;
}

test.each([
  ['nothing is wrong', {}, 1, 0.1],
  ['one connection has died', { dead: 1, isForeign: true }, 1, 3.1],
  ['all connections have died', { dead: 6, isForeign: true }, 1, 6.1],
  [
    'all connections have died and the page requests everything after a sleep',
    { dead: 6, isForeign: true },
    20,
    6.1,
  ],
  ['all connections have died while loading files', { taken: 6 }, 20, 3.1],
  ['the network is down for a while', { dead: 6, awayForMs: 20_000, isForeign: true }, 1, 27],
  ['the network is down and the page requests everything', { awayForMs: 20_000, isForeign: true }, 20, 27],
])(
  'requests do not wait much longer than necessary when %s',
  async (_, fault: Network, requests, seconds) => {
    await vi.advanceTimersByTimeAsync(60_000);
    const counts = browser(fault);
    expect(await secondsFor(requests)).toBeLessThan(seconds);
    expect(counts.inUse()).toBe(fault.taken ?? 0);
  },
);

test.each([
  [7, 1],
  [25, 1],
  [7, 5],
])(
  'a response that takes %i s arrives on time, and its request is sent at most twice',
  async (seconds, requests) => {
    const counts = browser({ needsMs: seconds * 1_000 });
    expect(await secondsFor(requests)).toBeCloseTo(seconds, 1);
    expect(counts.asked).toBeLessThanOrEqual(2 * requests);
    expect(counts.probes).toBeLessThanOrEqual(KEPT_CONNECTIONS + 1);
  },
);

test('sends each request only once to a server that is slow with everything', async () => {
  const counts = browser({ alwaysNeedsMs: 5_000 });
  expect(await secondsFor(12)).toBeCloseTo(10, 1);
  expect(counts.asked).toBe(12);
});

test('sends a request only once if it changes something, and fails without a response', async () => {
  const counts = browser({ dead: 1 });
  const outcome = expect(fetchAnswer(ADDRESS, { method: 'POST' })).rejects.toThrow('Failed to fetch');
  await vi.advanceTimersByTimeAsync(29_000);
  expect(counts.inUse()).toBe(1);
  await vi.advanceTimersByTimeAsync(1_000);
  await outcome;
  expect(counts.inUse()).toBe(0);
  expect(counts.asked).toBe(0);
});

test('fails if the body of a response never ends, and does not send that request again', async () => {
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
