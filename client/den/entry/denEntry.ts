import { inTurn } from '#core/async.ts';
import type { ChatHub } from '#core/hub/chatHub.ts';

/**
 * How long a request waits for its answer, from when this device first hears of it: the device's clock may be minutes
 * off the server's. The server refuses what is answered too late.
 */
export const ANSWERED_WITHIN_MS = 60_000;

const chains = new WeakMap<ChatHub, ReturnType<typeof inTurn>>();

/**
 * The order in which one connection asks to enter dens and takes that back: a new request never overtakes the
 * cancellation of an earlier one.
 */
export function denEntryChain(hub: ChatHub): ReturnType<typeof inTurn> {
  const chain = chains.get(hub) ?? inTurn();
  chains.set(hub, chain);
  return chain;
}

/** Said of somebody who could not ask to enter a den, or be let in, for no reason that is known. */
export const NO_CONTACT = 'Could not contact the room owner.';
