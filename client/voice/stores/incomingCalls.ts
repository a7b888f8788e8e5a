import type { IncomingCallEvent } from '#contract/voice/calls.ts';
import { ignoreFailure, wait } from '#core/async.ts';
import { getHub, subscribeHubLost, subscribeHubReconnected } from '#core/hub/chatHub.ts';
import { hearHub } from '#core/hub/hearHub.ts';
import { subscribeSlept } from '#core/hub/missed.ts';
import { untilAnswered } from '#core/hub/untilAnswered.ts';
import { together } from '#core/listeners.ts';
import { isUserHere } from '#core/notifications/focus.ts';
import { notifyDesktop } from '#core/notifications/notify.ts';
import { api } from '#core/requests/api.ts';
import { isRefused } from '#core/requests/failure.ts';
import { msSince } from '#core/time/msSince.ts';
import { serverNow } from '#core/time/serverNow.ts';
import type { CallState } from './callState.ts';

/** So long a caller waits. */
export const RINGS_FOR_MS = 45_000;
/** So many calls of one person may ring within a minute: the dialog covers everything, even the way to block them. */
const RINGS_A_MINUTE = 3;
/** After a gap, the server says at once that it still rings. */
const STILL_RINGS_WITHIN_MS = 3_000;

/** The kinds of messages that calls leave as they end. */
const ENDS: readonly string[] = ['call', 'call-declined'];

/** How a call rings on this device. */
type Ringing = {
  /** The one call that is open here, whoever began it. */
  readonly openCall: () => Pick<CallState, 'status' | 'conversationId'>;
  /** Opens the call, which rings until it is answered or over. */
  readonly ring: (call: IncomingCallEvent) => void;
  /** Ends the call that rings: nobody has heard of it since the connection was lost. */
  readonly giveUp: () => void;
};

/**
 * The calls of others: which one rings here, which one the user has declined, and which one came while another was open.
 * Each new connection announces again what rings, and what was told on the last one may not have arrived.
 */
