import { sessionEndpoints } from '#contract/people/session.ts';
import { singleFlight, startTimeout, wait } from '../async.ts';
import { createBackoff } from '../backoff.ts';
import { subscribeSlept } from '../hub/missed.ts';
import { createListeners, waitForEvent } from '../listeners.ts';
import { API_BASE } from '../platform/origins.ts';
import { getMsSince } from '../time/getMsSince.ts';
import { updateServerTime } from '../time/serverTime.ts';
import { isFromServer } from './restAnswer.ts';

/**
 * Browsers keep using connections that have silently died, and wait minutes on each. So this file finds out
 * which ones are alive. It sends probes: tiny requests that the server answers immediately, without a sign-in,
 * even if it is busy with others.
 */
const PROBE = API_BASE + sessionEndpoints.googleConfig.path;

/** After this long without a response, a connection may be dead. */
const MAY_BE_DEAD_AFTER_MS = 3_000;

/** After this long without a response, the device may have slept. */
const MAY_HAVE_SLEPT_AFTER_MS = 20_000;

/** Number of connections that browsers keep to one server. With HTTP/2 there is only one, which carries everything. */
const MAX_CONNECTIONS = 6;

/** Number of requests without a response, not counting probes. */
let openRequests = 0;

let lastAnswerAt = Date.now();
/** True if the last probes found no living connection, and nothing has been answered since. */
let areAllDead = false;
/** Pauses between probes while even new connections are dead. */
const tries = createBackoff(1_000);

const answered = createListeners();
const settled = createListeners();
const serverAnswered = createListeners();

/** Calls back when the server itself has answered, and not a proxy. Returns a function that unsubscribes. */
export const subscribeServerAnswer = serverAnswered.add;

function resetProbes(): void {
  lastAnswerAt = Date.now();
  areAllDead = false;
  tries.reset();
}

/** Like `fetch`, for all requests to the server except uploads. */
export async function send(url: string, options: RequestInit): Promise<Response> {
  const sentAt = Date.now();
  openRequests += 1;
  try {
    const response = await fetch(url, options);
    resetProbes();
    answered.emit();
    updateServerTime(response, sentAt);
    if (isFromServer(response)) serverAnswered.emit();
    return response;
  } finally {
    openRequests -= 1;
    if (openRequests === 0) settled.emit();
  }
}

/** Time for a device to reconnect to its network after waking. After that, it is probably offline. */
const ONLINE_TIMEOUT_MS = 10_000;

/** Set after a sleep until something is answered. Until then, the device may be offline, and connections may be dead. */
let waking: Promise<unknown> | undefined;
subscribeSlept(() => {
  waking = Promise.race([waitForEvent(answered), wait(ONLINE_TIMEOUT_MS)]).then(() => {
    waking = undefined;
  });
});

/**
 * Requests that change something can't be sent twice, so after a sleep they wait for this. Undefined if
 * there is nothing to wait for.
 */
export const waitUntilAwake = () => waking;

/**
 * How a request is sent: with or without cookies. Browsers have separate connections for requests without cookies. This
 * server doesn't use cookies, so these connections help if all the usual ones are dead or busy.
 */
export type Credentials = 'omit' | undefined;

async function probe(credentials: Credentials, signal: AbortSignal): Promise<Credentials> {
  const response = await fetch(PROBE, { cache: 'no-store', credentials, signal });
  // The connection is free again only when the whole response has been read.
  await response.text();
  // A captive portal has answered, or a proxy in front of the server that needs cookies.
  if (!isFromServer(response)) throw new Error('Something other than the server has answered.');
  return credentials;
}

/**
 * Sends one probe in each of these ways, and returns the first way that is answered. After a while the other probes are
 * cancelled, which also closes dead connections.
 */
function probeConnections(ways: readonly Credentials[]): Promise<Credentials> {
  const probes = new AbortController();
  const late = new Promise<never>((_, reject) => {
    startTimeout(MAY_BE_DEAD_AFTER_MS, () => {
      probes.abort();
      reject(new Error('No probe was answered.'));
    });
  });
  return Promise.any([late, ...ways.map(way => probe(way, probes.signal))]);
}

/** True if the server itself can be reached now. */
export const isServerReachable = (): Promise<boolean> =>
  probeConnections(['omit', undefined]).then(
    () => true,
    () => false,
  );

async function probeUntilAnswered(): Promise<Credentials> {
  while (openRequests > 0) {
    // The first probes use all idle connections, so each later one gets a new connection.
    const count = areAllDead ? 1 : Math.max(1, MAX_CONNECTIONS - openRequests);
    try {
      const credentials = await probeConnections(['omit', ...Array.from({ length: count }, () => undefined)]);
      resetProbes();
      return credentials;
    } catch {
      if (areAllDead) await Promise.race([tries.pause(), waitForEvent(settled)]);
      areAllDead = true;
    }
  }
  return undefined;
}

/** The newest probes. Requests that were sent before them share their result. */
let currentProbes: Promise<Credentials> = Promise.resolve(undefined);
let probesStartedAt = Number.NEGATIVE_INFINITY;
const probeTogether = singleFlight(() => {
  probesStartedAt = performance.now();
  currentProbes = probeUntilAnswered();
  return currentProbes;
});

/**
 * For a request that was sent at `sentAt` and has no response yet. Resolves when there is a living connection, with the
 * `credentials` that lead to it. Requests that wait at the same time share their probes.
 */
export const findLivingConnection = (sentAt: number): Promise<Credentials> =>
  probesStartedAt < sentAt ? probeTogether() : currentProbes;

/**
 * Returns what the next request must wait for, if anything. After a sleep, all connections may be dead, and the page
 * requests everything together. Until something is answered, one connection is reserved for probes.
 */
export function waitForFreeConnection(): Promise<Credentials> | undefined {
  if (openRequests < MAX_CONNECTIONS - 1 || getMsSince(lastAnswerAt) < MAY_HAVE_SLEPT_AFTER_MS)
    return undefined;
  return Promise.race([probeTogether(), waitForEvent(answered)]);
}
