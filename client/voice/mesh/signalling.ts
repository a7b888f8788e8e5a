import type { SignalPayload } from '#contract/voice/calls.ts';
import { wait } from '#core/async.ts';
import { isSameConnection, tuneOpusSdp, whatIsAnswered, withOffer, withoutOffer } from './descriptions.ts';
import type { PeerLink } from './peerLink.ts';

/** What the signalling needs from the mesh that keeps the links. */
type Links = {
  readonly send: (peerId: string, payload: SignalPayload) => void;
  readonly warn: (what: string, error: unknown) => void;
  /** The link to a peer, made now if there is none. */
  readonly linkTo: (peerId: string) => PeerLink;
  /** False once the link was dropped or replaced. */
  readonly isCurrent: (link: PeerLink) => boolean;
  readonly replace: (link: PeerLink) => PeerLink;
  /** Throws the connection away on both sides, and notes why. */
  readonly beginAnew: (link: PeerLink, why: string) => void;
  /** The peer has thrown its side away. */
  readonly resetByPeer: (peerId: string) => void;
};

/** An offer that has waited for so long was lost on the way, or its answer was. Nothing new would ever reach the peer. */
const ANSWERED_WITHIN_MS = 5_000;

/**
 * How often what a peer says may replace its connection, on average: browsers make only so many, and then none for anybody.
 * After an outage both sides need several in a row, at once: a late answer is about a connection that the other side has
 * given up by then.
 */
const REPLACED_EVERY_MS = 2_000;
const REPLACED_IN_A_ROW = 10;

/** What arrives from one peer is handled strictly in order. */
type SignalQueue = { last: Promise<void> };

/** Calls of a closed connection never finish. This ends the wait for them. */
const whileOpen = ({ closed }: PeerLink, work: Promise<void>): Promise<void> => Promise.race([work, closed]);

/** Describes this side to the other: an answer to its offer, or an offer. */
async function negotiate(pc: RTCPeerConnection): Promise<void> {
  const isAnswer = pc.signalingState === 'have-remote-offer';
  const { type, sdp = '' } = isAnswer ? await pc.createAnswer() : await pc.createOffer();
  await pc.setLocalDescription({ type, sdp: tuneOpusSdp(sdp) });
}

