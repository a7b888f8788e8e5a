import type { ChatHubEvents, ChatHubMethods } from '#contract/chatHub.ts';
import type { TypedHub } from '#contract/typedHub.ts';
import { ignoreFailure, within } from '../async.ts';
import { listeners } from '../listeners.ts';
import { isPhone } from '../platform/platform.ts';
import { Failure, UNREACHABLE } from '../requests/failure.ts';
import { emitMissed } from './missed.ts';
import { openHub } from './openHub.ts';

export type ChatHub = TypedHub<ChatHubMethods, ChatHubEvents>;

const hubReconnected = listeners();
const hubUp = listeners();
const hubLost = listeners();
const wake = listeners();

/**
 * Calls back each time the hub is up again after it was lost or had failed to start, whoever brought it up. The server
 * then knows nothing of this connection: join again, load again. Gives the function that stops it.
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
/** The newest start. Whoever needs the hub waits for the same one. */
let starting: Promise<void> = Promise.resolve();
let restartTimer: ReturnType<typeof setTimeout> | undefined;
/** Set by a close, a failed start or one that nobody waits for any more, until the hub is up again. */
let lost = false;

/** The live connection to the server. It is not started by this. */
export function getHub(): ChatHub {
  pageHub ??= createHub();
  return pageHub;
}

const UP_WITHIN_MS = 30_000;

/**
 * Starts the hub when it is down. Finishes when it takes calls, also when it was reconnecting; fails when that takes too
 * long. A failed start is tried again every 5,000 ms.
 */
export async function startHub(): Promise<void> {
  const hub = getHub();
  if (hub.state === 'Connected') return;
  if (hub.state === 'Disconnected') starting = start(hub);
  const isStarting = hub.state === 'Connecting';
  try {
    await within(UP_WITHIN_MS, isStarting ? starting : nextUp(), new Failure('unsent', UNREACHABLE));
  } catch (error) {
    // Whoever waited has given up: when it does come up, they hear of it as of a return.
    if (hub.state === 'Connecting') lost = true;
    throw error;
  }
}

/** Ends when the next connection is up. */
export function nextUp(): Promise<void> {
  return new Promise(resolve => {
    const stop = hubUp.add(() => {
      stop();
      resolve();
    });
  });
}

let stopped = Promise.resolve();

/** Gives the connection up, and waits until it has ended. The next `getHub` makes a new one. */
export function stopHub(): Promise<void> {
  if (pageHub) stopped = pageHub.stop();
  pageHub = null;
  clearTimeout(restartTimer);
  return stopped;
}

/** Whether the server answers. A dead connection can look alive for a long time after the device slept. */
export async function pingHub(timeoutMs = 6_000): Promise<boolean> {
  if (pageHub?.state !== 'Connected') return false;
  return within(timeoutMs, pageHub.invoke('GetActiveCall')).then(
    () => true,
    () => false,
  );
}

/** The wait before a retry, by the number of retries made before it. */
export const reconnectDelay = (retriesMade: number) =>
  Math.min(1_000 * 2 ** Math.min(retriesMade, 5), 30_000);

function createHub(): ChatHub {
  const hub: ChatHub = openHub(isPhone ? '/hubs/chat?device=phone' : '/hubs/chat', reconnectDelay);
  // The listeners take no arguments, and get none: the new connection's id stays here.
  hub.onreconnected(() => {
    lastId = hub.connectionId;
    hubUp.call();
    comeBack();
  });
  hub.onreconnecting(() => {
    replaceLast(hub);
    emitHubLost();
  });
  hub.onclose(() => {
    emitHubLost();
    restartLater(hub);
  });

  return hub;
}

/** The id of this page's last connection. */
let lastId: string | null = null;

/**
 * Has the next connection end the last one at the server, which may still hear what that had on its way. Whoever then asks
 * what has arrived can say the rest again, and nothing is said twice. Servers that don't know of this go on as before.
 */
function replaceLast(hub: ChatHub): void {
  if (lastId === null) return;
  const url = new URL(hub.baseUrl);
  url.searchParams.set('after', lastId);
  hub.baseUrl = url.href;
}

async function start(hub: ChatHub): Promise<void> {
  replaceLast(hub);
  try {
    await hub.start();
  } catch (error) {
    restartLater(hub);
    throw error;
  }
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

function restartLater(hub: ChatHub): void {
  if (hub !== pageHub) return;
  lost = true;
  clearTimeout(restartTimer);
  restartTimer = setTimeout(() => {
    // Somebody else may have started it meanwhile.
    if (hub.state === 'Disconnected') ignoreFailure(startHub(), 'a failed start plans the next one');
  }, 5_000);
}
