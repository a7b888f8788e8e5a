import type { DenEntryRequest } from '#contract/places/dens.ts';
import { createQueue } from '#core/async.ts';
import type { ChatHub } from '#core/hub/chatHub.ts';
import { getServerTime } from '#core/time/serverTime.ts';

/** Returns how long the owner can still answer a request. Negative once it has expired. */
export const getMsToAnswer = ({ expiresAt }: DenEntryRequest): number =>
  Date.parse(expiresAt) - getServerTime();

const queues = new WeakMap<ChatHub, ReturnType<typeof createQueue>>();

/**
 * Returns the queue in which a connection sends entry requests and cancellations: a new request never overtakes the
 * cancellation of an earlier one.
 */
export function getEntryQueue(hub: ChatHub): ReturnType<typeof createQueue> {
  const enqueue = queues.get(hub) ?? createQueue();
  queues.set(hub, enqueue);
  return enqueue;
}

/** Shown if a request to enter, or the owner's answer, failed for an unknown reason. */
export const NO_CONTACT = 'Could not contact the room owner.';
