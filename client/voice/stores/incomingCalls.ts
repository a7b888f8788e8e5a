import type { IncomingCallEvent } from '#contract/voice/calls.ts';
import { ignoreFailure, wait } from '#core/async.ts';
import { getHub, subscribeHubLost, subscribeHubReconnected } from '#core/hub/chatHub.ts';
import { subscribeSlept } from '#core/hub/missed.ts';
import { retryUntilAnswered } from '#core/hub/retryUntilAnswered.ts';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { combineStops } from '#core/listeners.ts';
import { notifyDesktop } from '#core/notifications/notify.ts';
import { api } from '#core/requests/api.ts';
import { isRefused } from '#core/requests/failure.ts';
import { getMsSince } from '#core/time/getMsSince.ts';
import { getServerTime } from '#core/time/serverTime.ts';
import type { CallState } from './callState.ts';

export const RINGS_FOR_MS = 45_000;
/**
 * After a reconnect, the server immediately announces a call that is still ringing. If it hasn't after
 * this time, the call is over.
 */
const REANNOUNCE_TIMEOUT_MS = 3_000;

/** Types of the messages that calls leave in the conversation when they end. */
const CALL_END_TYPES: readonly string[] = ['call', 'call-declined'];

/** Controls the call on this device. */
type CallOnDevice = {
  /** Returns the current call on this device, no matter who started it. */
  readonly getCall: () => Pick<CallState, 'status' | 'conversationId'>;
  /** Shows the call, which rings until it is answered or over. */
  readonly ring: (call: IncomingCallEvent) => void;
  /** Ends a ringing call that the server hasn't mentioned since the connection dropped. */
  readonly endRinging: () => void;
};

/**
 * Decides which incoming call rings on this device. Remembers the call that the user declined, and one that arrived
 * during another call. The server announces ringing calls again on each new connection, because messages on the
 * last one may have been lost.
 */
export function createIncomingCalls({ getCall, ring, endRinging }: CallOnDevice) {
  const isRinging = () => getCall().status === 'incoming';

  /** The connection on which the ringing call was last announced. */
  let announcedOn: string | null = null;
  /** When the last call started to ring here, in server time. */
  let ringStartedAt = 0;
  /**
   * The last call that could not ring, because another one was open or because the user had declined a call in that
   * conversation. Also has the connection on which it arrived. After a reconnect, the older call may turn out to be over.
   */
  let waiting: { readonly call: IncomingCallEvent; readonly on: string | null } | null = null;
  /** The call that the user declined. The server keeps announcing it until it receives the decline. */
  let declined: { readonly id: string; readonly at: number; readonly ringStartedAt: number } | null = null;
  /**
   * Returns the conversation of the declined call, or null once that call can't be ringing any more. A later call in that
   * conversation is a new one.
   */
  const declinedId = () => (declined && getMsSince(declined.at) < RINGS_FOR_MS ? declined.id : null);

  function handleIncomingCall(call: IncomingCallEvent) {
    const { conversationId, from, video } = call;
    const { connectionId } = getHub();
    const open = getCall();
    const isDeclined = conversationId === declinedId();
    if (open.status !== 'idle' || isDeclined) waiting = { call, on: connectionId };
    if (isDeclined) return;
    if (open.status !== 'idle' && open.conversationId !== conversationId) {
      console.warn('[call] Ignoring an incoming call while another call is open.');
      return;
    }
    announcedOn = connectionId;
    if (open.status !== 'idle') return;
    ringStartedAt = getServerTime();
    ring(call);
    notifyDesktop({
      title: `${from.displayName} is calling`,
      body: video ? 'Incoming video call' : 'Incoming voice call',
      target: { type: 'dm', conversationId },
    });
  }

  /** Call this when another call has ended. Rings for the waiting call, if there is one. */
  function ringWaiting() {
    if (getCall().status === 'idle' && waiting?.on === getHub().connectionId)
      handleIncomingCall(waiting.call);
  }

  function dropWaiting(conversationId: string) {
    if (waiting?.call.conversationId === conversationId) waiting = null;
  }

  /** Declines the call on the server. After that, any call that rings in that conversation is a new one. */
  async function sendDecline(conversationId: string) {
    try {
      await getHub().invoke('DeclineCall', conversationId);
    } catch (failure) {
      if (!isRefused(failure)) throw failure;
    }
    declined = null;
  }

  /**
   * Declines the call again, unless it is already over. Each call leaves a message when it ends, so a message from after
   * the ring means that any call that rings now is a new one.
   */
  async function resendDecline(conversationId: string) {
    const messages = await retryUntilAnswered(() => api.dmHistory(conversationId));
    if (declined?.id !== conversationId) return;
    const { ringStartedAt: since } = declined;
    const isOver = messages.some(
      ({ systemType, createdAt }) =>
        CALL_END_TYPES.includes(systemType ?? '') && Date.parse(createdAt) > since,
    );
    if (!isOver) return sendDecline(conversationId);
    declined = null;
    ringWaiting();
  }

  const retryDecline = (conversationId: string) => retryUntilAnswered(() => resendDecline(conversationId));

  /**
   * Ends the ringing call unless the server announces it again. The announcement may arrive just before this page knows
   * that the connection is back, or a little later.
   */
  async function endUnlessReannounced() {
    const { connectionId } = getHub();
    await wait(REANNOUNCE_TIMEOUT_MS);
    const isCurrent = getHub().connectionId === connectionId;
    if (!isCurrent || !isRinging() || announcedOn === connectionId) return;
    endRinging();
    ringWaiting();
  }

  /**
   * Ends the ringing call if the connection stays away for too long, because an offline device doesn't find out that
   * the caller has cancelled.
   */
  async function endIfStillOffline() {
    const announcedBefore = announcedOn;
    await wait(RINGS_FOR_MS);
    const isLost = getHub().state !== 'Connected' && announcedOn === announcedBefore;
    if (isLost && isRinging()) endRinging();
  }

  return {
    start: () =>
      combineStops([
        subscribeHubEvents({
          IncomingCall: handleIncomingCall,
          CallEnded({ conversationId }) {
            if (declined?.id === conversationId) declined = null;
            dropWaiting(conversationId);
          },
          CallHandled: ({ conversationId }) => dropWaiting(conversationId),
        }),
        subscribeHubReconnected(() => {
          const unsentId = declinedId();
          if (unsentId) void ignoreFailure(retryDecline(unsentId), 'the next connection sends it again');
          if (isRinging()) void endUnlessReannounced();
        }),
        // A device that was asleep doesn't find out that the call is over.
        subscribeSlept(() => {
          if (isRinging() && getServerTime() - ringStartedAt > RINGS_FOR_MS) endRinging();
        }),
        subscribeHubLost(() => {
          if (isRinging()) void endIfStillOffline();
        }),
        // Don't carry these over to the next sign-in: calls that ring then must be heard.
        () => {
          declined = null;
          waiting = null;
        },
      ]),

    ringWaiting,

    /**
     * Declines the call, and repeats this until the server answers or the call is over. Rejects if the connection drops:
     * the next connection tries again.
     */
    async decline(conversationId: string): Promise<void> {
      declined = { id: conversationId, at: Date.now(), ringStartedAt };
      await sendDecline(conversationId).catch(() => retryDecline(conversationId));
    },
  };
}