/** How two pages agree on their link: descriptions and candidates, each peer's strictly in order. */
export function createSignalling({ send, warn, ...links }: Links) {
  const queues = new Map<string, SignalQueue>();
  /** By peer: the time up to which its replacements are used up at that pace. */
  const pacedUntil = new Map<string, number>();

  /** Waits until the peer's connection may be replaced. False when that is not wanted any more. */
  async function mayReplace(peerId: string, isWanted: () => boolean): Promise<boolean> {
    const ahead = () => Math.max(0, (pacedUntil.get(peerId) ?? 0) - performance.now());
    const tooEarly = () => ahead() - (REPLACED_IN_A_ROW - 1) * REPLACED_EVERY_MS;
    while (isWanted() && tooEarly() > 0) await wait(tooEarly());
    if (!isWanted()) return false;
    pacedUntil.set(peerId, performance.now() + ahead() + REPLACED_EVERY_MS);
    return true;
  }

  async function describe(link: PeerLink) {
    const { pc } = link;
    await negotiate(pc);
    if (!pc.localDescription || !links.isCurrent(link)) return;
    const { type, sdp } = pc.localDescription;
    if (type === 'offer') sendOffer(link);
    else send(link.id, { description: { type, sdp: withOffer(sdp, pc.remoteDescription?.sdp) } });
  }

  /** Sends the offer that is still to be answered, and again until it is. */
  function sendOffer(link: PeerLink) {
    const { pc } = link;
    clearTimeout(link.answerTimer);
    if (pc.signalingState !== 'have-local-offer' || !pc.localDescription) return;
    const { type, sdp } = pc.localDescription;
    send(link.id, { description: { type, sdp } });
    link.answerTimer = setTimeout(sendOffer, ANSWERED_WITHIN_MS, link);
  }

  async function offer(link: PeerLink) {
    const { pc } = link;
    link.makingOffer = true;
    try {
      await describe(link);
    } catch (error) {
      // The peer's own offer came first, or the link is gone: neither is a fault.
      if (pc.signalingState !== 'have-remote-offer' && pc.signalingState !== 'closed')
        warn('offer failed', error);
    } finally {
      link.makingOffer = false;
    }
  }

  async function handle(peerId: string, payload: SignalPayload, isWanted: () => boolean) {
    if ('reset' in payload) {
      if (await mayReplace(peerId, isWanted)) links.resetByPeer(peerId);
      return;
    }
    const link = links.linkTo(peerId);
    if (link.pc.signalingState === 'closed') return;
    try {
      if ('description' in payload)
        await hearDescription(link, payload.description, () => isWanted() && links.isCurrent(link));
      else await whileOpen(link, hearCandidate(link, payload.candidate));
    } catch (error) {
      if (links.isCurrent(link)) warn('signaling error', error);
    }
  }

  async function hearDescription(
    link: PeerLink,
    description: RTCSessionDescriptionInit,
    isWanted: () => boolean,
  ) {
    if (description.type !== 'offer') {
      await whileOpen(link, hearAnswer(link, description, isWanted));
      return;
    }
    const { pc, makingOffer, polite } = link;
    const isCrossing = makingOffer || pc.signalingState !== 'stable';
    link.ignoreOffer = isCrossing && !polite;
    if (link.ignoreOffer) return;
    /** Null before the first description. */
    const isSame = pc.remoteDescription && isSameConnection(pc.remoteDescription.sdp, description.sdp);
    // Chromium finds no address for some connections that take back their first offer, and plays nothing more that comes
    // over those that take back a later one.
    const isUsable = !isCrossing && isSame !== false;
    if (!isUsable && !(await mayReplace(link.id, isWanted))) return;
    if (isCrossing && isSame) {
      links.beginAnew(link, 'offers crossed');
      return;
    }
    const current = isUsable ? link : links.replace(link);
    await whileOpen(current, apply(current, description));
    await whileOpen(current, describe(current));
  }

  async function hearAnswer(
    link: PeerLink,
    { type, sdp }: RTCSessionDescriptionInit,
    isWanted: () => boolean,
  ) {
    const { pc } = link;
    const answered = whatIsAnswered(pc.localDescription?.sdp, sdp);
    if (pc.signalingState === 'have-local-offer') {
      if (answered === 'latest') await apply(link, { type, sdp: withoutOffer(sdp) });
    } else if (answered === 'other connection') {
      // The peer has bound itself to a connection that is gone. A new one's offer tells it so.
      if (await mayReplace(link.id, isWanted)) links.replace(link);
    }
  }

  async function apply({ pc, pending }: PeerLink, description: RTCSessionDescriptionInit) {
    await pc.setRemoteDescription(description);
    for (const candidate of pending.splice(0)) {
      await pc.addIceCandidate(candidate).catch(error => warn('queued ICE candidate rejected', error));
    }
  }

  async function hearCandidate({ pc, pending, ignoreOffer }: PeerLink, candidate: RTCIceCandidateInit) {
    if (pc.remoteDescription) {
      await pc.addIceCandidate(candidate).catch(error => {
        if (!ignoreOffer) warn('ICE candidate rejected', error);
      });
    } else if (!ignoreOffer) pending.push(candidate);
  }

  return {
    offer,
    /** The peer may have missed what was said before it came back. */
    offerAgain: sendOffer,
    hear(peerId: string, payload: SignalPayload): Promise<void> {
      // Earlier signals belong to a connection that is gone.
      if ('reset' in payload) queues.delete(peerId);
      const queue = queues.get(peerId) ?? { last: Promise.resolve() };
      queues.set(peerId, queue);
      queue.last = queue.last.then(async () => {
        const isWanted = () => queues.get(peerId) === queue;
        if (isWanted()) await handle(peerId, payload, isWanted);
      });
      return queue.last;
    },
    /** Drops this peer's signals that are not handled yet. */
    forget(peerId: string) {
      queues.delete(peerId);
      pacedUntil.delete(peerId);
    },
    forgetAll() {
      queues.clear();
      pacedUntil.clear();
    },
  };
}
