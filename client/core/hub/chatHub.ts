import type { ChatHubEvents, ChatHubMethods } from '#contract/chatHub.ts';
import type { TypedHub } from '#contract/typedHub.ts';
import { ignoreFailure, wait, withTimeout } from '../async.ts';
import { createBackoff, PATIENT } from '../backoff.ts';
import { createListeners, waitForEvent } from '../listeners.ts';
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
 * Calls back each time the hub is connected again after it was lost or had failed to start. The server knows nothing about
 * the new connection: send it the user's current state again here. To load data again, use `subscribeMissed`. Returns a
 * function that unsubscribes.
 */
export const subscribeHubReconnected = hubReconnected.add;

/** Calls back on every new connection, including the first. Returns a function that unsubscribes. */
export const subscribeHubUp = hubUp.add;
export const emitHubUp = hubUp.emit;

/** Calls back when the connection breaks or is closed. Returns a function that unsubscribes. */
export const subscribeHubLost = hubLost.add;
export const emitHubLost = hubLost.emit;

/** Calls back when the device may have slept or changed networks. Returns a function that unsubscribes. */
export const subscribeWake = wake.add;
export const emitWake = wake.emit;

/** The page's only connection. Null before its first use and after `stopHub`. */
let pageHub: ChatHub | null = null;
/**
 * True from when the connection was closed, an attempt failed or a caller stopped waiting, until
 * the hub is connected again.
 */
let isLost = false;

/** The newest attempt to connect. All callers wait for the same one. */
let attempt: Promise<void> = Promise.resolve();
let attemptedAt = 0;
const attempted = createListeners();
const tries = createBackoff(1_000, PATIENT);

/** Returns the page's connection to the server, and creates it if necessary. Doesn't start it. */
export function getHub(): ChatHub {
  pageHub ??= createHub();
  return pageHub;
}

/**
 * Resolves when it is known whether the connection has survived the last sleep or outage. A dead
 * one has been closed by then.
 */
let checked: Promise<unknown> = Promise.resolve();
export function delayRequestsUntil(check: Promise<unknown>): void {
  checked = check;
}

const CONNECT_TIMEOUT_MS = 30_000;

/**
 * Starts the hub if it is down. Resolves when it is connected, after the check that follows a sleep or outage.
 * Rejects if that takes too long, or if the attempt fails and the page has never been connected. In both cases, the
 * hub keeps trying to connect.
 */
export async function startHub(): Promise<void> {
  await checked;
  const hub = getHub();
  if (hub.state === 'Connected') return;
  if (hub.state === 'Disconnected') connect(hub);
  try {
    await withTimeout(
      CONNECT_TIMEOUT_MS,
      lastId === null ? attempt : waitForConnection(),
      new Failure('unsent', UNREACHABLE_TEXT),
    );
  } catch (error) {
    // The caller has stopped waiting. If the attempt still succeeds, it counts as a reconnect.
    if (hub.state === 'Connecting') isLost = true;
    throw error;
  }
}

export const waitForConnection = () => waitForEvent(hubUp);

/** Call this when the server seems to be online again. Ends the pause before the next attempt. */
export const reconnectNow = tries.retrySoon;

const ATTEMPT_TIMEOUT_MS = 5_000;

/**
 * Call this before sending something the user has just requested. Waits until it is known whether the connection has
 * survived the last sleep or outage, and for one more attempt if the hub is down. Returns whether the hub is
 * connected. Never rejects.
 */
export async function ensureConnected(): Promise<boolean> {
  await checked;
  const isTrying = pageHub && (isLost || pageHub.state === 'Connecting');
  reconnectNow();
  if (isTrying) await Promise.race([waitForEvent(attempted), wait(ATTEMPT_TIMEOUT_MS)]);
  return pageHub?.state === 'Connected';
}

/** An attempt that takes this long may be dead. */
const MAY_BE_DEAD_AFTER_MS = 3_000;

/** Closes a dead connection, or an attempt to connect that died while the device slept, and connects again. */
export async function hardReconnect(): Promise<void> {
  const hub = getHub();
  const isNew = hub.state !== 'Connected' && getMsSince(attemptedAt) < MAY_BE_DEAD_AFTER_MS;
  if (isNew) return;
  const ended = ignoreFailure(hub.stop(), 'it is being replaced');
  await Promise.race([ended, wait(3_000)]);
  connectIfDown(hub);
}

let stopped = Promise.resolve();

/** Closes the connection and waits until that is done. The next `getHub` creates a new one. */
export function stopHub(): Promise<void> {
  if (pageHub) stopped = pageHub.stop();
  pageHub = null;
  return stopped;
}

/** Sends a small request, only to see if the server answers. The hub has no method for pings. */
export const sendPing = (): Promise<unknown> => getHub().invoke('GetActiveCall');

export const PING_TIMEOUT_MS = 6_000;

/** Checks if the server answers. A dead connection can look alive for a long time after the device slept. */
export async function pingHub(): Promise<boolean> {
  if (pageHub?.state !== 'Connected') return false;
  return withTimeout(PING_TIMEOUT_MS, sendPing()).then(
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
 * Makes the server close the previous connection when a new one starts. Messages sent over the previous one may still
 * be on their way, but can't arrive after that. So missing messages can be sent again without being posted twice.
 * Older servers ignore this.
 */
function replaceLastConnection(hub: ChatHub): void {
  if (lastId === null) return;
  const url = new URL(hub.baseUrl);
  url.searchParams.set('after', lastId);
  hub.baseUrl = url.href;
}

function connect(hub: ChatHub): void {
  attemptedAt = Date.now();
  attempt = start(hub).finally(attempted.emit);
  void ignoreFailure(attempt, 'the next attempt is planned');
}

async function start(hub: ChatHub): Promise<void> {
  replaceLastConnection(hub);
  try {
    await hub.start();
  } catch (error) {
    void connectLater(hub);
    throw error;
  }
  tries.reset();
  lastId = hub.connectionId;
  hubUp.emit();
  if (isLost) notifyReconnected();
  else emitMissed('start');
}

function notifyReconnected(): void {
  isLost = false;
  hubReconnected.emit();
  emitMissed('return');
}

async function connectLater(hub: ChatHub): Promise<void> {
  if (hub !== pageHub) return;
  isLost = true;
  await tries.pause();
  connectIfDown(hub);
}

/** Connects, unless another attempt has started or the hub was stopped in the meantime. */
function connectIfDown(hub: ChatHub): void {
  if (hub === pageHub && hub.state === 'Disconnected') connect(hub);
}
