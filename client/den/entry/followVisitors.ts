/*
 * Keeps an owner's list of open entry requests up to date and announces new ones. The list fetched
 * by `load` and the live events fill the same map, and both then call `showWaiting`, which leaves
 * out answered and expired requests and reports only a changed list. A timer calls it too, so that
 * requests also disappear when they expire without an event.
 */
import type { Opaque } from '#contract/opaque.ts';
import type { DenEntryRequest } from '#contract/places/dens.ts';
import { wait } from '#core/async.ts';
import { getHub, startHub } from '#core/hub/chatHub.ts';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { notify } from '#core/notifications/notify.ts';
import { getMsToAnswer } from './denEntry.ts';

const RETRIES = 5;
const CHECK_EVERY_MS = 1_000;

export type VisitorsAtDoor = {
  load(): Promise<void>;
  stop(): void;
};

/** Calls `show` with the people who ask to enter the user's den, whenever the list changes. */
export function followVisitors(
  ownerId: string,
  show: (waiting: readonly DenEntryRequest[]) => void,
): VisitorsAtDoor {
  let requests = new Map<Opaque, DenEntryRequest>();
  /** Changes that arrived since the list was requested. They are newer than the list. */
  let changes = new Map<Opaque, DenEntryRequest>();
  // IDs that were already announced, so that a repeated 'pending' event doesn't notify twice.
  // Requests from the loaded list aren't added.
  const announced = new Set<Opaque>();
  let shown = '';
  let isOver = false;

  function showWaiting() {
    const waiting = [...requests.values()].filter(
      request => request.status === 'pending' && getMsToAnswer(request) > 0,
    );
    const ids = waiting.map(({ id }) => id).join();
    // `shown` starts empty, so an empty first list isn't reported.
    if (isOver || ids === shown) return;
    shown = ids;
    show(waiting);
  }

  async function load() {
    changes = new Map();
    // One attempt plus five retries. The waits after failures grow from 1.5 to 9 seconds.
    for (let attempt = 1; !isOver && attempt <= RETRIES + 1; attempt += 1) {
      try {
        await startHub();
        const listed = await getHub().invoke('GetDenEntryRequests');
        // Later entries win in a `Map`: a request that was cancelled while the list was loading
        // stays cancelled, even if the list still has it as pending.
        requests = new Map([...listed.map(request => [request.id, request] as const), ...changes]);
        showWaiting();
        return;
      } catch {
        // Until the next attempt, new visitors arrive as events.
        await wait(Math.min(10_000, 1_500 * attempt));
      }
    }
  }

  const unsubscribe = subscribeHubEvents({
    DenEntryChanged(request) {
      if (request.ownerId !== ownerId) return;
      const { id, status, visitorName } = request;
      if (status === 'pending' && !announced.has(id)) {
        announced.add(id);
        notify({
          title: 'Room entry request',
          body: `${visitorName} wants to enter your room.`,
          kind: 'notify',
        });
      }
      changes.set(id, request);
      requests.set(id, request);
      showWaiting();
    },
  });
  const timer = setInterval(showWaiting, CHECK_EVERY_MS);
  void load();
  return {
    load,
    stop() {
      isOver = true;
      clearInterval(timer);
      unsubscribe();
    },
  };
}
