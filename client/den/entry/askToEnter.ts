import type { DenEntryRequest } from '#contract/places/dens.ts';
import { ignoreFailure } from '#core/async.ts';
import { getHub, startHub, subscribeHubReconnected } from '#core/hub/chatHub.ts';
import { hearHub } from '#core/hub/hearHub.ts';
import { answered } from '#core/hub/supervision.ts';
import { untilAnswered } from '#core/hub/untilAnswered.ts';
import { together } from '#core/listeners.ts';
import { failureText, fateOf } from '#core/requests/failure.ts';
import { msSince } from '#core/time/msSince.ts';
import { ANSWERED_WITHIN_MS, denEntryChain, NO_CONTACT } from './denEntry.ts';

/** The state of a request to enter a den, or why it failed. Both are empty before the first answer. */
export type DenEntry = { readonly request: DenEntryRequest | null; readonly error: string };

const EXPIRED = 'The request expired. Ask the owner again when they are ready.';

/**
 * Asks the owner of a den to let the user in, and calls `show` with every change. Returns a function that cancels the
 * request, which also ends an approved visit.
 */
export function askToEnter(ownerId: string, show: (entry: DenEntry) => void): () => void {
  const hub = getHub();
  const takeTurn = denEntryChain(hub);
  let request: DenEntryRequest | null = null;
  let askedAt = 0;
  /**
   * Changes that arrived before the request's ID was known: the owner may answer faster than the
   * server. By ID, newest last.
   */
  const early = new Map<string, DenEntryRequest>();
  /** The server's answer got lost, so the request's ID is unknown. The next change for this den is about this request. */
  let isAnswerLost = false;
  let expiry: ReturnType<typeof setTimeout> | undefined;
  /**
   * The owner didn't answer in time. A later approval is ignored: after a night with the laptop closed, people in the den
   * would suddenly hear the user.
   */
  let hasExpired = false;
  let isOver = false;

  function update(changed: DenEntryRequest) {
    const wasWaiting = !request || request.status === 'pending';
    hasExpired ||= wasWaiting && msSince(askedAt) >= ANSWERED_WITHIN_MS;
    request = changed;
    clearTimeout(expiry);
    if (isOver) return;
    const expire = () => show({ request: changed, error: EXPIRED });
    if (hasExpired) return expire();
    show({ request, error: '' });
    if (changed.status === 'pending') expiry = setTimeout(expire, ANSWERED_WITHIN_MS - msSince(askedAt));
  }

  async function sendRequest() {
    if (isOver) return;
    try {
      await startHub();
      askedAt = Date.now();
      const asked = await answered(hub.invoke('RequestDenEntry', ownerId));
      update(early.get(asked.id) ?? asked);
    } catch (failure) {
      isAnswerLost = fateOf(failure) === 'unknown';
      const received = [...early.values()].findLast(({ status }) => status !== 'cancelled');
      if (isAnswerLost && received) update(received);
      else if (!isOver) show({ request: null, error: failureText(failure, NO_CONTACT) });
    }
  }

  async function resume() {
    if (!request) return;
    const { id } = request;
    const now = await untilAnswered(() => hub.invoke('ResumeDenEntry', id), { isWanted: () => !isOver });
    if (!isOver) update(now ?? { ...request, status: 'cancelled' });
  }

  async function cancelRequest() {
    if (!request) return;
    await hub
      .invoke('CancelDenEntry', request.id)
      .catch(failure => console.warn('Could not cancel room request.', failure));
  }

  const stop = together([
    hearHub({
      DenEntryChanged(changed) {
        if (changed.ownerId !== ownerId) return;
        const isIt = request ? changed.id === request.id : isAnswerLost && changed.status !== 'cancelled';
        if (isIt) update(changed);
        else early.set(changed.id, changed);
      },
    }),
    subscribeHubReconnected(() => void ignoreFailure(resume(), 'the next connection asks again')),
  ]);
  void takeTurn(sendRequest);
  return () => {
    isOver = true;
    clearTimeout(expiry);
    // The ID of the request may still arrive until then.
    void takeTurn(cancelRequest).finally(stop);
  };
}
