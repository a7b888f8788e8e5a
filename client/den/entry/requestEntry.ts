import type { Opaque } from '#contract/opaque.ts';
import type { DenEntryRequest } from '#contract/places/dens.ts';
import { ignoreFailure } from '#core/async.ts';
import { getHub, startHub, subscribeHubReconnected } from '#core/hub/chatHub.ts';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { combineStops } from '#core/listeners.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { getEntryQueue, getMsToAnswer, NO_CONTACT } from './denEntry.ts';

/**
 * The state of a request to enter a den, or why it failed. Until the server responds, `request` is
 * null and `error` is empty.
 */
export type DenEntry = { readonly request: DenEntryRequest | null; readonly error: string };

const EXPIRED = 'The request expired. Ask the owner again when they are ready.';

/**
 * Asks the owner of a den to let the user in, and calls `show` with every change. Returns a function that cancels the
 * request, which also ends an approved visit.
 */
export function requestEntry(ownerId: string, show: (entry: DenEntry) => void): () => void {
  const hub = getHub();
  const enqueue = getEntryQueue(hub);
  let request: DenEntryRequest | null = null;
  /** Changes that arrived before the request's ID was known, by ID: the owner may answer faster than the server. */
  const early = new Map<Opaque, DenEntryRequest>();
  let expiry: ReturnType<typeof setTimeout> | undefined;
  /**
   * The owner didn't answer in time. A later approval is ignored: after a night with the laptop closed, people in the den
   * would suddenly hear the user.
   */
  let hasExpired = false;
  let isOver = false;

  function update(changed: DenEntryRequest) {
    hasExpired ||= request?.status === 'pending' && getMsToAnswer(request) <= 0;
    request = changed;
    clearTimeout(expiry);
    if (isOver) return;
    const expire = () => show({ request: changed, error: EXPIRED });
    if (hasExpired) return expire();
    show({ request, error: '' });
    if (changed.status === 'pending') expiry = setTimeout(expire, getMsToAnswer(changed));
  }

  async function sendRequest() {
    if (isOver) return;
    try {
      await startHub();
      const asked = await hub.invoke('RequestDenEntry', ownerId);
      update(early.get(asked.id) ?? asked);
    } catch (failure) {
      if (!isOver) show({ request: null, error: getFailureText(failure, NO_CONTACT) });
    }
  }

  async function resume() {
    if (!request) return;
    const { id } = request;
    const now = await hub.invoke('ResumeDenEntry', id);
    if (!isOver) update(now ?? { ...request, status: 'cancelled' });
  }

  async function cancelRequest() {
    if (!request) return;
    await hub
      .invoke('CancelDenEntry', request.id)
      .catch(failure => console.warn('Could not cancel room request.', failure));
  }

  const stop = combineStops([
    subscribeHubEvents({
      DenEntryChanged(changed) {
        if (changed.ownerId !== ownerId) return;
        if (changed.id === request?.id) update(changed);
        else early.set(changed.id, changed);
      },
    }),
    subscribeHubReconnected(() => void ignoreFailure(resume(), 'the next connection asks again')),
  ]);
  void enqueue(sendRequest);
  return () => {
    isOver = true;
    clearTimeout(expiry);
    // Keep listening until the cancellation is sent, because the request's ID may still arrive.
    void enqueue(cancelRequest).finally(stop);
  };
}
