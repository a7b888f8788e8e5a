import { createListeners } from '../listeners.ts';

/**
 * Why events may have been missed. 'start': the page had no connection before. 'return': the connection or the network was
 * lost. 'sleep': the device may have slept.
 */
export type MissedCause = 'start' | 'return' | 'sleep';

const missed = createListeners<[MissedCause]>();

/**
 * Calls back when data on the server may have changed without an event. Load your copy of it again. To send the user's
 * state again, use `subscribeHubReconnected`. Returns a function that unsubscribes. This is in a separate file, so that
 * importing it doesn't load the hub's client.
 */
export const subscribeMissed = missed.add;
export const emitMissed = missed.emit;

const slept = createListeners<[isAlive: Promise<boolean>]>();

/**
 * Calls back when the user returns after the device has slept. The connection may be dead, so live data may be
 * outdated until `isAlive` resolves to true. `command` and `startHub` wait for that by themselves. Returns a function that
 * unsubscribes.
 */
export const subscribeSlept = slept.add;
export const emitSlept = slept.emit;

const longSleep = createListeners();

/**
 * Calls back when the device wakes after a long sleep. By then, nobody expects to hear or see the user any more. Returns a
 * function that unsubscribes.
 */
export const subscribeLongSleep = longSleep.add;
export const emitLongSleep = longSleep.emit;
