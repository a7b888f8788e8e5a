import { createQueue } from '#core/async.ts';
import type { ChatHub } from '#core/hub/chatHub.ts';

/**
 * How long a request waits for an answer. Counted from when this device sent or first received it, because the device's
 * clock may be minutes off. The server refuses answers that come too late.
 */
export const ANSWER_TIMEOUT_MS = 60_000;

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
