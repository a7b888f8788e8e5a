import { sessionEndpoints } from '#contract/people/session.ts';
import { singleFlight, startTimeout, wait } from '../async.ts';
import { createBackoff } from '../backoff.ts';
import { subscribeSlept } from '../hub/missed.ts';
import { createListeners, waitForCall } from '../listeners.ts';
import { API_BASE } from '../platform/origins.ts';
import { getMsSince } from '../time/getMsSince.ts';
import { updateServerTime } from '../time/serverTime.ts';
import { isFromServer } from './restAnswer.ts';

/**
 * Browsers go on using connections that have died in silence, and wait minutes on each. Probes tell which are alive: tiny
 * questions that the server answers at once, and to anybody, however much time it needs for others.
 */
const PROBE = API_BASE + sessionEndpoints.googleConfig.path;

/** After this long without an answer, a connection may be dead. */
const ALIVE_WITHIN_MS = 3_000;

/** After this long without an answer, the device may have slept. */
const ASLEEP_AFTER_MS = 20_000;

/** As many as a browser keeps to one server, unless they speak HTTP/2, where one carries everything. */
const KEPT_CONNECTIONS = 6;

/** The requests that wait for an answer now, without probes. */
let waiting = 0;

let lastAnswerAt = Date.now();
/** The last probes have found no living connection, and nothing has been answered since. */
let isDead = false;
/** Where even new connections are dead, the next probe waits. */
const tries = createBackoff(1_000);

const answered = createListeners();
const settled = createListeners();
const serverAnswered = createListeners();

/** Calls back when the server itself has answered something. Gives the function that stops it. */
export const subscribeServerAnswer = serverAnswered.add;

function noteAnswer(): void {
  lastAnswerAt = Date.now();
  isDead = false;
  tries.reset();
}

/** Like `fetch`, for everything that is asked of the server. */
export async function send(url: string, options: RequestInit): Promise<Response> {
  const sentAt = Date.now();
  waiting += 1;
  try {
    const response = await fetch(url, options);
    noteAnswer();
    answered.call();
    updateServerTime(response, sentAt);
    if (isFromServer(response)) serverAnswered.call();
    return response;
  } finally {
    waiting -= 1;
    if (waiting === 0) settled.call();
  }
}

/** A device that has slept is back in its network by then, or it stays without one. */
const WOKEN_WITHIN_MS = 10_000;

/** After a sleep, until something is answered: the network may still be away, and connections dead. */
let waking: Promise<unknown> | undefined;
subscribeSlept(() => {
  waking = Promise.race([waitForCall(answered), wait(WOKEN_WITHIN_MS)]).then(() => {
    waking = undefined;
  });
});

/** What a change has to wait for, if anything: it cannot be sent twice. */
export const awake = () => waking;

/**
 * How a request goes out. Browsers keep connections of their own for requests without cookies, which this server does not
 * use: they help where all the usual ones are dead or taken.
 */
export type Credentials = 'omit' | undefined;

async function probe(credentials: Credentials, signal: AbortSignal): Promise<Credentials> {
  const response = await fetch(PROBE, { cache: 'no-store', credentials, signal });
  // Its connection is free again only when all has been read.
  await response.text();
  // A portal does, or without cookies what guards the server.
  if (!isFromServer(response)) throw new Error('Something else has answered in its place.');
  return credentials;
}

/** Sends a probe for each, and gives the first that is answered. The others end in time, and dead connections with them. */
function firstAnswered(ways: readonly Credentials[]): Promise<Credentials> {
  const probes = new AbortController();
  const late = new Promise<never>((_, reject) => {
    startTimeout(ALIVE_WITHIN_MS, () => {
      probes.abort();
      reject(new Error('No probe was answered.'));
    });
  });
  return Promise.any([late, ...ways.map(way => probe(way, probes.signal))]);
}

/** Whether the server itself can be reached now. */
export const isServerThere = (): Promise<boolean> =>
  firstAnswered(['omit', undefined]).then(
    () => true,
    () => false,
  );

async function probeUntilAnswered(): Promise<Credentials> {
  while (waiting > 0) {
    // The first ones take every idle connection, so that each later one has to be new.
    const count = isDead ? 1 : Math.max(1, KEPT_CONNECTIONS - waiting);
    try {
      const credentials = await firstAnswered(['omit', ...Array.from({ length: count }, () => undefined)]);
      noteAnswer();
      return credentials;
    } catch {
      if (isDead) await Promise.race([tries.pause(), waitForCall(settled)]);
      isDead = true;
    }
  }
  return undefined;
}

let round: Promise<Credentials> = Promise.resolve(undefined);
let roundBeganAt = Number.NEGATIVE_INFINITY;
const probeTogether = singleFlight(() => {
  roundBeganAt = performance.now();
  round = probeUntilAnswered();
  return round;
});

/**
 * For a request that was sent at that time and has no answer: finishes when there is a living connection, and tells with
 * which `credentials` one gets it. Those that wait at the same time share their probes.
 */
export const livingConnection = (sentAt: number): Promise<Credentials> =>
  roundBeganAt < sentAt ? probeTogether() : round;

/**
 * What one more request has to wait for, if anything. After a sleep all connections may be dead, and a page asks for
 * everything at once: until something is answered, one connection is left to the probes.
 */
export function roomForMore(): Promise<Credentials> | undefined {
  if (waiting < KEPT_CONNECTIONS - 1 || getMsSince(lastAnswerAt) < ASLEEP_AFTER_MS) return undefined;
  return Promise.race([probeTogether(), waitForCall(answered)]);
}
