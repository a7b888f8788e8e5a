import type { ChatHubEvents, ChatHubMethods } from '#contract/chatHub.ts';
import type { TypedHub } from '#contract/typedHub.ts';
import { ignoreFailure, singleFlight, wait, withTimeout } from '../async.ts';
import { createBackoff, PATIENT } from '../backoff.ts';
import { createListeners, waitForEvent } from '../listeners.ts';
import { isPhone } from '../platform/platform.ts';
import { Failure, UNREACHABLE_TEXT } from '../requests/failure.ts';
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
/** True from when the connection is lost, or takes too long, until the hub is connected. */
let isLost = false;
const reconnectPauses = createBackoff(1_000, PATIENT);

/** Returns the page's connection to the server, and creates it if necessary. Doesn't start it. */
export function getHub(): ChatHub {
  pageHub ??= createHub();
  return pageHub;
}

function createHub(): ChatHub {
  const hub: ChatHub = openHub(isPhone ? '/hubs/chat?device=phone' : '/hubs/chat', () => null);
  hub.onclose(() => {
    hubLost.emit();
    void connectLater(hub);
  });
  return hub;
}

const CONNECT_TIMEOUT_MS = 10_000;

/**
 * Starts the hub if it is down, and waits until it is connected. Rejects if that takes too long. The hub then keeps trying.
 */
export async function startHub(): Promise<void> {
  await connectionCheck;
  const hub = getHub();
  if (hub.state === 'Connected') return;
  const isConnected = waitForConnection();
  if (hub.state === 'Disconnected') void connect(hub);
  try {
    await withTimeout(CONNECT_TIMEOUT_MS, isConnected, new Failure('unsent', UNREACHABLE_TEXT));
  } catch (failure) {
    // The caller has stopped waiting, so `subscribeHubReconnected` has to report the connection.
    isLost = true;
    throw failure;
  }
}

export const waitForConnection = () => waitForEvent(hubUp);

async function connect(hub: ChatHub): Promise<void> {
  try {
    await hub.start();
  } catch {
    return connectLater(hub);
  }
  reconnectPauses.reset();
  hubUp.emit();
  if (!isLost) return emitMissed('start');
  isLost = false;
  hubReconnected.emit();
  emitMissed('return');
}

/** Connects after a pause, unless the hub was started or stopped in the meantime. */
async function connectLater(hub: ChatHub): Promise<void> {
  if (hub !== pageHub) return;
  isLost = true;
  await reconnectPauses.pause();
  if (hub === pageHub && hub.state === 'Disconnected') await connect(hub);
}

/** Closes the connection and waits until that is done. The next `getHub` creates a new one. */
export async function stopHub(): Promise<void> {
  const hub = pageHub;
  pageHub = null;
  await hub?.stop();
}

export const PING_TIMEOUT_MS = 6_000;

/** Checks if the server answers. A dead connection can look alive for a long time after the device slept. */
export async function pingHub(): Promise<boolean> {
  if (pageHub?.state !== 'Connected') return false;
  // The hub has no method for pings.
  return withTimeout(PING_TIMEOUT_MS, pageHub.invoke('GetActiveCall')).then(
    () => true,
    () => false,
  );
}

/** Closes a dead connection, and connects again. */
export async function hardReconnect(): Promise<void> {
  const hub = getHub();
  await Promise.race([ignoreFailure(hub.stop(), 'it is being replaced'), wait(3_000)]);
  if (hub === pageHub && hub.state === 'Disconnected') void connect(hub);
}

const replaceIfDead = singleFlight(async () => {
  const isAlive = await pingHub();
  if (!isAlive) await hardReconnect();
  return isAlive;
});

/** The last check of the connection. Requests wait for it, because they would be lost on a dead connection. */
let connectionCheck: Promise<unknown> = Promise.resolve();

/** Replaces the connection if it is dead. Resolves to true if it still works. */
export function checkConnection(): Promise<boolean> {
  const isAlive = replaceIfDead();
  connectionCheck = isAlive;
  return isAlive;
}
