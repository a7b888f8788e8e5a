import type { ChatHubEvents, ChatHubMethods } from '#contract/chatHub.ts';
import type { TypedHub } from '#contract/typedHub.ts';
import { ignoreFailure, wait, withTimeout } from '../async.ts';
import { createBackoff, PATIENT } from '../backoff.ts';
import { createListeners, waitForCall } from '../listeners.ts';
import { isPhone } from '../platform/platform.ts';
import { Failure, UNREACHABLE_TEXT } from '../requests/failure.ts';
import { getMsSince } from '../time/getMsSince.ts';
import { emitMissed } from './missed.ts';
import { openHub } from './openHub.ts';

export type ChatHub = TypedHub<ChatHubMethods, ChatHubEvents>;

const hubReconnected = createListeners();
const hubUp = createListeners();
const hubLost = createListeners();
const wake = createListeners();

/**
 * Calls back each time the hub is up again after it was lost or had failed to start, whoever brought it up. The server
 * knows nothing of the new connection: send here again what it has to know. What has to be loaded again belongs into
 * `subscribeMissed`. Gives the function that stops it.
 */
export const subscribeHubReconnected = hubReconnected.add;

/** Calls back at every new connection, the first one too. Gives the function that stops it. */
export const subscribeHubUp = hubUp.add;
export const emitHubUp = hubUp.call;

/** Calls back when the connection breaks, and when it ends. Gives the function that stops it. */
export const subscribeHubLost = hubLost.add;
export const emitHubLost = hubLost.call;

/** Calls back when the device may have slept or changed its network. Gives the function that stops it. */
export const subscribeWake = wake.add;
export const emitWake = wake.call;

/** The page's one connection; none before its first use and after `stopHub`. */
let pageHub: ChatHub | null = null;
/** Set by a close, a failed attempt or one that nobody waits for any more, until the hub is up again. */
let lost = false;

/** The newest attempt to connect. All who need the hub wait for the same one. */
let attempt: Promise<void> = Promise.resolve();
let attemptedAt = 0;
const attempted = createListeners();
/** Before the next one. */
const tries = createBackoff(1_000, PATIENT);

/** The live connection to the server. It is not started by this. */
export function getHub(): ChatHub {
  pageHub ??= createHub();
  return pageHub;
}

/** Ends once it is known whether the connection has outlasted the last sleep or cut, and a dead one has been given up. */
let checked: Promise<unknown> = Promise.resolve();
export function delayCallsUntil(check: Promise<unknown>): void {
  checked = check;
}

const UP_WITHIN_MS = 30_000;

/**
 * Starts the hub when it is down. Finishes when it takes calls, and has outlasted the last sleep or cut; fails when that
 * takes too long, and when the first start of all fails. It is tried again until it is up.
 */
export async function startHub(): Promise<void> {
  await checked;
  const hub = getHub();
  if (hub.state === 'Connected') return;
  if (hub.state === 'Disconnected') connect(hub);
  try {
    await withTimeout(
      UP_WITHIN_MS,
      lastId === null ? attempt : waitForConnection(),
      new Failure('unsent', UNREACHABLE_TEXT),
    );
  } catch (error) {
    // The caller has given up: when it does come up, that counts as a return.
    if (hub.state === 'Connecting') lost = true;
    throw error;
  }
}

/** Ends when the next connection is up. */
export const waitForConnection = () => waitForCall(hubUp);

/** To be called when the server seems to be back: ends the pause before the next attempt. */
export const reconnectNow = tries.hurry;

const TRIED_WITHIN_MS = 5_000;

/**
 * For what a person has just asked for: it does not go into a connection that may have died in a sleep or cut, and a hub
 * that is down gets one more attempt. Gives whether it is up. Never fails.
 */
export async function ensureConnected(): Promise<boolean> {
  await checked;
  const isTrying = pageHub && (lost || pageHub.state === 'Connecting');
  reconnectNow();
  if (isTrying) await Promise.race([waitForCall(attempted), wait(TRIED_WITHIN_MS)]);
  return pageHub?.state === 'Connected';
}

/** An attempt may take this long before it counts as dead. */
const ALIVE_MS = 3_000;

/** Ends a connection that is dead, or an attempt that is as dead after a sleep, and begins the next one. */
export async function hardReconnect(): Promise<void> {
  const hub = getHub();
  const isNew = hub.state !== 'Connected' && getMsSince(attemptedAt) < ALIVE_MS;
  if (isNew) return;
  const ended = ignoreFailure(hub.stop(), 'it is given up');
  await Promise.race([ended, wait(3_000)]);
  connectIfDown(hub);
}

let stopped = Promise.resolve();

/** Gives the connection up, and waits until it has ended. The next `getHub` makes a new one. */
export function stopHub(): Promise<void> {
  if (pageHub) stopped = pageHub.stop();
  pageHub = null;
  return stopped;
}

export const PINGED_WITHIN_MS = 6_000;

/** Checks if the server answers. A dead connection can look alive for a long time after the device slept. */
export async function pingHub(): Promise<boolean> {
  if (pageHub?.state !== 'Connected') return false;
  return withTimeout(PINGED_WITHIN_MS, pageHub.invoke('GetActiveCall')).then(
    () => true,
    () => false,
  );
}

function createHub(): ChatHub {
  const hub: ChatHub = openHub(isPhone ? '/hubs/chat?device=phone' : '/hubs/chat', () => null);
  hub.onclose(() => {
    emitHubLost();
    void connectLater(hub);
  });
  return hub;
}

/** The id of this page's last connection. */
let lastId: string | null = null;

/**
 * Has the next connection end the last one at the server, where messages of that one may still arrive. After that, what has
 * arrived is final: the rest can be sent again, and nothing is posted twice. Servers that don't know of this go on as
 * before.
 */
function replaceLast(hub: ChatHub): void {
  if (lastId === null) return;
  const url = new URL(hub.baseUrl);
  url.searchParams.set('after', lastId);
  hub.baseUrl = url.href;
}

function connect(hub: ChatHub): void {
  attemptedAt = Date.now();
  attempt = start(hub).finally(attempted.call);
  void ignoreFailure(attempt, 'the next attempt is planned');
}

async function start(hub: ChatHub): Promise<void> {
  replaceLast(hub);
  try {
    await hub.start();
  } catch (error) {
    void connectLater(hub);
    throw error;
  }
  tries.reset();
  lastId = hub.connectionId;
  hubUp.call();
  if (lost) comeBack();
  else emitMissed('start');
}

function comeBack(): void {
  lost = false;
  hubReconnected.call();
  emitMissed('return');
}

async function connectLater(hub: ChatHub): Promise<void> {
  if (hub !== pageHub) return;
  lost = true;
  await tries.pause();
  connectIfDown(hub);
}

/** Somebody else may have begun an attempt meanwhile, or given the hub up. */
function connectIfDown(hub: ChatHub): void {
  if (hub === pageHub && hub.state === 'Disconnected') connect(hub);
}