export function incomingCalls({ openCall, ring, giveUp }: Ringing) {
  const isRinging = () => openCall().status === 'incoming';

  /** The connection on which the call that rings was announced last. */
  let announcedOn: string | null = null;
  /** When the last call began to ring here, by the server's clock. */
  let rungAt = 0;
  /**
   * The call that rang last beside an open or a declined one, and the connection on which it did. After a gap, the older
   * one may prove to be over.
   */
  let waiting: { readonly call: IncomingCallEvent; readonly on: string | null } | null = null;
  /** The call that the user has declined. If the server has not received that, it goes on announcing the call. */
  let declined: { readonly id: string; readonly at: number; readonly rungAt: number } | null = null;
  /** What rings in that conversation later is another call. */
  const declinedId = () => (declined && msSince(declined.at) < RINGS_FOR_MS ? declined.id : null);
  /**
   * When calls rang on this connection, by conversation, since the user last talked there or wanted to: a new connection may
   * announce the same call again.
   */
  const rings = new Map<string, readonly number[]>();

  /** While nobody is here, every call may: nothing is covered, and the user may be about to answer on another device. */
  function mayRing(conversationId: string): boolean {
    const lately = (rings.get(conversationId) ?? []).filter(at => msSince(at) < 60_000);
    if (lately.length >= RINGS_A_MINUTE && isUserHere()) return false;
    rings.set(conversationId, [...lately, Date.now()]);
    return true;
  }

  function hear(call: IncomingCallEvent) {
    const { conversationId, from, video } = call;
    const { connectionId } = getHub();
    const open = openCall();
    const isDeclined = conversationId === declinedId();
    if (open.status !== 'idle' || isDeclined) waiting = { call, on: connectionId };
    if (isDeclined) return;
    if (open.status !== 'idle' && open.conversationId !== conversationId) {
      console.warn('[call] Ignoring an incoming call while another call is open.');
      return;
    }
    announcedOn = connectionId;
    if (open.status !== 'idle') return;
    if (!mayRing(conversationId)) {
      // Left to ring unheard, it would keep the user busy for everybody else. `declined` stays as it is: the user has said nothing.
      void ignoreFailure(getHub().invoke('DeclineCall', conversationId), 'the next connection announces it');
      return;
    }
    rungAt = serverNow();
    ring(call);
    notifyDesktop({
      title: `${from.displayName} is calling`,
      body: video ? 'Incoming video call' : 'Incoming voice call',
      target: { type: 'dm', conversationId },
    });
  }

  /** Once the older call has proved to be over. */
  function ringWaiting() {
    if (openCall().status === 'idle' && waiting?.on === getHub().connectionId) hear(waiting.call);
  }

  function dropWaiting(conversationId: string) {
    if (waiting?.call.conversationId === conversationId) waiting = null;
  }

  /** Once the server has answered, whatever rings in that conversation is another call. */
  async function tellDeclined(conversationId: string) {
    try {
      await getHub().invoke('DeclineCall', conversationId);
    } catch (failure) {
      if (!isRefused(failure)) throw failure;
    }
    declined = null;
  }

  /**
   * The server may not have received it. Each call leaves a message as it ends: where one is newer than the ring, somebody
   * calls again.
   */
  async function tellDeclinedAgain(conversationId: string) {
    const messages = await untilAnswered(() => api.dmHistory(conversationId));
    if (declined?.id !== conversationId) return;
    const { rungAt: since } = declined;
    const isOver = messages.some(
      ({ systemType, createdAt }) => ENDS.includes(systemType ?? '') && Date.parse(createdAt) > since,
    );
    if (!isOver) return tellDeclined(conversationId);
    declined = null;
    ringWaiting();
  }

  const declineAgain = (conversationId: string) => untilAnswered(() => tellDeclinedAgain(conversationId));

  /** The server says that it still rings before this page knows that the connection is up, or a little later. */
  async function endUnlessItRings() {
    const { connectionId } = getHub();
    await wait(STILL_RINGS_WITHIN_MS);
    const isCurrent = getHub().connectionId === connectionId;
    if (!isCurrent || !isRinging() || announcedOn === connectionId) return;
    giveUp();
    ringWaiting();
  }

  /** Nobody tells a phone without a connection that the caller has given up. */
  async function endWithoutWord() {
    const announcedBefore = announcedOn;
    await wait(RINGS_FOR_MS);
    const isLost = getHub().state !== 'Connected' && announcedOn === announcedBefore;
    if (isLost && isRinging()) giveUp();
  }

  return {
    start: () =>
      together([
        hearHub({
          IncomingCall: hear,
          CallEnded({ conversationId }) {
            if (declined?.id === conversationId) declined = null;
            dropWaiting(conversationId);
          },
          CallHandled: ({ conversationId }) => dropWaiting(conversationId),
          // The user talks there on another device.
          ActiveCallChanged: call => call && rings.delete(call.conversationId),
        }),
        subscribeHubReconnected(() => {
          const unheardId = declinedId();
          if (unheardId) void ignoreFailure(declineAgain(unheardId), 'the next connection tells it again');
          if (isRinging()) void endUnlessItRings();
        }),
        // Nobody has told a device that slept.
        subscribeSlept(() => {
          if (isRinging() && serverNow() - rungAt > RINGS_FOR_MS) giveUp();
        }),
        subscribeHubLost(() => {
          rings.clear();
          if (isRinging()) void endWithoutWord();
        }),
        // Nothing of it is about the next stay in the workspace: what rings then is to be heard.
        () => {
          declined = null;
          waiting = null;
        },
      ]),

    ringWaiting,

    /** The user wants to talk there: from now on it may ring as often as at first. */
    welcome: (conversationId: string) => void rings.delete(conversationId),

    /** Tells the server until it has heard, or the call is over. Fails when the connection is lost: the next one tells it. */
    async decline(conversationId: string): Promise<void> {
      declined = { id: conversationId, at: Date.now(), rungAt };
      await tellDeclined(conversationId).catch(() => declineAgain(conversationId));
    },
  };
}
