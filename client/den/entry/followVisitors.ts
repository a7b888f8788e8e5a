import type { DenEntryRequest } from '#contract/places/dens.ts';
import { wait } from '#core/async.ts';
import { getHub, startHub } from '#core/hub/chatHub.ts';
import { hearHub } from '#core/hub/hearHub.ts';
import { notify } from '#core/notifications/notify.ts';
import { msSince } from '#core/time/msSince.ts';
import { ANSWERED_WITHIN_MS } from './denEntry.ts';

const RETRIES = 5;
const LOOK_EVERY_MS = 1_000;

export type VisitorsAtDoor = {
  /** Asks the server again. */
  load(): Promise<void>;
  stop(): void;
};

/** Keeps `show` told of who asks to enter the user's den. */
export function followVisitors(
  ownerId: string,
  show: (waiting: readonly DenEntryRequest[]) => void,
): VisitorsAtDoor {
  let requests = new Map<string, DenEntryRequest>();
  /** They are newer than an answer that was under way when they came. */
  let changes = new Map<string, DenEntryRequest>();
  const announced = new Set<string>();
  /** By request, when it was first heard of. */
  const arrivals = new Map<string, number>();
  let shown = '';
  let isOver = false;

  /** Those who still wait. */
  function look() {
    const waiting = [...requests.values()].filter(({ id, status }) => {
      const arrivedAt = arrivals.get(id) ?? Date.now();
      arrivals.set(id, arrivedAt);
      return status === 'pending' && msSince(arrivedAt) < ANSWERED_WITHIN_MS;
    });
    const ids = waiting.map(({ id }) => id).join();
    if (isOver || ids === shown) return;
    shown = ids;
    show(waiting);
  }

  async function load() {
    changes = new Map();
    for (let attempt = 1; !isOver && attempt <= RETRIES + 1; attempt += 1) {
      try {
        await startHub();
        const listed = await getHub().invoke('GetDenEntryRequests');
        requests = new Map([...listed.map(request => [request.id, request] as const), ...changes]);
        look();
        return;
      } catch {
        // Visitors who come meanwhile are told live anyway.
        await wait(Math.min(10_000, 1_500 * attempt));
      }
    }
  }

  const stopHearing = hearHub({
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
      look();
    },
  });
  const timer = setInterval(look, LOOK_EVERY_MS);
  void load();
  return {
    load,
    stop() {
      isOver = true;
      clearInterval(timer);
      stopHearing();
    },
  };
}
