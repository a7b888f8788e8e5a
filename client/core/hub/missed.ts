import { listeners } from '../listeners.ts';

/** Why something may have been missed: nothing came live before, the connection was away, or the device may have slept. */
export type Missed = 'start' | 'return' | 'sleep';

const missed = listeners<[Missed]>();

/**
 * Calls back when what the server holds may have changed unheard: all that is kept of it is to be loaded again. Gives the
 * function that stops it. It stands in a file of its own so that its users need not wait for the download of the hub's
 * client.
 */
export const subscribeMissed = missed.add;
export const emitMissed = missed.call;
