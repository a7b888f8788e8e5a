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

/** The state of a request to enter a den, or why it failed; both empty before the first. */
export type DenEntry = { readonly request: DenEntryRequest | null; readonly error: string };

const EXPIRED = 'The request expired. Ask the owner again when they are ready.';

/**
 * Asks a den's owner to be let in, and keeps `show` told. Gives the function that takes the request back, and so ends an
 * approved visit, too.
 */
export function askToEnter(ownerId: string, show: (entry: DenEntry) => void): () => void {
  const hub = getHub();
  const takeTurn = denEntryChain(hub);
  let request: DenEntryRequest | null = null;
  let askedAt = 0;
  /** What was told before the answer that tells which request it is: the owner may be faster. By id, the newest last. */
  const early = new Map<string, DenEntryRequest>();
  /** It got lost, so whatever this den's door tells from now on is about this request. */
  let isAnswerLost = false;
  let expiry: ReturnType<typeof setTimeout> | undefined;
  /**
   * Nobody has let the user in while they waited. Later, such as after a night with the lid closed, no word takes them in:
   * the den would hear them at once.
   */
  let hasExpired = false;
  let isOver = false;

  function take(changed: DenEntryRequest) {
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

  async function ask() {
    if (isOver) return;
    try {
      await startHub();
      askedAt = Date.now();
      const asked = await answered(hub.invoke('RequestDenEntry', ownerId));
      take(early.get(asked.id) ?? asked);
    } catch (failure) {
      isAnswerLost = fateOf(failure) === 'unknown';
      const told = [...early.values()].findLast(({ status }) => status !== 'cancelled');
      if (isAnswerLost && told) take(told);
      else if (!isOver) show({ request: null, error: failureText(failure, NO_CONTACT) });
    }
  }

  async function resume() {
    if (!request) return;
    const { id } = request;
    const now = await untilAnswered(() => hub.invoke('ResumeDenEntry', id), { isWanted: () => !isOver });
    if (!isOver) take(now ?? { ...request, status: 'cancelled' });
  }

  async function takeBack() {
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
        if (isIt) take(changed);
        else early.set(changed.id, changed);
      },
    }),
    subscribeHubReconnected(() => void ignoreFailure(resume(), 'the next connection asks again')),
  ]);
  void takeTurn(ask);
  return () => {
    isOver = true;
    clearTimeout(expiry);
    // Until then it may still be told which request that is.
    void takeTurn(takeBack).finally(stop);
  };
}
