import { createListeners } from '../listeners.ts';

/** Why something may have been missed: nothing came live before, the connection was away, or the device may have slept. */
export type MissedCause = 'start' | 'return' | 'sleep';

const missed = createListeners<[MissedCause]>();

/**
 * Calls back when what the server holds may have changed unheard: all that is kept of it is to be loaded again. Gives the
 * function that stops it. It stands in a file of its own so that its users need not wait for the download of the hub's
 * client.
 */
export const subscribeMissed = missed.add;
export const emitMissed = missed.call;

const slept = createListeners<[isAlive: Promise<boolean>]>();

/**
 * Calls back when the user is here after the device has slept. The connection may be dead: what came live holds again once
 * it has answered. Gives the function that ends it.
 */
export const subscribeSlept = slept.add;
export const emitSlept = slept.call;

const longSleep = createListeners<[lastId: string | null]>();

/**
 * Calls back when the device wakes after so long that nobody expects to be still heard or seen, with the id of the connection
 * from before. If that still lives, only the page stood still, or the clock was put forward. Gives the function that ends it.
 */
export const subscribeLongSleep = longSleep.add;
export const emitLongSleep = longSleep.call;
