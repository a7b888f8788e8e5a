import { listeners } from '../listeners.ts';

/** Why something may have been missed: nothing came live before, the connection was away, or the device may have slept. */
export type Missed = 'start' | 'return' | 'sleep';

const missed = listeners<[Missed]>();

/**
 * Calls back when what the server holds may have changed without a word: whoever keeps some of it loads it again. Gives
 * the function that stops it. It stands here so that whoever asks need not wait for the download of the hub's client.
 */
export const subscribeMissed = missed.add;
export const emitMissed = missed.call;
