import type { IncomingCallEvent } from '#contract/voice/calls.ts';
import { wait } from '#core/async.ts';
import { getHub, subscribeHubLost, subscribeHubReconnected } from '#core/hub/chatHub.ts';
import { subscribeSlept } from '#core/hub/missed.ts';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { combineStops } from '#core/listeners.ts';
import { notifyDesktop } from '#core/notifications/notify.ts';
import { getServerTime } from '#core/time/serverTime.ts';
import type { CallState } from './callState.ts';

export const RINGS_FOR_MS = 45_000;
/**
 * After a reconnect, the server immediately announces a call that is still ringing. If it hasn't after
 * this time, the call is over.
 */
const REANNOUNCE_TIMEOUT_MS = 3_000;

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
 * Decides which incoming call rings on this device. Remembers one that arrived during another call. The server announces
 * ringing calls again on each new connection, because messages on the last one may have been lost.
 */
export function createIncomingCalls({ getCall, ring, endRinging }: CallOnDevice) {
  const isRinging = () => getCall().status === 'incoming';

  /** The connection on which the ringing call was last announced. */
  let announcedOn: string | null = null;
  /** When the last call started to ring here, in server time. */
  let ringStartedAt = 0;
  /**
   * The last call that could not ring, because another one was open. Also has the connection on which it arrived. After a
   * reconnect, the older call may turn out to be over.
   */
  let waiting: { readonly call: IncomingCallEvent; readonly on: string | null } | null = null;

  function handleIncomingCall(call: IncomingCallEvent) {
    const { conversationId, from, video } = call;
    const { connectionId } = getHub();
    const open = getCall();
    const isOpen = open.conversationId === conversationId;
    if (open.status === 'idle' || (isRinging() && isOpen)) announcedOn = connectionId;
    else waiting = { call, on: connectionId };
    if (open.status !== 'idle') {
      if (!isOpen) console.warn('[call] Ignoring an incoming call while another call is open.');
      return;
    }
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
    if (getCall().status !== 'idle' || waiting?.on !== getHub().connectionId) return;
    const { call } = waiting;
    waiting = null;
    handleIncomingCall(call);
  }

  function dropWaiting(conversationId: string) {
    if (waiting?.call.conversationId === conversationId) waiting = null;
  }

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
          CallEnded: ({ conversationId }) => dropWaiting(conversationId),
          CallHandled: ({ conversationId }) => dropWaiting(conversationId),
        }),
        subscribeHubReconnected(() => {
          if (isRinging()) void endUnlessReannounced();
        }),
        // A device that was asleep doesn't find out that the call is over.
        subscribeSlept(() => {
          if (isRinging() && getServerTime() - ringStartedAt > RINGS_FOR_MS) endRinging();
        }),
        subscribeHubLost(() => {
          if (isRinging()) void endIfStillOffline();
        }),
        () => {
          waiting = null;
        },
      ]),

    ringWaiting,
  };
}
